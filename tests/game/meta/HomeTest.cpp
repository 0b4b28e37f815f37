/*
 * Taps through the home screen, its settings and its tabs, and checks where each way leads, what
 * is shown there and that the player gets back. The fixtures Home, AllTabs and Tabs set up the
 * screen under test with a chosen row of tabs, while OnHome plays a whole start of the game and
 * clears away the pages that open by themselves. The runs between taps give popups time to open or
 * close before the state is read. UIManager::CurrentState tells which popup is open, with None for
 * the bare home screen.
 */
#include "engine/app/Screen.hpp"
#include "engine/data/Format.hpp"
#include "engine/text/Text.hpp"
#include "engine/ui/Hit.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/FeatureManager.hpp"
#include "game/features/daily/DailyChallengeCooldown.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/meta/HeaderFooterController.hpp"
#include "game/meta/phases/GameManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/popups/SystemPopups.hpp"
#include "services/links/LinkOpener.hpp"
#include "services/share/ShareSheet.hpp"
#include "tests/support/ScreenTest.hpp"

using namespace Core;
using namespace Core::UI;
using Managers::AudioManager;
using Managers::FeatureManager;
using Managers::GameManager;
using Managers::LocalizationManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;

namespace {

struct Home : ScreenTest {
  void SetUp() override {
    // The features are set up before the screen, so that its buttons and tabs find them ready.
    FeatureManager::Instance()->Initialize(nullptr);
    ScreenTest::SetUp();
    Engine::Run(0.5f);
  }
};

// The whole game, of a player who has had today's present and looks around before the next level.
void OnHome(std::function<void()> play) {
  EXPECT_TRUE(Game::Run([play] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    auto profile = ProfileManager::Instance();
    // Makes the present look as if it had been taken just now. The helper has to refresh
    // afterwards, or it would go on with what it read at the start.
    profile->Set("LastRewardTime", Core::Utility::DateTimeExt::Convert(GameManager::Now()));
    profile->Set("LastDailyReward", 2);
    GameManager::DailyHelper().Refresh();
    // Several pages may come one after another, so whatever is open is closed three times, 1.5
    // seconds apart.
    for (int i = 0; i < 3; ++i) {
      Engine::Run(1.5f);
      if (UIManager::CurrentState() != GuiState::None) UIManager::Instance()->ReturnToMap();
    }
    play();
  }));
}

std::string TextOf(const std::string& path) { return Find(path)->Get<TextGraphic>()->text; }
bool IsThere(const std::string& name) {
  auto found = FindAll<Button>();
  return std::any_of(found.begin(), found.end(), [&](auto& button) { return button->object->name == name; });
}
// World positions, because marker and tabs hang below different parents and their local places
// could not be compared.
float MarkerX() { return Find("Footer/LongPanel/Marker")->WorldPosition().x; }
float TabX(const std::string& tab) { return Find("Tabs/" + tab + "Tab")->WorldPosition().x; }

TEST_F(Home, SettingsSwitchWhatIsOnTheScreen) {
  LookAt("home");
  auto& audio = *AudioManager::Instance();
  finger.Tap("MainScreen/Root/Settings");
  Engine::Run(0.6f);
  LookAt("settings");
  ASSERT_EQ(UIManager::CurrentState(), GuiState::Settings);
  EXPECT_FALSE(IsThere("Home")) << "there is a tab for that";
  finger.Tap("Switches/Music");
  finger.Tap("Switches/Sound");
  finger.Tap("Switches/Vibration");
  // Fails as soon as one of the three is still on.
  EXPECT_FALSE(audio.IsBgMusicOn() || audio.IsSfxOn() || audio.IsVibrationOn());
  LookAt("settings-off");
  finger.Tap("Panel/Close");
  Engine::Run(0.6f);
  EXPECT_EQ(UIManager::CurrentState(), GuiState::None);
  finger.Tap("MainScreen/Root/Settings");
  Engine::Run(0.6f);
  // The popup was closed and opened again in between. Had it forgotten the stored state, this tap
  // would switch the music off once more.
  finger.Tap("Switches/Music");
  EXPECT_TRUE(audio.IsBgMusicOn()) << "the switch knows that it was off";
}

TEST_F(Home, ALanguageIsChosenWhileAllTextsAreInSight) {
  finger.Tap("MainScreen/Root/Settings");
  Engine::Run(0.6f);
  auto languages = LocalizationManager::Instance()->GetLanguageList();
  ASSERT_EQ(languages.Count(), 6);
  std::set<std::string> words;
  for (int i = 0; i < languages.Count(); ++i) {
    auto code = languages.At(i).first;
    auto before = LocalizationManager::ActiveLanguageCode();
    auto button = MiddleOf("Panel/Language");
    // Both taps fall on the same spot, the second on whatever the opening list has put there. It
    // must not pick a language by accident.
    finger.TapAt(button), Engine::Run(0.2f), finger.TapAt(button);
    Engine::Run(0.6f);
    EXPECT_EQ(LocalizationManager::ActiveLanguageCode(), before) << "a double tap chooses nothing yet";
    EXPECT_FALSE(IsInSight("MainScreen/Root/Coins")) << "the arrow lies there";
    // Six rows of 146 lie around the middle of the list, the first on top. For i = 0 the tap is (3
    // - 0 - 0.3) * 146 = 394 above the middle, for i = 5 it is 336 below it. That is three tenths
    // down into the row, well away from its edges.
    finger.TapAt(MiddleOf("List/Rows") + Vector2{0, (languages.Count() / 2.0f - i - 0.3f) * 146});
    Engine::Run(0.3f);
    EXPECT_EQ(LocalizationManager::ActiveLanguageCode(), code);
    LookAt("languages-" + code);
    finger.Tap("Header/Back");
    Engine::Run(0.6f);
    LookAt("settings-" + code);
    EXPECT_EQ(UIManager::CurrentState(), GuiState::Settings);
    // A set keeps equal words once, so a language that left the label untranslated would make it
    // smaller than six.
    words.insert(TextOf("Switches/Music/Label"));
  }
  EXPECT_EQ(words.size(), 6u) << "each has its own word for it";
  Touch::Back();
  Engine::Run(0.6f);
  LookAt("home-ar");
  EXPECT_EQ(UIManager::CurrentState(), GuiState::None);
}

struct AllTabs : ScreenTest {
  void SetUp() override {
    // Has to be set before the screen is built, as the footer takes its tabs from it.
    RemoteConfigManager::AdmostConfig()->footerOptions = "0,1,2,3,4,5,6,7";
    FeatureManager::Instance()->Initialize(nullptr);
    ScreenTest::SetUp();
    Engine::Run(1);
  }
};

TEST_F(AllTabs, EachAnswersToItsWholeWidth) {
  LookAt("eight-tabs");
  auto tabs = Find("LongPanel/Tabs");
  // Each of the eight tabs should own an equal share of the width. On a row 1080 wide that is 135,
  // and the points tested lie 61 to the left and right of the middle, close to the neighbours.
  float share = tabs->Size().x / 8;
  for (auto tab : tabs->Children()) {
    for (float side : {-0.45f, 0.45f}) {
      auto hits = HitTest(tab->ToWorld({side * share, 0}));
      ASSERT_FALSE(hits.empty());
      // The first hit is the one that gets the touch, so nothing may lie over the tab there, not
      // even a part of the next one.
      EXPECT_TRUE(hits[0]->object->IsBelow(*tab)) << tab->name << " " << side;
    }
  }
}

struct Tabs : ScreenTest {
  void SetUp() override {
    RemoteConfigManager::AdmostConfig()->footerOptions = "3,1,5,7";
    FeatureManager::Instance()->Initialize(nullptr);
    ScreenTest::SetUp();
    Engine::Run(1);
  }
};

TEST_F(Tabs, LeadToTheirScreensAndBack) {
  LookAt("tabs");
  EXPECT_FALSE(IsThere("Settings")) << "it has a tab";
  // The marker has to stand below the tab of the open screen, give or take one unit.
  EXPECT_NEAR(MarkerX(), TabX("Home"), 1);
  finger.Tap("SettingsTab/Button");
  Engine::Run(0.6f);
  LookAt("tabs-settings");
  EXPECT_EQ(UIManager::CurrentState(), GuiState::Settings);
  EXPECT_NEAR(MarkerX(), TabX("Settings"), 1);
  // A phase that had opened this popup would have locked the home screen.
  ui()->MainScreen()->SetInputLock(true);
  finger.Tap("HomeTab/Button");
  Engine::Run(0.6f);
  EXPECT_EQ(UIManager::CurrentState(), GuiState::None);
  EXPECT_NEAR(MarkerX(), TabX("Home"), 1);
  // The tab must also lift the lock set above, or the home screen would be in sight but take no
  // taps.
  EXPECT_FALSE(ui()->MainScreen()->View()->foregroundBlocker->IsActive());
}

TEST_F(Tabs, LockedOnesSayWhy) {
  finger.Tap("TriviaRushTab/Button");
  Engine::Run(0.3f);
  LookAt("tabs-locked");
  EXPECT_EQ(UIManager::CurrentState(), GuiState::None);
  EXPECT_EQ(TextOf("Bubble/Words"), "Unlocks at Level 17");
  // Now the whole footer is locked, so even the settings tab, which works otherwise, answers with
  // words and opens nothing.
  ui()->SetIsFooterLocked(true);
  finger.Tap("SettingsTab/Button");
  Engine::Run(0.3f);
  EXPECT_EQ(UIManager::CurrentState(), GuiState::None);
  EXPECT_EQ(TextOf("Bubble/Words"), "DISABLED");
  ui()->SetIsFooterLocked(false);
  finger.Tap("SettingsTab/Button");
  // Long enough for the bubble to disappear as well, which the last line looks at.
  Engine::Run(3);
  EXPECT_EQ(UIManager::CurrentState(), GuiState::Settings);
  EXPECT_FALSE(Find("LockMessage")->Child("Bubble")->IsActive());
}

TEST(HomeScreen, TheFirstShareIsPaid) {
  OnHome([] {
    LookAt("whole-home");
    auto coins = [] { return ProfileManager::Instance()->CurrentUser().Coin; };
    int before = coins();
    ShareSheet::Instance().mode = ServiceMode::Throwing;  // on a phone that cannot share, too
    // The second visit shares again, but the sum stays at 50 and does not become 100, and the sign
    // for the reward is gone for good.
    for (int visit = 0; visit < 2; ++visit) {
      finger.Tap("MainScreen/Root/Settings");
      Engine::Run(0.6f);
      EXPECT_EQ(Find("Rewards/Share")->Child("Reward")->IsActive(), visit == 0);
      finger.Tap("Rewards/Share");
      Engine::Run(0.2f);
      EXPECT_FALSE(Find("Rewards/Share")->Child("Reward")->IsActive());
      EXPECT_EQ(coins(), before + 50);
      UIManager::Instance()->ReturnToMap();
      Engine::Run(0.5f);
    }
  });
}

TEST(HomeScreen, CoinsCountUpAndLandOnTheirIcon) {
  OnHome([] {
    finger.Tap("MainScreen/Root/Settings");
    Engine::Run(0.6f);
    int before = ProfileManager::Instance()->CurrentUser().Coin;
    finger.Tap("Rewards/Share");
    // Reads the number on the screen, which lags behind the profile: the 50 coins are booked, but
    // the counter rises as the icons arrive.
    auto count = [] { return std::stoi(TextOf("HeaderCoins/Count")); };
    Engine::Run(2.7f);
    EXPECT_EQ(count(), before) << "none has arrived yet";
    EXPECT_FALSE(IsInSight("MainScreen/Root/Coins")) << "one counter is enough";
    LookAt("coins-start");
    Engine::Run(1);
    LookAt("coins-arrive");
    EXPECT_GT(count(), before);
    EXPECT_LT(count(), before + 50);
    Vector3 place;
    // Steps until the last icon has disappeared and remembers where it was one step earlier. That
    // place, and not the start of the flight, must be the coin in the header.
    for (auto icons = Find("CoinFlight"); icons->ChildCount() > 0; Engine::Step())
      place = icons->Child(icons->ChildCount() - 1)->WorldPosition();
    EXPECT_NEAR(place.x, Find("HeaderCoins/Coin")->WorldPosition().x, 1);
    Engine::Run(0.5f);
    EXPECT_EQ(count(), before + 50);
    UIManager::Instance()->ReturnToMap();
    EXPECT_TRUE(IsInSight("MainScreen/Root/Coins"));
  });
}

TEST(HomeScreen, TheDailyChallengeRestsUntilTheNextMorning) {
  OnHome([] {
    auto& features = *FeatureManager::Instance();
    auto status = [&] { return features.GetState(FeatureType::DailyChallenge).Status; };
    // The levels come first, then the rest: it is locked before level 10, open at level 10, and
    // resting once it has been played.
    EXPECT_EQ(status(), FeatureStatus::LevelLocked);
    ProfileManager::Instance()->Set("OpenedLevel", 10);
    EXPECT_EQ(status(), FeatureStatus::Active);
    Managers::DailyChallengeCooldown::SetDailyPlayDateTime();
    EXPECT_EQ(status(), FeatureStatus::CooldownLocked);
    auto rest = features.GetState(FeatureType::DailyChallenge).Cooldown;
    EXPECT_TRUE(rest > TimeSpan() && rest <= TimeSpan::FromDays(1));
    // Puts the clock three seconds before the end of the rest. After 1.5 seconds it must still be
    // locked, after 4.5 it must be open, without any tap or new start.
    Date::SetUtcNow(Date::UtcNow() + rest - TimeSpan::FromSeconds(3));
    Engine::Run(1.5f);
    EXPECT_EQ(status(), FeatureStatus::CooldownLocked);
    Engine::Run(3);
    EXPECT_EQ(status(), FeatureStatus::Active);
  });
}

TEST(HomeScreen, WhoStandsBesideThePathTellsOfHimself) {
  OnHome([] {
    ProfileManager::Instance()->Set("OpenedLevel", 12);
    // The path is scrolled without delay, so that the turtle is in sight when the finger looks for
    // it.
    ProfileManager::Instance()->Set("LevelIndex", 10);
    UIManager::Instance()->Map->ScrollToLastOpenedLevel(0);
    Engine::Run(0.5f);
    LookAt("character");
    // Sixty units above his middle still seems to belong to him but must not answer; only the
    // statue itself does.
    finger.TapAt(MiddleOf("Turtle") + Vector2{0, 60});
    Engine::Run(0.6f);
    EXPECT_EQ(UIManager::CurrentState(), GuiState::None) << "the air above him is nobody";
    finger.Tap("Turtle/Passive/Statue");
    Engine::Run(0.6f);
    LookAt("card");
    EXPECT_EQ(UIManager::CurrentState(), GuiState::Prodigy);
    EXPECT_EQ(TextOf("Card/NameText"), "Lightning Lottie");
    EXPECT_EQ(TextOf("Card/DateText"), "(137 when she set off, 138 on arrival)");
    finger.Tap("Card/ContinueButton");
    Engine::Run(0.6f);
    EXPECT_EQ(UIManager::CurrentState(), GuiState::None);
  });
}

TEST(HomeScreen, EveryButtonLeadsSomewhereAndBack) {
  OnHome([] {
    ProfileManager::Instance()->Set("OpenedLevel", 30);
    Engine::Run(0.5f);
    LookAt("all-open");
    auto screens = UIManager::Instance();
    // The village has its place at the top as soon as the screens change.
    finger.Tap("MainScreen/Root/Settings");
    Engine::Run(0.6f);
    finger.Tap("Panel/Close");
    Engine::Run(1);
    LookAt("with-village");
    EXPECT_TRUE(Find("Header/BuildingMeta"));
    for (auto button : {"RightSide/DailyChallenge", "RightSide/TriviaRush", "LeftSide/Village", "ChallengeTab/Button",
                        "MainScreen/Root/Settings", "MainScreen/Root/Play", "ShopTab/Button", "SpecialTab/Button"}) {
      auto path = std::string(button);
      // Some ways open a popup, others a placeholder screen that leaves the state at None, so both
      // count as having arrived.
      auto isSomewhere = [&] {
        return UIManager::CurrentState() != GuiState::None || screens->FindFirst<PlaceHolderController>();
      };
      finger.Tap(path);
      EXPECT_TRUE(Game::PlayUntil(isSomewhere, 1)) << path;
      Engine::Run(1);
      LookAt("way-" + Replaced(path, "/", "-"));
      // A placeholder gets no tap. It has to go by itself within the three seconds granted below.
      if (UIManager::CurrentState() != GuiState::None) finger.Tap("HomeTab/Button");
      EXPECT_TRUE(Game::PlayUntil([&] { return !isSomewhere(); }, 3)) << path;
      Engine::Run(1);
      // A blocker left behind by one way would swallow the tap on the next button.
      EXPECT_FALSE(screens->MainScreen()->View()->foregroundBlocker->IsActive()) << path;
    }
  });
}

// The header's arrow goes with the screen that asked for it, also when that one had hardly begun to open.
TEST(HomeScreen, WhoTurnsBackAtOnceFindsItAsItWas) {
  OnHome([] {
    ProfileManager::Instance()->Set("OpenedLevel", 30);
    Engine::Run(0.5f);
    for (auto button : {"RightSide/DailyChallenge", "RightSide/TriviaRush", "ShopTab/Button", "SpecialTab/Button"}) {
      finger.Tap(button);
      // No time passes between the two taps, so the screen is called off before its opening has
      // got anywhere. After a second its arrow must not have turned up late.
      finger.Tap("HomeTab/Button");
      Engine::Run(1);
      EXPECT_FALSE(IsInSight("Header/Back")) << button;
    }
  });
}

// Nothing that can be tapped lies beyond the edge, under the camera or below the tabs, and no tab over the banner.
TEST(HomeScreen, FitsEveryPhone) {
  // A tall, a common and a nearly square shape, each in a language written from the left and one
  // from the right, which makes six starts of the game.
  for (auto [width, height] : {std::pair(1080, 2400), std::pair(720, 1280), std::pair(1536, 2048)})
    for (auto language : {"de", "ar"}) {
      Screen::width = width, Screen::height = height;
      // Leaves 40 free at the bottom and 60 at the top: of a height of 2400, the part from 40 to
      // 2340 remains.
      Screen::safeArea = {0, 40, static_cast<float>(width), static_cast<float>(height) - 100};
      auto name = std::to_string(width) + "-" + language;
      SCOPED_TRACE(name);
      OnHome([&] {
        LocalizationManager::Instance()->TrySetLanguage(language);
        Engine::Run(0.2f);
        LookAt("home-" + name);
        Rect safe = Screen::SafeArea();
        auto footer = Find("Footer"), banner = Find("TestBanner/Ad");
        // The upper edge of the footer. No button of the main screen may reach below it.
        float tabs = footer->ToWorld({0, footer->Size().y}).y;
        // The banner is measured from its middle, so half its height leads to its upper edge,
        // which has to meet the lower edge of the footer.
        EXPECT_NEAR(banner->ToWorld({0, banner->Size().y / 2}).y, footer->WorldPosition().y, 0.5f);
        for (auto& button : UIManager::Instance()->MainScreen()->object->GetAllDown<Button>()) {
          auto& place = *button->object;
          // Two opposite corners in world units are enough, as the buttons stand upright. The safe
          // area begins at x = 0, so its width is also its right edge.
          auto low = place.ToWorld(place.LocalCorner()), high = place.ToWorld(place.LocalCorner() + place.Size());
          EXPECT_TRUE(low.x >= 0 && low.y >= tabs && high.x <= safe.width && high.y <= safe.y + safe.height)
              << place.name;
        }
        finger.Tap("MainScreen/Root/Settings");
        Engine::Run(0.6f);
        LookAt("settings-" + name);
      });
    }
}

TEST_F(Home, SideButtonsMakeRoomForOneMore) {
  EXPECT_TRUE(Find("RightSide/TriviaRush"));
  EXPECT_FALSE(IsThere("MissedReward"));
  // Set in the model alone, without a present behind it. The new button takes the place on the
  // right, and TriviaRush moves over to the left.
  ui()->MainScreen()->Model().Set(MainScreenModel::IsDailyMissedRewardReady, true);
  Engine::Step(2);
  EXPECT_TRUE(Find("RightSide/MissedReward"));
  EXPECT_TRUE(Find("LeftSide/TriviaRush"));
  LookAt("missed");
  // There is none after all.
  finger.Tap("RightSide/MissedReward");
  // The tap finds nothing to give, so the button goes and TriviaRush returns to its old side.
  Engine::Step(2);
  EXPECT_FALSE(IsThere("MissedReward"));
  EXPECT_TRUE(Find("RightSide/TriviaRush"));
}

TEST_F(Home, AdSettingsLeadToTheNetworksPage) {
  ui()->SetGuiState(GuiState::AdSettings);
  Engine::Run(0.5f);
  LookAt("ads");
  finger.Tap("Panel/Privacy");
  // The opener keeps a list of its calls, and the latest must carry the address of the page.
  EXPECT_EQ(LinkOpener::Instance().Calls().back().arguments[0].Get<std::string>(), "https://ads.example.com/privacy");
  finger.Tap("Answers/Yes");
  Engine::Run(0.5f);
  EXPECT_EQ(UIManager::CurrentState(), GuiState::None);
}

}  // namespace
