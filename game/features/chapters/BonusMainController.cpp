/*
 * Runs the screen that lists the chapters of one main category and starts the one the player
 * picks. Initialize hands the entry version, fee and state to the rows, lets the view lay them
 * out, and then moves the list to the promoted chapter or, without one, to the newest open one.
 * Clicks come back from the rows as events and lead to level 1 of the chapter, directly or after a
 * payment in coins or a watched video. The two paid ways share isPaid, which stops a further
 * purchase once one has gone through.
 */
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/chapters/BonusMainView.hpp"
#include "game/features/chapters/SpecialChapterConfig.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/meta/MainScreenController.hpp"
#include "game/player/BonusCategoryInfo.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using Managers::AnalyticsManager;
using Managers::LevelManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;

// The hub: all chapters of one kind, and the ways into them.
class BonusMainController : public ViewController<BonusMainView> {
 public:
  void Initialize() override {
    ViewController::Initialize();
    SetToUnmountOnClose = true;
    specLevelEntryHelper.SetSpecLevelEntryVersionConfig(
        _bonusMainCategory == BonusMainCategory::Nightmare
            ? RemoteConfigManager::NightmareLevelConfig()->nmSpecLevelEntrance
            : RemoteConfigManager::LevelConfig()->specLevelEntrance);
    // Fee and entry version must both be known before ShowChapters, which passes them to the rows.
    // The field's initial 100 holds only until this line.
    chapterEntryFee = RemoteConfigManager::AdmostConfig()->specLevelEntryCost;
    ShowChapters();
    if (IsChallenge()) AnalyticsManager::OnFeatureDisplay(FeatureType::ChallengeLevels);
  }

  void AddHandlers() override {
    // The rows are created in Initialize, so this has to run after it; a row made later would have
    // no handlers.
    for (auto& row : view->ChapterEntrances) {
      row->OnClick.Add(this, &BonusMainController::OnChapterEntranceClick);
      row->OnRwClick.Add(this, &BonusMainController::OnRwClaimOfChapterEntranceClick);
      row->OnPayWallClick.Add(this, &BonusMainController::OnPayWallButtonClick);
    }
    view->OnExitButtonClick.Add(this, &BonusMainController::OnClickExit);
    UIManager::WhenBackIsPressed(this, &BonusMainController::OnClickExit);
  }
  void Open() override {
    ViewController::Open();
    UIManager::Instance()->MainScreen()->Close();
    Managers::AxonEvents::RewardedAdOpportunity();
  }

 private:
  bool IsChallenge() const { return _bonusMainCategory == BonusMainCategory::Challenge; }

  void ShowChapters() {
    auto& chapters = LevelManager::CategoryInfos(_bonusMainCategory);
    auto& startLevels = LevelManager::SpecialChapterConfig()->StartLevels();
    auto promotedName = LevelManager::PromotedChapter();
    auto promoted = BonusCategory::None;
    int count = 0;
    // Makes sure that row i exists for chapter i before the loop indexes the rows. Disabled
    // chapters take up a row as well, so the two indexes stay in step.
    view->MakeRows(chapters.Count());
    for (int i = 0; i < chapters.Count(); ++i) {
      auto category = chapters[i].category;
      bool isEnabled = Configs::SpecialChapterConfig::IsEnabled(category);
      view->ChapterEntrances[i]->Initialize({category, -1}, specLevelEntryHelper.EntryVersion(),
                                            chapters[i].partIndexInMainCategory, isEnabled,
                                            startLevels.Get(category, 0), chapterEntryFee);
      // A promoted chapter that is disabled is passed over, since its row is no place to focus on;
      // the list then goes to the newest open one.
      if (isEnabled && EnumName(category) == promotedName) promoted = category;
      // Only enabled chapters add to the height of the list: of five chapters with two disabled,
      // UpdateLayout is given 3.
      count += isEnabled;
    }
    // Has to follow the loop, because it reads from the rows whether they are active and unlocked.
    auto newest = view->UpdateLayout(count);
    bool isPromoted = promoted != BonusCategory::None;
    auto& log = LogOf(*this);
    if (isPromoted) log.InfoFormat("Focusing on promoted category {0}", EnumName(promoted));
    else log.InfoFormat("Focusing on default category {0}", EnumName(newest));
    // The animated approach needs both a promoted chapter and the first-time flag; otherwise the
    // list is placed there at once.
    view->FocusOnChapter(isPromoted ? promoted : newest, isPromoted && LevelManager::IsChapterPromotedFirstTime());
  }

  void OnClickExit() {
    if (IsChallenge()) AnalyticsManager::OnFeatureClose(FeatureType::ChallengeLevels);
    UIManager::Instance()->ReturnToMap();
  }

  void OnChapterEntranceClick(BonusCategory category) {
    if (IsChallenge()) AnalyticsManager::OnFeatureSuccess(FeatureType::ChallengeLevels);
    LevelManager::PlaySpecialChapter(category, 1);
  }

  // The video was watched: the chapter stays open even if the hub has gone meanwhile.
  void OnRwClaimOfChapterEntranceClick(Ref<ChapterEntranceController> sender) {
    if (isPaid) return;
    // The category is copied when the video starts, so the unlock needs neither the row nor the
    // hub. Entering the chapter needs both, and is skipped if one of them has gone.
    Managers::AdsManager::Instance()->WatchRewarded(
        [self = Ref<BonusMainController>(this), sender, category = sender->Category()] {
          LevelManager::SetBonusCategoryUnlockedWithRwOrPay(category);
          if (self && sender) self->UnlockAndEnter(sender);
        },
        nullptr, RwType::BonusEntrance);
  }

  void OnPayWallButtonClick(Ref<ChapterEntranceController> sender) {
    if (isPaid) return;
    // TryConsumeCoin checks and takes the coins in one step, so the message appears only when
    // nothing was taken.
    if (ProfileManager::Instance()->TryConsumeCoin(chapterEntryFee)) UnlockAndEnter(sender);
    else UIManager::Instance()->ShowLocalizedMessageBox("NotEnoughCoinSpecialLevel");
  }

  // The row keeps its buttons until the screen has gone: a second tap must not pay again.
  void UnlockAndEnter(Ref<ChapterEntranceController> sender) {
    isPaid = true;
    // Used after a coin purchase as well as after a video, whatever its name suggests.
    sender->UnlockAfterRewarded();
    LevelManager::PlaySpecialChapter(sender->Category(), 1);
  }

  BonusMainCategory _bonusMainCategory = BonusMainCategory::Default;
  SpecLevelEntryVariantHelper specLevelEntryHelper;
  int chapterEntryFee = 100;
  bool isPaid = false;

  COMPONENT(BonusMainController, ViewController<BonusMainView>)
};
FIELDS(BonusMainController, _bonusMainCategory)

}  // namespace Core::UI
