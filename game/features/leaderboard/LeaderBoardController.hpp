#pragma once
#include "engine/ui/InputField.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/features/leaderboard/BoardViewController.hpp"
#include "game/features/leaderboard/LeaderBoardConfig.hpp"
#include "game/ui/framework/Controller.hpp"
#include "game/ui/popups/PopupViews.hpp"

namespace Core::UI {

using PellucorGames::UlvastModule::BoardItemInfo;
using PellucorGames::UlvastModule::BoardViewController;
using PellucorGames::UlvastModule::LeaderBoardConfig;

// One row of the board.
class BoardItemController : public Component {
 public:
  BoardItemInfo ActiveItemInfo;
  bool IsPlayer = false;

  void Initialize(bool aIsPlayer, int rank, const BoardItemInfo& itemInfo);
  void SetRank(int rank);

 private:
  Ref<TextGraphic> rankText, nameText;
  Ref<Image> panelImage, medalImage, avatarImage;
  Ref<SceneObject> rankPanel;
  List<Ref<Sprite>> medals;        // from the first rank on
  List<Ref<Sprite>> panelSprites;  // of others, and of the player
  float minRankPanelWidth = 120, rankPanelWidthIncreaseForeachDecimalAfterTwo = 23;

  COMPONENT(BoardItemController, Component)
};

class LeaderBoardView : public BasePopupView {
 public:
  Ref<BoardViewController> BoardView;
  Ref<BoardItemController> CenteredPlayerItem;  // stands in the middle until the list shows the player's own row there
  Ref<View> NameEditorView;
  Ref<TextGraphic> NamePlaceHolderText;
  Ref<InputField> NameInputField;
  Event<> OnSaveNameClick, OnChangeNameClick, OnExitClick;

  void FocusOnNameInputField() { NameInputField->Activate(); }

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

 private:
  Ref<Button> saveNameButton, changeNameButton, exitButton;

  COMPONENT(LeaderBoardView, BasePopupView)
};

// Slides from the rank that the player saw last time to the new one, and asks for a name the first time.
class LeaderBoardController : public ViewController<LeaderBoardView> {
 public:
  static constexpr auto PlayerPrefRank = "PlayerPrefRank", PlayerPrefUserName = "PlayerPrefUserName";

  using ViewController::Initialize;
  void Initialize(int playerRank, int lastRank);
  void AddHandlers() override;

 private:
  void OnItemDisplayedInSlider(Ref<SceneObject> row, int rank, bool isDisplayed);
  void ShowOther(Ref<SceneObject> row, int place, int rank);
  void OnSlidingComplete();
  void EditName() { view->NameEditorView->Open(); }
  void SaveName();
  void Exit();

  Ref<BoardItemController> playerBoardItem;  // the row that was the player's last
  Ref<LeaderBoardConfig> _config;
  BoardItemInfo playerInfo;
  int _lastRank = 0, _playerRank = 0, _playerScore = 0;
  int _maxAnimationLength = 20;  // ranks

  COMPONENT(LeaderBoardController, ViewController<LeaderBoardView>)
};

}  // namespace Core::UI
