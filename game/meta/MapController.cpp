/*
 * Moves the player along the level path and makes its pages as they come near. ConfigureMap has to
 * run first: it sizes the content and sets the two offsets that RefreshMapPieces adds to the
 * view's middle to find the pages to hold open. A scroll then passes through limits, pages and
 * promo in turn, while FocusOnLevel and PassLevel move the content themselves. They share one rule
 * of sign: a button at height y in the content is centred when the content stands at -y. Buttons
 * are looked up among pages already made, so a lookup can come back empty.
 */
#include "game/meta/MapController.hpp"

#include "engine/time/Time.hpp"
#include "engine/touch/Touch.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/foundation/Module.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/player/ProfileManager.hpp"

namespace Core::UI {

FIELDS(MapView, LevelCursor, ScrollContentRect, scrollRect)
FIELDS(MapController)

using Managers::LevelManager;
using Managers::ProfileManager;

namespace {

// Added to half the view's height: a view 1000 high holds open what lies within 700 of its middle.
constexpr float MarginAroundView = 200;  // in which pages are kept open
// Kept between the last level and the upper edge of the view when there is no promo above it.
constexpr float RoomAboveLastLevel = 420;
constexpr float HomeSeconds = 0.5f, AdvanceSeconds = 1, SecondsAfterAdvance = 0.75f;

int LastLevel() { return ProfileManager::Instance()->LevelCount(); }

}  // namespace

Ref<SceneObject> MapView::ContentRootRect() { return Canvas::Of(ContentRoot)->object; }

// Opening.

void MapController::AddHandlers() {
  view->scrollRect->changed.Add(this, &MapController::OnScrolled);
  view->OnOpenEnd.Add(this, &MapController::OnFirstOpened);
  view->LevelCursor->OnMissingLevelCursorClick.Add(this, [this] { ScrollToLastOpenedLevel(HomeSeconds); });
  // Just remembers the index; the button lights up in LevelTransitionRoutine. A second unlock
  // before that advance replaces the first.
  LevelManager::OnProdigyUnlocked.Add(
      this, [this](Configs::MapCharacterInfo& character) { unlockedProdigyIndex = character.CharacterIndex; });
}

void MapController::ConfigureMap() {
  config = PellucorGames::Jorbitt::ConfigUtility::LoadConfig<Configs::MapConfig>();
  Vector2 size;
  int pages = 0;
  auto visible = view->ContentRootRect();
  config->Initialize(visible, size, pages);
  view->ScrollContentRect->SetSize(size);
  view->ScrollContentRect->anchoredPosition = {0, size.y / 2};
  float seen = visible->Size().y / 2 + MarginAroundView;
  // Page tops count from the bottom of the content, but the view's middle is measured from the
  // content's own middle, hence the half height. With a content 4000 high and a view 1000 high the
  // offsets are 1300 and 2700.
  minVisibleMapConstant = size.y / 2 - seen;
  maxVisibleMapConstant = size.y / 2 + seen;
}

void MapController::OnFirstOpened() {
  // The view can open many times, but the jump to the player's level belongs to the first.
  if (std::exchange(isFirstOpened, true)) return;
  auto begin = [self = Ref<MapController>(this)](auto) {
    if (!self) return;
    self->ScrollToLastOpenedLevel(0);
    self->UpdateNextCharacter();
  };
  // The level index comes from the profile, so the jump waits for it if need be.
  auto profile = ProfileManager::Instance();
  if (profile->IsReady()) begin(0);
  else profile->WhenReady([begin](Managers::InitializationResult) { begin(0); });
}

void MapController::UpdateNextCharacter() {
  // Without characters there is no next one to ask for, and the cursor keeps its picture.
  if (LevelManager::MaxCharacterCount() > 0)
    view->LevelCursor->SetCharacter(LevelManager::NextProdigy().CharacterSprite());
}

void MapController::UpdateMapPieces() {
  // Closed pages are refreshed as well, since they are kept and open again without being set up
  // anew.
  for (auto& [index, piece] : _availableMapPieces) piece->UpdateSubElements();
  UpdateNextCharacter();
}

// Pages.

void MapController::OnScrolled() {
  // Scroll events may come before ConfigureMap has loaded the layout.
  if (!config) return;
  KeepOnMap();
  RefreshMapPieces();
  RefreshTopCrossPromo();
}

// Down to the first level in the middle, up to the last one below the header: the way beyond it leads nowhere yet.
void MapController::KeepOnMap() {
  auto content = view->ScrollContentRect;
  float room = (content->Size().y - view->ContentRootRect()->Size().y) / 2, y = content->LocalPosition().y;
  auto first = FindLevel(1);
  auto last = config->HasTopCrossPromo() ? nullptr : FindLevel(LastLevel());
  // Example: in a view 1000 high with the last level at 1500, the lowest position is 500 - 420 -
  // 1500 = -1420, which shows that level 80 above the middle. While its page is not made, or with
  // a promo, the edge of the content is the limit.
  float lowest = last ? view->ContentRootRect()->Size().y / 2 - RoomAboveLastLevel - last->PositionToViewRect.y
                      : std::min(-room, 0.0f);
  float highest = first ? -first->PositionToViewRect.y : std::numeric_limits<float>::max();
  // If the two limits cross, as on a very short map, the upper one wins and level 1 stays in the
  // middle.
  float inside = std::min(std::max(y, lowest), highest);
  if (inside != y) SetContentHeight(inside);
}

void MapController::RefreshMapPieces() {
  float middle = view->ScrollContentRect->ToLocal(view->ContentRootRect()->WorldPosition()).y;
  // Gives the first page whose top lies above the height, or -1 beyond the last page. With tops at
  // 1000, 2000 and 3000, a height of 1500 gives page 1.
  auto firstAbove = [&](float height) {
    auto& tops = config->CumulativeMapHeights;
    auto found = std::find_if(tops.begin(), tops.end(), [&](float top) { return top > height; });
    return found == tops.end() ? -1 : static_cast<int>(found - tops.begin());
  };
  int lowest = firstAbove(middle + minVisibleMapConstant), highest = firstAbove(middle + maxVisibleMapConstant);
  // Comes before the early return, because the cursor can leave the view while the range of pages
  // stays the same.
  RefreshCursorVisibility();
  // A short map is lower than the view from the start.
  if (highest < 0 && maxVisibleMapIndex < 0) highest = config->CumulativeMapHeights.Count() - 1;
  if (lowest < 0 || highest < 0) return;
  if (lowest != minVisibleMapIndex || highest != maxVisibleMapIndex) OpenPieces(lowest, highest);
}

void MapController::RefreshCursorVisibility() {
  auto visible = view->ContentRootRect();
  float place = visible->ToLocal(view->LevelCursor->object->WorldPosition()).y;
  bool isVisible = std::fabs(place) < visible->Size().y / 2;
  // The cursor hears of a change, not of each scroll; the second argument tells whether it lies
  // above the middle of the view.
  if (std::exchange(isActiveLevelVisible, isVisible) != isVisible)
    view->LevelCursor->SetMissingState(!isVisible, place > 0);
}

// Closes what fell out of the range before opening what is in it. A page that could not be made is
// passed over, and the range is stored all the same.
void MapController::OpenPieces(int lowest, int highest) {
  for (auto& [index, piece] : _availableMapPieces)
    if (index < lowest || index > highest) piece->Close();
  for (int index = lowest; index <= highest; ++index) {
    InitializeMapPiece(index);
    if (auto piece = _availableMapPieces.Find(index)) (*piece)->Open();
  }
  minVisibleMapIndex = lowest, maxVisibleMapIndex = highest;
  CreateTopCrossPromo();
}

void MapController::InitializeMapPiece(int index) {
  // Makes a page once. PieceOf and the visible range give the index, which must be valid in
  // MapMinLevels.
  if (_availableMapPieces.Find(index)) return;
  auto piece = config->InstantiateMapPiece(view->ScrollContentRect, index, config->MapMinLevels[index]);
  if (!piece) return;
  piece->OnMapButtonClick.Add(this, [this](int level) { OnMapButtonClick.Raise(level); });
  piece->OnCharacterButtonClick.Add(
      this, [this](Ref<Sprite> picture, const std::string& info) { OnCharacterButtonClick.Raise(picture, info); });
  _availableMapPieces.Set(index, piece);
  // Lower pages lie over higher ones, and all below the cursor.
  std::map<int, Ref<MapPieceController>> fromBelow(_availableMapPieces.begin(), _availableMapPieces.end());
  // Each page in turn goes to the very back, so the last one handled ends up lowest: pages 0, 1, 2
  // end in the order 2, 1, 0, with the cursor after them.
  for (auto& [order, one] : fromBelow) one->object->SetSiblingIndex(0);
}

// The other game above the last level, where the map ends.

void MapController::CreateTopCrossPromo() {
  // IsReady is static and set when a promo is created, so a second one is not made.
  if (TopCrossPromoController::IsReady || !config->HasTopCrossPromo()) return;
  for (auto& [index, piece] : _availableMapPieces) {
    auto last = piece->ButtonCache.Find(LastLevel());
    if (!last) continue;
    _topCrossPromo = config->InstantiateTopCrossPromo(piece->object, last->Controller->object, view->ScrollContentRect);
    // The content height at which the promo stands in the middle of the view; RefreshTopCrossPromo
    // lets the map go no further.
    minPossibleScrollHeight = -view->ScrollContentRect->ToLocal(_topCrossPromo->object->WorldPosition()).y;
    return;
  }
}

void MapController::RefreshTopCrossPromo() {
  if (!_topCrossPromo) return;
  float y = view->ScrollContentRect->LocalPosition().y;
  // Climbing the map moves the content down, so the promo opens below ActiveHeight and closes
  // above it. At exactly that height its state stays.
  if (_topCrossPromo->IsOpen && y > _topCrossPromo->ActiveHeight) _topCrossPromo->Close();
  else if (!_topCrossPromo->IsOpen && y < _topCrossPromo->ActiveHeight) _topCrossPromo->Open();
  if (y < minPossibleScrollHeight) view->ScrollContentRect->SetLocalPosition({0, minPossibleScrollHeight, 0});
}

// Finding a level.

int MapController::PieceOf(int levelId) const {
  // With first levels 1, 16 and 36, level 20 belongs to page 1. Numbers below the first level give
  // page 0, those beyond the last give the last page.
  auto& firstLevels = config->MapMinLevels;
  int piece = 0;
  while (piece + 1 < firstLevels.Count() && levelId >= firstLevels[piece + 1]) ++piece;
  return piece;
}

// The pointer leads into the page's ButtonCache; null means that no page made so far has this
// level.
const Configs::MapButtonInfo* MapController::FindLevel(int levelId) const {
  for (auto& [index, piece] : _availableMapPieces)
    if (auto info = piece->ButtonCache.Find(levelId)) return info;
  return nullptr;
}

bool MapController::TryGetButton(int levelId, Ref<MapButtonController>& button) const {
  auto info = FindLevel(levelId);
  button = info ? info->Controller : nullptr;
  return info;
}

Ref<MapCharacterButtonController> MapController::FindCharacter(int characterIndex) const {
  Ref<MapCharacterButtonController> found;
  for (auto& [index, piece] : _availableMapPieces)
    for (auto& character : piece->MapCharacterButtons())
      if (character->Index == characterIndex) found = character;
  return found;
}

// Moving.

void MapController::SetContentHeight(float y) {
  // Ends any swing left from a swipe, which would otherwise carry the content away from the height
  // set here.
  view->scrollRect->StopMovement();
  view->ScrollContentRect->SetLocalPosition({view->ScrollContentRect->LocalPosition().x, y, 0});
}

void MapController::ScrollToLastOpenedLevel(float seconds) {
  auto profile = ProfileManager::Instance();
  FocusOnLevel(profile->IsReady() ? profile->Get<int>("LevelIndex") : 1, seconds);
  // FocusOnLevel makes the page of the level but does not open it; this opens the pages around the
  // view.
  RefreshMapPieces();
}

void MapController::FocusOnLevel(int levelId, float seconds) {
  isAdvancing = false;
  InitializeMapPiece(PieceOf(levelId));
  // A stored level beyond the end, or below 1, lands on the nearest real one.
  auto level = FindLevel(std::min(std::max(levelId, 1), LastLevel()));
  if (!level) return;
  Vector2 place = level->PositionToViewRect;
  if (seconds > 0) Start(LevelFocusRoutine(place, seconds));
  else SetContentHeight(-place.y);
  // The cursor jumps to the level even when the content takes its time to get there.
  view->LevelCursor->SetPosition(place);
}

// Needs seconds above zero, as it divides by them. With one second and frames of 0.25 the shares
// are 0.25, 0.5, 0.75 and 1; the cap at 1 makes the last step land exactly on the button.
Routine MapController::LevelFocusRoutine(Vector2 buttonPosition, float seconds) {
  float start = view->ScrollContentRect->LocalPosition().y;
  for (float share = Time::dt / seconds;; share += Time::dt / seconds) {
    co_await NextFrame{};
    if (isAdvancing && Touch::AnyNew()) share = 1;
    SetContentHeight(Lerp(start, -buttonPosition.y, std::min(share, 1.0f)));
    if (share >= 1) co_return;
  }
}

void MapController::PassLevel(int levelId, bool) {
  if (levelId < LastLevel()) RunLevelTransition(levelId, levelId + 1, AdvanceSeconds);
}

void MapController::RunLevelTransition(int previousLevel, int lastLevel, float seconds) {
  FocusOnLevel(previousLevel, 0);
  // The next level may be the first of a page not made yet, and without its button there is
  // nothing to walk to.
  InitializeMapPiece(PieceOf(lastLevel));
  auto from = FindLevel(previousLevel), to = FindLevel(lastLevel);
  if (!from || !to) {
    // Whoever waits for the map must go on.
    ProfileManager::Instance()->Set("LevelIndex", lastLevel);
    return AfterNewLevelOpened.Raise();
  }
  // Null if no page made so far has this character; the index is then kept for a later advance.
  auto character = unlockedProdigyIndex < 0 ? nullptr : FindCharacter(unlockedProdigyIndex);
  auto next = to->Controller;
  Vector2 start = from->PositionToViewRect, end = to->PositionToViewRect;
  // Stored before the walk starts, so progress does not hang on the animation reaching its end.
  ProfileManager::Instance()->Set("LevelIndex", lastLevel);
  Start(LevelTransitionRoutine(next, character, start, end, seconds));
}

// Input stays locked from the first step until just before AfterNewLevelOpened. Content and cursor
// travel for the same time, and a touch cuts both the walk and the pause after it short.
Routine MapController::LevelTransitionRoutine(Ref<MapButtonController> next,
                                              Ref<MapCharacterButtonController> character, Vector2 from, Vector2 to,
                                              float seconds) {
  view->SetInputLock(true);
  SetContentHeight(-from.y);
  view->LevelCursor->RunLevelTransition(from, to, seconds);
  isAdvancing = true;
  co_await LevelFocusRoutine(to, seconds);
  isAdvancing = false;
  // If a touch ended the scroll early, the cursor is still on its way and must be on the button
  // before the level opens.
  view->LevelCursor->ArriveAtOnce();
  next->OpenLevel();
  if (character) {
    unlockedProdigyIndex = -1;
    character->SetActive(true);
    UpdateNextCharacter();
  }
  for (float t = 0; t < SecondsAfterAdvance && !Touch::AnyNew(); t += Time::dt) co_await NextFrame{};
  view->SetInputLock(false);
  AfterNewLevelOpened.Raise();
}

}  // namespace Core::UI
