/*
 * Fills the leaderboard popup, in which the player stands among the board's entries at his rank.
 * Initialize prepares the player's centred item, puts the list at the last rank and slides it to
 * the present one. The list reports rows as they come and go; the handler fills them and swaps the
 * centred item for the player's own row. When the slide ends, a player without a stored name is
 * asked for one, and saving it redraws his items.
 */
#include "game/features/leaderboard/LeaderBoardController.hpp"

#include "engine/assets/Assets.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/text/RtlText.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

using Managers::LocalizationManager;

FIELDS(BoardItemController, rankText, nameText, panelImage, medalImage, avatarImage, rankPanel, medals, panelSprites,
       minRankPanelWidth, rankPanelWidthIncreaseForeachDecimalAfterTwo)
FIELDS(LeaderBoardView, (BoardView, Needed()), (CenteredPlayerItem, Needed()), (NameEditorView, Needed()),
       (NamePlaceHolderText, Needed()), (NameInputField, Needed()), saveNameButton, changeNameButton, exitButton,
       FocusOnNameInputField)
FIELDS(LeaderBoardController, _maxAnimationLength)

namespace {

constexpr auto LanguageIconFolder = "Textures/Flags";
constexpr float SlideSeconds = 1.5f;

// Names are kept as they are typed, texts of a language in the order in which they are seen.
void ShowName(Ref<TextGraphic> field, const std::string& name) { field->SetText(LocalizationManager::FixRtl(name)); }
std::string NameOfNobody() {
  auto you = LocalizationManager::Get("You", "You");
  // Turned back into the order of typing, since ShowName puts the name through FixRtl.
  return RtlText::ContainsRtl(you) ? RtlText::Reverse(you) : you;
}

}  // namespace

// A row.

void BoardItemController::Initialize(bool aIsPlayer, int rank, const BoardItemInfo& itemInfo) {
  ShowName(nameText, itemInfo.Name);
  avatarImage->sprite = Assets::Load<Sprite>(Format("{0}/{1}", LanguageIconFolder, itemInfo.PhotoId));
  SetRank(rank);
  // Rows are used again for other ranks, so the panel changes when a row passes between the player
  // and the others. Sprite 0 is for the others, 1 for the player.
  if (std::exchange(IsPlayer, aIsPlayer) != aIsPlayer) panelImage->sprite = panelSprites[aIsPlayer ? 1 : 0];
  ActiveItemInfo = itemInfo;
}

void BoardItemController::SetRank(int rank) {
  rankText->SetText(Format("#{0}", rank));
  bool hasMedal = rank >= 1 && rank <= medals.Count();
  medalImage->object->SetActive(hasMedal);
  if (hasMedal) medalImage->sprite = medals[rank - 1];
  // Rank 7 gives -1, which the max below holds at the least width; rank 12 gives 0, and rank 1234
  // adds two steps.
  auto more = static_cast<float>(std::to_string(rank).size()) - 2;
  rankPanel->SetWidth(
      std::max(minRankPanelWidth, minRankPanelWidth + rankPanelWidthIncreaseForeachDecimalAfterTwo * more));
}

// The popup.

void LeaderBoardView::AddHandlers() {
  Relay(saveNameButton, *this, OnSaveNameClick);
  Relay(changeNameButton, *this, OnChangeNameClick);
  Relay(exitButton, *this, OnExitClick);
}
void LeaderBoardView::RemoveHandlers() {
  for (auto& button : {saveNameButton, changeNameButton, exitButton}) Release(button, *this);
}

void LeaderBoardController::AddHandlers() {
  view->BoardView->OnItemDisplayedInSlider.Add(this, &LeaderBoardController::OnItemDisplayedInSlider);
  view->BoardView->OnSlidingComplete.Add(this, &LeaderBoardController::OnSlidingComplete);
  view->OnChangeNameClick.Add(this, &LeaderBoardController::EditName);
  view->OnSaveNameClick.Add(this, &LeaderBoardController::SaveName);
  view->OnExitClick.Add(this, &LeaderBoardController::Exit);
  UIManager::WhenBackIsPressed(this, &LeaderBoardController::Exit);
}

void LeaderBoardController::Initialize(int playerRank, int lastRank) {
  if (!_config) _config = LeaderBoardConfig::Load();
  int rows = _config->Board.Count();
  // A last rank below 1 or beyond the board counts as the lowest place.
  _playerRank = playerRank, _lastRank = lastRank < 1 || lastRank > rows ? rows : lastRank;
  playerInfo = {Preferences::GetText(PlayerPrefUserName, NameOfNobody()), LocalizationManager::ActiveLanguageCode(),
                _playerScore};
  ShowName(view->NamePlaceHolderText, playerInfo.Name);
  view->CenteredPlayerItem->object->SetActive(true);
  // Has to come before Focus: the display handler fills the player's row from this item's
  // ActiveItemInfo.
  view->CenteredPlayerItem->Initialize(true, playerRank, playerInfo);
  LogOf(*this).InfoFormat("Last Rank {0}Player Rank {1}", _lastRank, playerRank);

  // Bounds the slide: with a limit of 30 and the player at 50, a last rank of 200 starts from 80.
  _lastRank = std::clamp(_lastRank, playerRank - _maxAnimationLength, playerRank + _maxAnimationLength);
  view->BoardView->boardLength = std::max(rows, 1);  // the player alone is a row, too
  // Places the first rows at once; as this is not the final rank, the name is not asked for yet.
  view->BoardView->Focus(_lastRank, false, 0);
  // Without a change there is no slide, so OnSlidingComplete is not raised and the stored rank
  // stays.
  if (playerRank == _lastRank) return;
  view->BoardView->Focus(playerRank, true, SlideSeconds);
  Preferences::SetInt(PlayerPrefRank, playerRank);
}

// The player is inserted at his rank; who is worse moves down by one.
void LeaderBoardController::OnItemDisplayedInSlider(Ref<SceneObject> row, int rank, bool isDisplayed) {
  auto centred = view->CenteredPlayerItem;
  // The centred item stands in for the player's row while that has none in the list.
  if (rank == _playerRank) centred->object->SetActive(!isDisplayed);
  if (!isDisplayed) return;
  if (rank < _playerRank) return ShowOther(row, rank, rank);
  if (rank > _playerRank) {
    // With the player at 50, rank 51 shows the board's place 50.
    ShowOther(row, rank - 1, rank);
    // The centred item takes the rank of the worse row that came last, so it counts along while
    // the list slides up from a worse rank.
    return centred->SetRank(rank);
  }
  playerBoardItem = row->Get<BoardItemController>();
  playerBoardItem->Initialize(true, rank, centred->ActiveItemInfo);
}
void LeaderBoardController::ShowOther(Ref<SceneObject> row, int place, int rank) {
  auto info = _config->GetItemAt(place);
  // A place beyond the board has no entry; its row is hidden rather than left with an old name.
  row->SetActive(info);
  if (info) row->Get<BoardItemController>()->Initialize(false, rank, *info);
}

// The name.

void LeaderBoardController::OnSlidingComplete() {
  if (Preferences::Has(PlayerPrefUserName)) return;
  LogOf(*this).Info("Sliding complete.");
  EditName();
}

void LeaderBoardController::SaveName() {
  view->NameEditorView->Close();
  // Otherwise the name that stood in its place is taken.
  if (auto typed = Trim(view->NameInputField->text); !typed.empty()) playerInfo.Name = typed;
  // Stored even when nothing was typed, so OnSlidingComplete does not ask again.
  Preferences::SetText(PlayerPrefUserName, playerInfo.Name);
  ShowName(view->NamePlaceHolderText, playerInfo.Name);
  for (auto& row : {playerBoardItem, view->CenteredPlayerItem})
    if (row) row->Initialize(true, _playerRank, playerInfo);
}

void LeaderBoardController::Exit() {
  view->WrapUpAndFinish([self = Ref<Controller>(this)] { UIManager::Finish(self); });
}

}  // namespace Core::UI
