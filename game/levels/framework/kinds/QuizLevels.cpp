/*
 * Runs question levels with several answers, from the keys of their texts to the result. A tapped
 * button raises its click event, the view turns that into a right or a wrong choice, and the
 * controller reports it to LevelManager, while the button itself shows its colour a little later.
 * Texts are bound to answers by their position in the view's list, and shuffling changes only the
 * order of the objects on the screen. One kind of controller builds its question from a pattern
 * and a brand; a separate component chooses the picture by category.
 */
#include "engine/animation/Tween.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Random.hpp"
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/features/chapters/SpecialChapterConfig.hpp"
#include "game/levels/framework/LevelInfo.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/toolkit/TapAnswers.hpp"
#include "game/player/BonusCategoryInfo.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/framework/Controller.hpp"
#include "game/ui/widgets/UIExtensions.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;
using Managers::LevelManager;
using Managers::LocalizationManager;

namespace {

// The colour is settled 0.5 + 0.2 = 0.7 seconds after the tap. PanelDelay, which goes to
// LevelManager at the tap itself, has to stay above that sum if the result is to wait for the
// colour.
constexpr float RevealAfter = 0.5f, RevealSeconds = 0.2f, PanelDelay = 1, QuestionMargin = 58;
constexpr Color White{1, 1, 1, 1}, Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Chosen{1, 0.9f, 0.45f, 1};

}  // namespace

// One answer. It can be given once; its colour tells a moment later whether it was right.
class AnswerButtonController : public Component {
 public:
  bool IsCorrect = false;
  Event<> OnClick;

  void SetText(const std::string& value) { text->SetText(value); }
  void OnCreated() override { button->click.Add(this, &AnswerButtonController::Give); }
  void Give() {
    // The first call finds false and goes on, later ones find true and leave. Nothing sets it
    // back, so a wrong answer can't be given again.
    if (std::exchange(IsPressed, true)) return;
    background->color = Chosen;
    // The choice is reported at once, before the colour tells anything; only the tint waits.
    OnClick.Raise();
    Later(this, RevealAfter, [this] {
      Tweens::Tint(background, IsCorrect ? Green : Red, RevealSeconds);
      if (!IsCorrect) Tweens::Tint(text, White, RevealSeconds);
    });
  }

 private:
  Ref<TextGraphic> text;
  Ref<Image> background;
  Ref<Button> button;
  bool IsPressed = false;

  COMPONENT(AnswerButtonController, Component)
};
FIELDS(AnswerButtonController, IsCorrect, text, background, button)

class SpecialLevelView : public EmptyView {
 public:
  Ref<TextGraphic> QuestionText;
  List<Ref<AnswerButtonController>> Answers;
  Event<> OnCorrectChoice, OnWrongChoice;

  void FillUpTheRect() {
    object->anchorMin = {0, 0}, object->anchorMax = {1, 1};
    object->SetLowerOffset({}), object->SetUpperOffset({});
    QuestionText->object->SetWidth(ContentRoot->Size().x - QuestionMargin);
  }

 protected:
  void AddHandlers() override {
    // Each handler sits in the event of the very answer it looks at, and takes a plain pointer to
    // it. IsCorrect is read at the tap, not when the handler is added.
    for (auto& answer : Answers)
      answer->OnClick.Add(
          this, [this, answer = answer.Get()] { (answer->IsCorrect ? OnCorrectChoice : OnWrongChoice).Raise(); });
  }
  void RemoveHandlers() override {
    for (auto& answer : Answers)
      if (answer) answer->OnClick.RemoveAll(this);
  }

  COMPONENT(SpecialLevelView, EmptyView)
};
FIELDS(SpecialLevelView, QuestionText, Answers)

// A question with several answers, of which one is right. Its texts have the number of the level in their keys.
class SpecialLevelController : public ViewController<SpecialLevelView>, public ILevelInfo {
 public:
  BonusCategory Category = BonusCategory::Movie;

  HintType LevelHintType() const override { return _hintType; }
  void SetLevelHintType(HintType type) override { _hintType = type; }

  void OnValidate() override {
    // The object's name is part of every key: one named 12 gives Question12, and its first answer
    // Question12P1. Renaming the object therefore changes which texts are found.
    questionKeyPrefix = "Question" + object->name;
    question = HasOwnQuestion() ? questionKeyPrefix : "QuestionBonus" + EnumName(FamilyOfCategory());
    if (!view) return LogOf(object).ErrorFormat("{0} has Answers or View null. {1}", object->name, false);
    auto& answers = view->Answers;
    // None right and several right are both reported, but only in the log; the level still runs.
    auto right = std::count_if(answers.begin(), answers.end(), [](auto& answer) { return answer->IsCorrect; });
    if (right != 1)
      LogOf(object).ErrorFormat("{0} must have exactly 1 answer but has {1}", object->name, static_cast<int>(right));
  }

  void Initialize() override {
    ViewController::Initialize();
    Open();
    // The call is virtual, so a derived controller fills in its own question here. Texts are set
    // before the shuffle, though either order would do, as both go by different lists.
    OnLanguageChange();
    ShuffleAnswers();
  }
  void AddHandlers() override {
    view->OnCorrectChoice.Add(this, [] { LevelManager::Success(PanelDelay); });
    view->OnWrongChoice.Add(this, [] { LevelManager::Failure(PanelDelay); });
  }
  void OnStarted() override {
    view->FillUpTheRect();
    StartleFigures(object);
    AnswerButtons(object);
  }
  void OnEnabled() override {
    LocalizationManager::OnLanguageChange.Add(this, [this] { OnLanguageChange(); });
    // The language may have changed while this was off and didn't listen, so the texts are read
    // again each time it comes on.
    OnLanguageChange();
    UIManager::OnGuiStateChange.Add(this, [this](HeadGuiState, GuiState) { UIExtensions::Shield(object); });
    // In a chapter it comes by itself, where a moment ago something else was to be tapped.
    if (LevelManager::IsBonusLevelsActive) UIExtensions::Shield(object);
  }
  void OnDisabled() override {
    LocalizationManager::OnLanguageChange.RemoveAll(this);
    UIManager::OnGuiStateChange.RemoveAll(this);
  }
  // For who or what the picture shows and an answer names; counted from 0, in the order of the texts.
  void OnOptionButtonClick(int index) { view->Answers[index]->Give(); }

 protected:
  virtual void OnLanguageChange() {
    ShowAnswers();
    view->QuestionText->SetText(LocalizationManager::Get(question, ""));
  }
  void ShowAnswers() {
    // Keys count from 1 while the list counts from 0: answer 0 reads the key that ends in P1.
    for (int i = 0; i < view->Answers.Count(); ++i)
      view->Answers[i]->SetText(LocalizationManager::Get(Format("{0}P{1}", questionKeyPrefix, i + 1), ""));
  }

  std::string questionKeyPrefix, question;

 private:
  // This rests on the order of the enumerators: whatever is declared between these two counts as a
  // rush category and needs a question of its own.
  bool IsRush() const { return Category >= BonusCategory::RushCartoon && Category <= BonusCategory::RushCountries; }
  bool HasOwnQuestion() const {
    return Category == BonusCategory::BlackFriday || Category == BonusCategory::FillInTheBlanks || IsRush();
  }
  BonusCategory FamilyOfCategory() const {
    bool isUnique = false;
    return BonusCategoryInfo::GetMainCategory(Category, isUnique);
  }

  void ShuffleAnswers() {
    // One of the first children is moved to the end, and the stretch to draw from shrinks by one.
    // With three answers it draws from 0 to 2, then from 0 to 1, and what remains in front stays.
    // The answers should be their parent's only children, or others are moved among them. With no
    // answers the loop never runs, so Answers[0] isn't touched.
    for (int left = view->Answers.Count(); left > 1; --left) {
      auto parent = view->Answers[0]->object->Parent();
      parent->Child(Random::Below(left))->SetSiblingIndex(parent->ChildCount() - 1);
    }
  }

  HintType _hintType = HintType::None;

  COMPONENT(SpecialLevelController, ViewController<SpecialLevelView>)
};
FIELDS(SpecialLevelController, questionKeyPrefix, question, Category, _hintType, OnOptionButtonClick)

// Its question is a pattern with a place for what is asked about.
class SpecialLevelWithFormattedQuestionController : public SpecialLevelController {
 public:
  void OnValidate() override {
    // The base sets questionKeyPrefix, from which the brand's key is made. For categories other
    // than FillInTheBlanks the pattern's key stays as it was set in the field.
    SpecialLevelController::OnValidate();
    if (Category == BonusCategory::FillInTheBlanks) genericQuestionKey = "QuestionBonusFillInTheBlankBrand";
  }

 protected:
  void OnLanguageChange() override {
    ShowAnswers();
    // P0 is free for the brand because answers begin at P1. If there is no brand, the question's
    // text is left as it stands.
    auto brand = LocalizationManager::Get(questionKeyPrefix + "P0", "");
    if (!brand.empty())
      view->QuestionText->SetText(
          LocalizationManager::Instance()->GetFormatted(genericQuestionKey, "{0} is a brand of ...", {brand}));
  }

 private:
  std::string genericQuestionKey;

  COMPONENT(SpecialLevelWithFormattedQuestionController, SpecialLevelController)
};
FIELDS(SpecialLevelWithFormattedQuestionController, genericQuestionKey)

// A picture that changes from one level of a chapter to the next.
class SpecialLevelGenericImageController : public Component {
 public:
  void OnValidate() override {
    if (auto level = object->Get<SpecialLevelController>()) category = level->Category;
  }
  void OnCreated() override {
    auto catalogue = LevelManager::SpecialChapterConfig();
    if (!catalogue) return;  // the level is shown alone
    // A reference to the map's own entry, which begins at 0 for a category met for the first time.
    // Nothing here moves it on, so a change can only come from the call below.
    auto& place = currentIndexList[category];
    levelImage->sprite = catalogue->GetGenericLevelSprite(category, place, place);
  }

 private:
  // Shared by all levels, since each has its own component and couldn't know what the one before
  // it showed.
  static inline OrderedMap<BonusCategory, int> currentIndexList;  // for the whole run

  Ref<Image> levelImage;
  BonusCategory category = BonusCategory::SpotOdd;

  COMPONENT(SpecialLevelGenericImageController, Component)
};
FIELDS(SpecialLevelGenericImageController, levelImage, category)

}  // namespace Core::UI
