#include <map>

#include "engine/physics2d/Collider.hpp"
#include "engine/text/RtlText.hpp"
#include "engine/touch/Drag.hpp"
#include "game/foundation/TransformUtil.hpp"
#include "game/foundation/glimmet/LocalizedViews.hpp"
#include "game/levels/framework/Tags.hpp"
#include "game/ui/LocalizationManager.hpp"

using Core::Managers::LocalizationManager;

namespace {

// Each word of the phrase becomes as many lines as it has letters. A place is masked once.
std::string Masked(const std::string& text, const std::string& phrase) {
  std::map<size_t, size_t> masks;  // from where, and how many bytes
  auto isFree = [&](size_t from, size_t length) {
    return std::none_of(masks.begin(), masks.end(),
                        [&](auto& mask) { return mask.first < from + length && from < mask.first + mask.second; });
  };
  for (auto& word : SplitEntries(phrase, " "))
    for (size_t at = text.find(word); at != std::string::npos; at = text.find(word, at + 1))
      if (isFree(at, word.size())) masks[at] = word.size();
  std::string result;
  size_t place = 0;
  for (auto [from, length] : masks) {
    auto word = text.substr(from, length);
    auto letters = std::count_if(word.begin(), word.end(), [](char byte) { return (byte & 0xC0) != 0x80; });
    result += text.substr(place, from - place) + "<color=white>" + std::string(static_cast<size_t>(letters), '_') +
              "</color>";
    place = from + length;
  }
  return result + text.substr(place);
}

}  // namespace

// Takes a phrase out of the riddle, which then lies about as a thing of its own.
class SwapTextControls : public Component {
 public:
  void SetTagPlayer(std::string str) { tagPlayer = std::move(str); }

  void SwapText() {
    bool isRich = mainRichTextObject && mainRichTextObject->IsActiveInHierarchy();
    Ref<TextGraphic> shown = (isRich ? mainRichTextObject : orginalObject)->Get<TextGraphic>();
    if (isRich) DropFromLocalization();
    if (auto localized = shown->object->Get<LocalizedText>()) Destroy(localized);
    initialValue = shown->text;
    auto phrase = LocalizationManager::Get(tagPlayer, fallbackPlayerText);
    // It comes in display order, the shown text is kept in reading order.
    shown->text = Masked(shown->text, shown->rightToLeft ? RtlText::Reverse(phrase) : phrase);
  }
  void SwapTextToInitial() { mainRichTextObject->Get<RichText>()->text = initialValue; }

  // The phrase's rich text can be dragged as its plain one.
  void TextToRichText() {
    if (!mainRichTextObject) return LogOf(object).Error("The main rich-text object must be assigned");
    playerRichText->tag = Core::Tag::Player;
    CopyMissing<Drag>("Drag");
    LogOf(object).Debug("Remember to set up transitions.");
    CopyMissing<Body2D>("Body2D");
    CopyMissing<BoxCollider>("BoxCollider");
  }

 private:
  // Else a change of the language would bring the phrase back.
  void DropFromLocalization() {
    auto view = mainRichTextObject->Get<AutoLocalizedView>();
    if (!view) return;
    for (int i = view->LocalizedTexts.Count(); i-- > 0;)
      if (auto& item = view->LocalizedTexts[i]; item.Value && item.Value->object == mainRichTextObject) {
        view->Remove(item.Key);
        view->LocalizedTexts.RemoveAt(i);
      }
  }
  template <class T>
  void CopyMissing(const char* kind) {
    if (playerRichText->Get<T>() || !playerText->Get<T>()) return;
    Core::Utility::ComponentUtility::TryCopyComponentOfType<T>(playerText, playerRichText, 0);
    LogOf(object).Debug(std::string("Copied ") + kind);
  }

  Ref<SceneObject> orginalObject, mainRichTextObject;  // the riddle as a plain and as a rich text
  Ref<SceneObject> playerText, playerRichText;         // the phrase
  std::string tagPlayer, fallbackPlayerText = "one of us", initialValue;

  COMPONENT(SwapTextControls, Component)
};
FIELDS(SwapTextControls, orginalObject, mainRichTextObject, playerText, playerRichText, tagPlayer, fallbackPlayerText,
       SetTagPlayer, SwapText, SwapTextToInitial, TextToRichText)
