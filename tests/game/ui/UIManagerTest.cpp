#include "engine/app/App.hpp"
#include "engine/app/Screen.hpp"
#include "engine/data/Random.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/debug/DemoController.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/levels/gameplay/SuccessFailController.hpp"
#include "game/meta/MainScreenController.hpp"
#include "game/ui/popups/SystemPopups.hpp"
#include "game/ui/start/SplashController.hpp"
#include "game/ui/widgets/ShopButtonAnimationController.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/ScreenTest.hpp"

using namespace Core;
using namespace Core::UI;
using PellucorGames::Jorbitt::GlobalEventsManager;

namespace {

TEST_F(ScreenTest, HeadScreensChangePlaces) {
  EXPECT_EQ(UIManager::CurrentHeadState(), HeadGuiState::Main);
  EXPECT_EQ(GlobalEventsManager::ActiveUI(), "MainScreenController");
  HeadGuiState seen{}, before{};
  UIManager::OnHeadGuiStateChange.Add(NoOwner,
                                      [&](HeadGuiState next) { seen = next, before = UIManager::CurrentHeadState(); });
  auto level = ui()->SetHeadGuiState(HeadGuiState::GamePlay, false);
  EXPECT_EQ(level, Ref<Controller>(ui()->GameScreen()));
  EXPECT_EQ(seen, HeadGuiState::GamePlay);
  EXPECT_EQ(before, HeadGuiState::Main);
  EXPECT_FALSE(ui()->MainScreen()->View()->ContentRoot->IsActive());
  ui()->ReturnToMap();
  ui()->ReturnToMap();
  EXPECT_EQ(ui()->HeadGuiSessionIndex[HeadGuiState::Main], 2);
  EXPECT_TRUE(ui()->MainScreen()->View()->ContentRoot->IsActive());
  EXPECT_THROW(ui()->SetHeadGuiState(HeadGuiState::Loading, true), NotSupported);
}

TEST_F(ScreenTest, StackedScreensCloseDownToTheOneBelow) {
  auto leave = ui()->SetGuiState(GuiState::QuitGame);
  ASSERT_TRUE(leave);
  EXPECT_EQ(UIManager::CurrentState(), GuiState::QuitGame);
  EXPECT_TRUE(ui()->IsOnTop(leave));
  Engine::Run(0.5f);
  LookAt("leave");
  int returns = 0;
  UIManager::OnReturnToMap.Add(NoOwner, [&] { ++returns; });
  finger.Tap("Panel/Stay");
  EXPECT_EQ(returns, 1);
  EXPECT_EQ(UIManager::CurrentState(), GuiState::None);
  Engine::Run(0.5f);
  EXPECT_TRUE(leave.WasDestroyed());
  // The phone's own button does the same.
  leave = ui()->SetGuiState(GuiState::QuitGame);
  Engine::Run(0.5f);
  Touch::Back();
  Engine::Run(0.5f);
  EXPECT_TRUE(leave.WasDestroyed());
  EXPECT_FALSE(App::IsQuitting());
  ui()->SetGuiState(GuiState::QuitGame);
  Engine::Run(0.5f);
  finger.Tap("Panel/Leave");
  EXPECT_TRUE(App::IsQuitting());
}

// What has no number is opened by its name, and is there again when what lay over it has gone.
TEST_F(ScreenTest, ScreensOpenByTheirNames) {
  auto settings = ui()->OpenByName("AdSettingsController");
  EXPECT_EQ(UIManager::CurrentState(), GuiState::Named);
  auto leave = ui()->OpenByName("LeavingGameConfirmationController");
  EXPECT_TRUE(ui()->IsOnTop(leave));
  UIManager::Finish(leave);
  Engine::Run(0.5f);
  EXPECT_TRUE(leave.WasDestroyed());
  EXPECT_TRUE(ui()->IsOnTop(settings));
  EXPECT_EQ(UIManager::CurrentState(), GuiState::Named);
  UIManager::Finish(settings);
  Engine::Run(0.5f);
  EXPECT_EQ(UIManager::CurrentState(), GuiState::None);
  // Opened twice, a popup gives the back key back all the same.
  auto warning = ui()->OpenByName("AttTrackingWarningController");
  EXPECT_EQ(ui()->OpenByName("AttTrackingWarningController"), warning);
  UIManager::Finish(warning);
  EXPECT_EQ(GlobalEventsManager::ActiveUI(), "MainScreenController");
  // One that takes the place of what is open, and is made anew for it, lies there once.
  ui()->OpenByName("DailyChallengeController");
  UIManager::Finish(ui()->OpenByName("AdSettingsController"));
  Engine::Run(1);
  Touch::Back();
  Engine::Run(1);
  EXPECT_EQ(UIManager::CurrentState(), GuiState::None);
  EXPECT_TRUE(HomeIsFree());

  auto box = ui()->OpenByName("MessageBoxController");
  EXPECT_TRUE(box && !ui()->IsOnTop(box)) << "a popup that opens alone lies on no stack";
  ExpectLog("NoSuchController cannot not be loaded.");
  EXPECT_FALSE(ui()->OpenByName("NoSuchController"));
}

TEST_F(ScreenTest, ScreensAreMountedLater) {
  Ref<LeavingGameConfirmationController> mounted, found;
  ui()->MountAsync<LeavingGameConfirmationController>({}, nullptr, [&](auto screen) { mounted = screen; });
  Engine::Step(2);
  ui()->MountSingleAsync<LeavingGameConfirmationController>(nullptr, [&](auto screen) { found = screen; });
  ASSERT_TRUE(mounted);
  EXPECT_EQ(found, mounted);
  EXPECT_FALSE(mounted->object->IsActive());
  ui()->Mount<LeavingGameConfirmationController>();
  ui()->Unmount<LeavingGameConfirmationController>();
  EXPECT_FALSE(ui()->IsAny<LeavingGameConfirmationController>());
  Engine::Step(2);
  EXPECT_TRUE(mounted.WasDestroyed());
}

TEST_F(ScreenTest, WhatCannotBeOpenedShowsTheNotice) {
  for (auto state : {static_cast<GuiState>(19), GuiState::Error}) {
    AllowLog("cannot not be loaded.");
    EXPECT_FALSE(ui()->SetGuiState(state) && state != static_cast<GuiState>(19));
    EXPECT_TRUE(ui()->MainScreen()->View()->ContentRoot->IsActive()) << "the home screen must stay";
    Engine::Run(0.6f);
    if (state == GuiState::Error) LookAt("notice");
    EXPECT_TRUE(Find("PlaceHolder"));
    Engine::Run(3.2f);
    EXPECT_FALSE(ui()->FindFirst<PlaceHolderController>("PlaceHolderController"));
    EXPECT_EQ(GlobalEventsManager::ActiveUI(), "MainScreenController");
  }
}

// Whatever hides it in the first moments, as an advertisement does.
TEST_F(ScreenTest, TheFirstPopupComesAlsoWhileItsCanvasIsHidden) {
  auto canvas = Find("TopCanvas");
  canvas->SetActive(false);
  auto box = ui()->SetGuiState(GuiState::VideoAdWaiting).As<AdFailMessageBoxController>();
  ASSERT_TRUE(box);
  Engine::Run(0.5f);
  canvas->SetActive(true);
  box->SetIsAdFailed(true);
  Engine::Run(0.5f);
  finger.Tap("Sheet/OK");
  Engine::Run(0.6f);
  EXPECT_TRUE(HomeIsFree());
}

TEST_F(ScreenTest, AMessageCanBeReadAndIsInNobodysWay) {
  ui()->ShowMessageBox("Saved");
  Engine::Run(0.6f);
  EXPECT_EQ(Find("MessageBox/Root/Text")->Get<RichText>()->text, "Saved");
  LookAt("message");
  EXPECT_EQ(GlobalEventsManager::ActiveUI(), "MainScreenController") << "the back key is not its own";
  // The next one has its own time.
  Engine::Run(1.4f);
  ui()->ShowMessageBox("Saved again");
  Engine::Run(2.4f);
  EXPECT_TRUE(Find("MessageBox"));
  Engine::Run(0.7f);
  EXPECT_FALSE(ui()->FindFirst<MessageBoxController>());
  ui()->ShowMessageBox("Saved once more");
  Engine::Run(0.6f);
  EXPECT_TRUE(HomeIsFree());
}

TEST_F(ScreenTest, TheAdBoxShowsOnlyWhenThereIsNoVideo) {
  AllowLog("cannot not be loaded.");
  auto box = ui()->SetGuiState(GuiState::VideoAdWaiting).As<AdFailMessageBoxController>();
  Engine::Run(1);
  EXPECT_FALSE(box->View()->IsOpen);
  EXPECT_EQ(box->View()->ContentRoot->localScale.x, 0);
  box->SetIsAdFailed(true);
  Engine::Run(0.5f);
  LookAt("no-video");
  EXPECT_EQ(Find("Paper")->Size().y, 980) << "the paper makes room for one button";
  // Kept after closing, it must leave nothing in the way.
  box->SetToUnmountOnClose = false;
  finger.Tap("Paper/Close");
  Touch::Back();
  Engine::Run(0.6f);
  EXPECT_FALSE(box->View()->IsOpen);
  EXPECT_TRUE(HomeIsFree());
  ASSERT_TRUE(Managers::RemoteConfigManager::AdmostConfig());
  Managers::RemoteConfigManager::AdmostConfig()->PaperRollOutSpeed = 0;  // must not keep the popup for ever
  EXPECT_EQ(ui()->SetGuiState(GuiState::VideoAdWaiting), Ref<Controller>(box));
  Engine::Run(0.5f);
  EXPECT_FALSE(box->View()->IsOpen) << "the failure of the last ad is forgotten";
  box->SetIsAdFailed(true);
  Engine::Run(0.5f);
  finger.Tap("Sheet/OK");
  finger.Tap("Play");
  Engine::Run(0.5f);
  EXPECT_TRUE(box.WasDestroyed());
}

TEST_F(ScreenTest, WhatIsOpenedWhileItClosesStays) {
  auto fail = [this] {
    auto box = ui()->SetGuiState(GuiState::VideoAdWaiting).As<AdFailMessageBoxController>();
    box->SetIsAdFailed(true);
    return box;
  };
  auto box = fail();
  Engine::Run(1);
  finger.Tap("Sheet/OK");
  Engine::Run(0.05f);
  EXPECT_EQ(fail(), box);
  Engine::Run(1);
  ASSERT_TRUE(box);
  EXPECT_TRUE(box->View()->IsOpen);
  EXPECT_EQ(Find("Paper")->Size().y, 980);
  finger.Tap("Sheet/OK");
  Engine::Run(1);
  EXPECT_TRUE(box.WasDestroyed());
}

TEST_F(ScreenTest, PopupsThatStayMountedLeaveNothingInTheWay) {
  AllowLog("cannot not be loaded.");
  auto box = ui()->SetGuiState(GuiState::VideoAdWaiting).As<AdFailMessageBoxController>();
  box->SetToUnmountOnClose = false;
  box->Exit();
  Engine::Run(1);
  auto leave = ui()->SetGuiState(GuiState::QuitGame);
  leave->SetToUnmountOnClose = false;
  Engine::Run(0.5f);
  // One press of the back key closes one of them.
  EXPECT_EQ(ui()->SetGuiState(GuiState::VideoAdWaiting), Ref<Controller>(box));
  box->SetToUnmountOnClose = false;
  box->SetIsAdFailed(true);
  Engine::Run(0.5f);
  Touch::Back();
  Engine::Run(1);
  EXPECT_FALSE(box->View()->IsOpen);
  EXPECT_EQ(UIManager::CurrentState(), GuiState::QuitGame);
  leave->SetToUnmountOnClose = false;
  leave->Close();
  Engine::Run(0.5f);
  EXPECT_TRUE(HomeIsFree()) << "something still takes the touches";
}

// The sheet hides what lies below its edge, and what lies behind a closed popup brightens step by step.
TEST_F(ScreenTest, PopupsMoveAsOnePiece) {
  auto box = ui()->SetGuiState(GuiState::VideoAdWaiting).As<AdFailMessageBoxController>();
  box->SetIsAdFailed(true);
  Engine::Run(1);
  auto ok = Find("Sheet/OK");
  auto place = ok->ToWorld(ok->LocalCorner() + ok->Size() / 2);
  EXPECT_TRUE(HitTest(place)[0]->object->IsBelow(*ok));
  Find("Paper")->SetHeight(300);
  EXPECT_FALSE(HitTest(place)[0]->object->IsBelow(*ok));
  ui()->Finish(box);
  Engine::Run(1);
  auto settings = ui()->SetGuiState(GuiState::Settings);
  Engine::Run(1);
  ui()->Finish(settings);
  Engine::Run(0.05f);
  EXPECT_FALSE(settings.WasDestroyed());
  Engine::Run(1);
  EXPECT_TRUE(settings.WasDestroyed());
}

TEST(FadedView, IsSeenAlsoWhenOpenedBeforeItWasEverActive) {
  auto curtain = NewObject("Curtain", nullptr), cloth = NewObject("Root", curtain);
  curtain->SetActive(false);
  cloth->Add<RawImage>()->color.a = 0;
  auto view = curtain->Add<StandaloneFadedView>();
  view->ContentRoot = cloth;
  view->Open();
  EXPECT_EQ(cloth->Get<RawImage>()->color.a, 1);
}

TEST_F(ScreenTest, TheResultIsShownAndThenGoesOn) {
  int won = 0, failed = 0;
  auto overlay = ui()->SetGuiState(GuiState::Success).As<SuccessFailController>();
  overlay->SetWin([&] { ++won; });
  Engine::Run(0.3f);
  LookAt("success");
  overlay->SetFail([&] { ++failed; }, true);
  EXPECT_EQ(Find("SuccessFail/Root/Revised/Fail")->name, "Fail");
  Engine::Run(0.7f);
  EXPECT_EQ(failed, 0);
  Engine::Run(0.1f);
  EXPECT_EQ(failed, 1);
  Engine::Run(2);
  EXPECT_EQ(won, 0);
  // Also when a screen below it closes.
  overlay = ui()->SetGuiState(GuiState::Success).As<SuccessFailController>();
  overlay->SetWin([&] { ++won; });
  ui()->SetGuiState(GuiState::None);
  Engine::Run(2);
  EXPECT_EQ(won, 1);
  // A continuation that closes everything itself.
  overlay = ui()->SetGuiState(GuiState::Skip).As<SuccessFailController>();
  overlay->SetSkip([this] { ui()->ReturnToMap(); });
  Engine::Run(0.5f);
  EXPECT_TRUE(overlay.WasDestroyed());
}

class PlainScreen : public Controller {
 public:
  int closes = 0;
  void Initialize() override {}
  void AddHandlers() override {}
  void Close() override { ++closes; }
  COMPONENT(PlainScreen, Controller)
};
FIELDS(PlainScreen)

TEST(StackController, AScreenOpenedAgainComesToTheTop) {
  auto make = [] { return NewObject("Screen", nullptr)->Add<PlainScreen>(); };
  auto home = make(), a = make(), b = make(), c = make();
  StackController stack(home);
  stack.Push(GuiState::Hint, a, false);
  stack.Push(GuiState::DailyBonus, b, true);
  stack.Push(GuiState::Hint, a, false);
  EXPECT_EQ(stack.Count(), 2);  // b gave way
  EXPECT_EQ(b->closes, 1);
  stack.Push(GuiState::DailyBonus, b, false);
  stack.Push(GuiState::Hint, c, false);
  EXPECT_EQ(stack.Count(), 3);
  EXPECT_TRUE(stack.Peek().Contains(c));
  stack.Pop();
  stack.Pop();
  ExpectLog("Cannot pop when only one item.");
  EXPECT_FALSE(stack.Pop());
}

TEST(RewardFlight, IconsDisappearInTime) {
  auto canvas = NewObject("Canvas", nullptr);
  canvas->Add<Canvas>();
  auto flight = NewObject("Flight", canvas);
  auto controller = flight->Add<ShopButtonAnimationController>();
  auto icon = NewObject("Icon", nullptr), end = NewObject("End", canvas);
  icon->Add<Image>();
  Write(*controller, FieldOf(*controller, "_iconTemplate"), icon);
  Write(*controller, FieldOf(*controller, "_endPoint"), end);
  controller->StartAnimation(RewardType::Hint, 3, {100, 100});
  Engine::Run(0.25f);
  EXPECT_EQ(flight->ChildCount(), 3);
  Engine::Run(0.85f);
  EXPECT_EQ(flight->ChildCount(), 0);
  controller->StartAnimation(RewardType::Hint, 2, {100, 100});
  Engine::Run(0.3f);
  flight->SetActive(false);
  Engine::Step(2);
  EXPECT_EQ(flight->ChildCount(), 0);
}

// A player who taps wildly finds no dead end. SEED=n taps elsewhere.
TEST_F(ScreenTest, RandomFingersDoNoHarm) {
  AllowLog("");
  for (int frame = 0; frame < 10000 && !App::IsQuitting();) {
    if (Random::Below(20) == 0) {
      auto opened = ui()->SetGuiState(static_cast<GuiState>(Random::Between(-5, 53)));
      if (auto box = opened.As<AdFailMessageBoxController>()) box->SetIsAdFailed(Random::Below(4) > 0);
      if (auto overlay = opened.As<SuccessFailController>())
        overlay->SetFail([this] { Random::Below(2) ? ui()->ReturnToMap() : ui()->ShowMessageBox("Again"); }, true);
    }
    if (Random::Below(30) == 0) Touch::Back(), Engine::Step(), ++frame;
    Vector2 place{Random::Real(0, 1080), Random::Real(0, 1920)};
    if (Random::Below(3)) finger.TapAt(place), frame += 5;
    else finger.DragTo(place, {Random::Real(0, 1080), Random::Real(0, 1920)}, 0.1f), frame += 8;
  }
  for (auto& line : Log::Lines()) EXPECT_FALSE(line.isFault) << line.text;
  if (App::IsQuitting()) return;  // the player left the game, which is no dead end
  Ads::Close();
  ui()->ReturnToMap();
  Engine::Run(2);
  EXPECT_EQ(ui()->FindAll<Controller>().Count(), 4);  // both head screens, each under two names
  EXPECT_TRUE(HomeIsFree()) << "something still takes the touches";
}

TEST(Splash, FitsPhonesAndTablets) {
  for (auto [width, height, dpi, picture] : {std::tuple(1080, 1920, 420.0f, "Shared/Pictures/Landscape"),
                                             std::tuple(1536, 2048, 264.0f, "DynamicTextures/splash-ipad")})
    EXPECT_TRUE(Game::Run([=] {
      Screen::width = width, Screen::height = height, Screen::dpi = dpi;
      Game::Begin();
      Engine::Step();
      auto splash = FindFirst<SplashController>();
      splash->UpdateProgress(0.62f);
      Engine::Step(13);
      EXPECT_EQ(splash->View()->BgImage->sprite, Assets::Load<Sprite>(picture));
      EXPECT_NEAR(Find("Fill")->Size().x, 0.62f * 836, 0.1f);
      LookAt("splash-" + std::to_string(width));
    }));
}

}  // namespace
