/*
 * Presents a newly promoted chapter and offers the ways into it. The controller reads the
 * chapter's name from LevelManager, fills the view, and lets the configured entry version decide
 * between a plain start and one that costs coins or a watched video. The view turns button clicks
 * into events, and both paid ways meet in UnlockAndEnter, which goes on through the virtual
 * OnClickApprove that the plain button calls too. The nightmare popup builds on this: it adds a
 * video clip and, if configured, a sample level that loads asynchronously, with the default intro
 * as fallback.
 */
#include "engine/animation/VideoPlayer.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/chapters/ChapterPicture.hpp"
#include "game/features/chapters/SpecLevelEntryVariantHelper.hpp"
#include "game/features/chapters/SpecialChapterConfig.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/player/BonusCategoryInfo.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/framework/Controller.hpp"
#include "game/ui/popups/PopupViews.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

using Managers::AnalyticsManager;
using Managers::AudioManager;
using Managers::LevelManager;
using Managers::LocalizationManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;

class BonusIntroView : public BasePopupView {
 public:
  Ref<TextGraphic> TitleText, ChapterNoText;
  List<Ref<Image>> ActiveCategoryImages;
  Ref<ChapterPicture> picture;
  Ref<SceneObject> DefaultIntro, RwEntryIntro, FooterArea;
  Event<> OnContinueButtonClick, OnExitClick, OnPayWallButtonClick, OnRwButtonClick;

  void SetIsPaywallButtonEnabled(bool on) { payWallButton->interactable = on; }
  // A fee is always asked for, also where none is set.
  int EntryFee() const { return entryFee; }
  // The label and the stored fee change together, because the controller reads EntryFee() back for
  // the affordability check and for the purchase. A configured 0 therefore shows and costs 100,
  // while 250 stays 250.
  void SetEntryFee(int fee) {
    entryFee = fee == 0 ? DefaultFee : fee;
    EntryFeeText->SetText(std::to_string(entryFee));
  }

 protected:
  void AddHandlers() override {
    Relay(continueButton, *this, OnContinueButtonClick);
    Relay(exitButton, *this, OnExitClick);
    Relay(exitButton2, *this, OnExitClick);
    Relay(payWallButton, *this, OnPayWallButtonClick);
    Relay(rwButton, *this, OnRwButtonClick);
  }
  void RemoveHandlers() override {
    // This list has to match the buttons relayed in AddHandlers; one added there belongs here too.
    for (auto& button : {continueButton, exitButton, exitButton2, payWallButton, rwButton}) Release(button, *this);
  }

 private:
  static constexpr int DefaultFee = 100;

  Ref<TextGraphic> EntryFeeText;
  Ref<Button> continueButton, exitButton, exitButton2, payWallButton, rwButton;
  int entryFee = DefaultFee;

  COMPONENT(BonusIntroView, BasePopupView)
};
FIELDS(BonusIntroView, TitleText, ChapterNoText, EntryFeeText, ActiveCategoryImages, picture, continueButton,
       exitButton, exitButton2, payWallButton, rwButton, DefaultIntro, RwEntryIntro, FooterArea)

// A chapter that the player has just reached on the map.
class BonusIntroController : public ViewController<BonusIntroView> {
 public:
  void Initialize() override {
    ViewController::Initialize();
    // The entry list follows _mainCategory, a field bound through FIELDS, and not the chapter that
    // ReadCategory finds afterwards. It has to be set before ShowWaysIn asks for the entry
    // version.
    specLevelEntryHelper.SetSpecLevelEntryVersionConfig(
        _mainCategory == BonusMainCategory::Nightmare ? RemoteConfigManager::NightmareLevelConfig()->nmSpecLevelEntrance
                                                      : RemoteConfigManager::LevelConfig()->specLevelEntrance);
    ReadCategory();
    ShowCategory();
    ShowWaysIn();
    Show(view->FooterArea, UIManager::Instance()->IsFooterActive());
    if (IsChallenge()) AnalyticsManager::OnFeatureDisplay(FeatureType::ChallengeLevelsIntro);
  }

  void AddHandlers() override {
    view->OnContinueButtonClick.Add(this, [this] { OnClickApprove(); });
    view->OnExitClick.Add(this, [this] { OnClickExit(); });
    view->OnPayWallButtonClick.Add(this, &BonusIntroController::OnPayWallButtonClick);
    view->OnRwButtonClick.Add(this, &BonusIntroController::OnRwButtonClick);
    // A pointer to a virtual method still dispatches to the override, so in the nightmare popup
    // the back button also sends that popup's close report.
    UIManager::WhenBackIsPressed(this, &BonusIntroController::OnClickExit);
  }
  void Open() override {
    ViewController::Open();
    Managers::AxonEvents::RewardedAdOpportunity();
  }
  void OnEnabled() override {
    LocalizationManager::OnLanguageChange.Add(this, &BonusIntroController::OnLanguageChange);
  }
  void OnDisabled() override { LocalizationManager::OnLanguageChange.RemoveAll(this); }

 protected:
  virtual void OnClickApprove() {
    if (IsChallenge()) {
      AnalyticsManager::OnFeatureSuccess(FeatureType::ChallengeLevelsIntro);
      AnalyticsManager::OnFeatureClick(FeatureType::ChallengeLevels);
    }
    // Taken before leaving, since starting the level or opening the chapter list may already
    // remove this popup; Close is then skipped.
    auto self = Ref<BonusIntroController>(this);
    if (RemoteConfigManager::AdmostConfig()->introToLevelEnabled) LevelManager::PlaySpecialChapter(_category, 1);
    else UIManager::Instance()->SetSpecialLevelsMain(_category);
    if (self) self->Close();
  }
  virtual void OnClickExit() {
    view->WrapUpAndFinish([self = Ref<Controller>(this)] { UIManager::Finish(self); });
  }

  BonusCategory Category() const { return _category; }

 private:
  // They have no popup of their own.
  bool IsChallenge() const { return BonusCategoryInfo::IsChallenge(_category); }

  void ReadCategory() {
    auto name = LevelManager::PromotedChapter();
    if (ParseEnum(name, _category, true)) return;
    // A name that does not parse is logged and replaced by Movie, so that ShowCategory still has a
    // chapter to work with.
    _category = BonusCategory::Movie;
    LogOf(*this).Error(name + " is not valid.");
  }

  void ShowCategory() {
    auto catalogue = LevelManager::SpecialChapterConfig();
    for (auto& image : view->ActiveCategoryImages)
      image->sprite = catalogue->GetSpecialChapterTriviaSprite(_category, true);
    // The picture and ChapterNoText may be absent from a layout and are checked for that;
    // TitleText is used without a check and must be bound.
    if (view->picture) view->picture->Show(_category);
    Configs::SpecialChapterConfig::TryGetTitleTexts(_category, _titleLocalizationKey, _titleLocalizationFallback);
    auto& infos = LevelManager::CategoryInfos(_category);
    for (int i = infos.Count() - 1; i >= 0; --i) {
      // The list runs from newest to oldest, so counting starts at its end and leaves out disabled
      // chapters. With C, B, A listed, B disabled and C promoted, A gives 1, B adds nothing and C
      // makes it 2. A chapter that is not listed ends with the count of the enabled ones and part
      // 0. The sum builds on the field's initial 0, so this may run once per popup.
      chapterNo += Configs::SpecialChapterConfig::IsEnabled(infos[i].category);
      if (infos[i].category != _category) continue;
      categoryPart = infos[i].partIndexInMainCategory;
      break;
    }
    // Called by hand for the first texts, as the event reports later changes of language. The
    // title key, part and chapter number must be known by now.
    OnLanguageChange();
  }

  void OnLanguageChange() {
    auto title = LocalizationManager::Get(_titleLocalizationKey, _titleLocalizationFallback);
    // Part 0 marks a chapter whose title stands without a number; part 2 has the 2 worked into the
    // title.
    view->TitleText->SetText(categoryPart == 0 ? title : LocalizationManager::Numbered(title, categoryPart));
    if (view->ChapterNoText)
      view->ChapterNoText->SetText(LocalizationManager::Instance()->LocalizedChapterText(chapterNo));
  }

  void ShowWaysIn() {
    bool isForSale = specLevelEntryHelper.EntryVersion() == BonusEntryType::REWARDED_OR_PAY;
    view->DefaultIntro->SetActive(!isForSale);
    view->RwEntryIntro->SetActive(isForSale);
    if (!isForSale) return;
    // The fee goes in first because the next line compares coins with EntryFee(), not with the raw
    // config value. If the config says 0, a player with 60 coins gets a disabled button and one
    // with exactly 100 an enabled one.
    view->SetEntryFee(RemoteConfigManager::AdmostConfig()->specLevelEntryCost);
    view->SetIsPaywallButtonEnabled(ProfileManager::Instance()->CurrentUser().Coin >= view->EntryFee());
  }

  void OnPayWallButtonClick() {
    // The order of the two conditions matters: TryConsumeCoin takes the coins, so it must not run
    // once isPaid is set. If it refuses, the popup stays as it is.
    if (!isPaid && ProfileManager::Instance()->TryConsumeCoin(view->EntryFee())) UnlockAndEnter();
  }
  // The video was watched: the chapter stays open even if the popup has gone meanwhile.
  void OnRwButtonClick() {
    if (isPaid) return;
    Managers::AdsManager::Instance()->WatchRewarded(
        [self = Ref<BonusIntroController>(this), category = _category] {
          // This stands outside the check of self and uses a copied category, so it needs nothing
          // from the popup. UnlockAndEnter repeats the call because the coin purchase comes
          // through there alone.
          LevelManager::SetBonusCategoryUnlockedWithRwOrPay(category);
          if (self) self->UnlockAndEnter();
        },
        nullptr, RwType::BonusEntranceIntro);
  }
  // The popup keeps its buttons until it has gone: a second tap must not pay again.
  void UnlockAndEnter() {
    isPaid = true;
    // Recorded before OnClickApprove, so that the level or chapter list opened next finds the
    // chapter unlocked.
    LevelManager::SetBonusCategoryUnlockedWithRwOrPay(_category);
    OnClickApprove();
  }

  BonusMainCategory _mainCategory = BonusMainCategory::Default;
  std::string _titleLocalizationKey, _titleLocalizationFallback;
  BonusCategory _category = BonusCategory::Movie;
  SpecLevelEntryVariantHelper specLevelEntryHelper;
  // Both are worked out once in ShowCategory and kept, so that a change of language can rebuild
  // the texts without reading the list again.
  int categoryPart = 0, chapterNo = 0;
  bool isPaid = false;

  COMPONENT(BonusIntroController, ViewController<BonusIntroView>)
};
FIELDS(BonusIntroController, _mainCategory)

// Shows the nightmare itself, to be tried out.
class BonusNightmareIntroController : public BonusIntroController {
 public:
  void Initialize() override {
    BonusIntroController::Initialize();
    _creativeVideoPlayer->Prepare();
    _creativeVideoRawImage->texture = _creativeVideoPlayer->target;
    // Category() holds the promoted chapter only after the base Initialize has run. The id found
    // here replaces the field's initial value before the sample level is loaded.
    _questionName = RemoteConfigManager::GetBonusQuestionId(Category(), 1);
    if (Variant() != 0) ActivateGamePlayIntro();
    else ActivateDefaultIntro();
    AnalyticsManager::OnFeatureDisplay(FeatureType::NightmareIntro, {{"dim_from", Variant()}});
  }
  void OnEnabled() override {
    BonusIntroController::OnEnabled();
    SetMusicBlockActive(true);
  }
  void OnDisabled() override {
    BonusIntroController::OnDisabled();
    SetMusicBlockActive(false);
  }
  void OnDestroyed() override {
    // The sample is empty if the default intro was chosen or loading failed. A level that arrives
    // after the popup has gone is released by the load callback instead.
    Assets::Release(sample);
    BonusIntroController::OnDestroyed();
  }

 protected:
  void OnClickApprove() override {
    // The popup may be closed by the time this returns; the report that follows relies on the
    // static Variant() and reads no field.
    BonusIntroController::OnClickApprove();
    AnalyticsManager::OnFeatureSuccess(FeatureType::NightmareIntro, {{"dim_from", Variant()}});
  }
  void OnClickExit() override {
    BonusIntroController::OnClickExit();
    AnalyticsManager::OnFeatureClose(FeatureType::NightmareIntro, {{"dim_from", Variant()}});
  }

 private:
  static int Variant() { return RemoteConfigManager::NightmareLevelConfig()->nmIntroVariant; }

  // The clip brings its own sound, heard by whoever wants music.
  void SetMusicBlockActive(bool isActive) {
    // The flag comes from the layout and is not changed in this class, so OnEnabled and OnDisabled
    // take the same branch and a block that was set is also removed under the same tag.
    if (!_isCreativeClipPlaying) return;
    auto audio = AudioManager::Instance();
    isActive ? audio->SetMusicBlock(MUSIC_BLOCK_TAG) : audio->RemoveMusicBlock(MUSIC_BLOCK_TAG);
    _creativeVideoPlayer->SetTrackVolume(0, isActive && audio->IsBgMusicOn() ? 1 : 0);
  }

  void ActivateDefaultIntro() {
    _gameSampleRoot->SetActive(false);
    _creativeIntroRoot->SetActive(false);
    _defaultIntroRoot->SetActive(true);
  }
  void ActivateGamePlayIntro() {
    // Loading takes time, and no root is switched here: they keep the state the layout gave them
    // until OnLevelLoaded shows the sample or falls back.
    LevelManager::LoadLevelOutsideGameFlowAsync(
        _questionName, _gameSampleRoot, [self = Ref<BonusNightmareIntroController>(this)](Ref<SceneObject> level) {
          if (self) self->OnLevelLoaded(level);
          else Assets::Release(level);  // too late: the popup has gone
        });
  }
  void OnLevelLoaded(Ref<SceneObject> levelInstance) {
    sample = levelInstance;
    // An empty level means that loading failed. The fallback changes what is seen, but the
    // analytics go on reporting the configured variant.
    if (sample) return sample->SetActive(true);
    LogOf(*this).Error(_questionName + " could not be loaded, returning back to old intro.");
    ActivateDefaultIntro();
  }

  static constexpr const char* MUSIC_BLOCK_TAG = "NightmareIntro";

  Ref<SceneObject> _gameSampleRoot, _defaultIntroRoot, _creativeIntroRoot, sample;
  Ref<RawImage> _creativeVideoRawImage;
  Ref<VideoPlayer> _creativeVideoPlayer;
  bool _isCreativeClipPlaying = false;
  std::string _questionName = "170";

  COMPONENT(BonusNightmareIntroController, BonusIntroController)
};
FIELDS(BonusNightmareIntroController, _gameSampleRoot, _defaultIntroRoot, _creativeIntroRoot, _creativeVideoRawImage,
       _creativeVideoPlayer, _isCreativeClipPlaying)

}  // namespace Core::UI
