#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ui/framework/Controller.hpp"
#include "game/ui/popups/PopupViews.hpp"

namespace Core::UI {

// One language of the list, under its own name.
class LanguageItemControls : public Component {
 public:
  Event<const std::string&> OnLanguageChanged;

  const std::string& LanguageCode() const { return _code; }
  void SetLanguageItem(const std::string& code, const std::string& nativeName);
  void SetIsSelected(bool on);

  void OnCreated() override;

 private:
  Ref<TextGraphic> languageText;
  Ref<Image> tickImage;
  Ref<Button> itemButton;
  std::string _code;

  COMPONENT(LanguageItemControls, Component)
};

class LanguageView : public BaseEmptyPopupView {
 public:
  Ref<Button> exitButton;
  Ref<ScrollView> scrollView;
  Ref<SceneObject> scrollContent, languageScrollItem;  // the list, and the template of its rows
  Ref<SceneObject> footerPaddingArea;                  // below the list

  COMPONENT(LanguageView, BaseEmptyPopupView)
};

// Lets the player choose a language. All texts on the screen follow at once.
class LanguageController : public ViewController<LanguageView> {
 public:
  void SetLanguage(const std::string& languageCode);

  void Initialize() override;
  void AddHandlers() override;
  void RemoveHandlers() override;
  void Open() override;
  void Close() override;

 private:
  void BuildRows();
  void MarkSelected(const std::string& languageCode);
  void Exit();

  List<Ref<LanguageItemControls>> languageItemList;

  COMPONENT(LanguageController, ViewController<LanguageView>)
};

}  // namespace Core::UI
