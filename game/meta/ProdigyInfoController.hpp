#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/MapAdvanceHelper.hpp"
#include "game/ui/framework/Controller.hpp"
#include "game/ui/popups/PopupViews.hpp"

namespace Core::UI {

class ProdigyInfoView : public BasePopupView {
 public:
  Ref<Image> CharacterImage;
  Ref<SceneObject> figureRoot;  // where the character itself stands instead, if there is a figure
  List<Ref<RichText>> DateTexts, NameTexts, InfoTexts;  // each list shows the same
  Ref<SceneObject> ShortTextPanel, LongTextPanel, FooterArea;
  List<Ref<SceneObject>> FirstTimeTitleAndButtonText, RegularTitleAndButtonText;
  Event<> OnContinueClick;

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

 private:
  Ref<Button> continueButton, exitButton;

  COMPONENT(ProdigyInfoView, BasePopupView)
};

// Tells about somebody who stands beside the path.
class ProdigyInfoController : public ViewController<ProdigyInfoView>, public IProdigyInfo {
 public:
  void SetProdigy(bool isFirstTime, Ref<Sprite> characterIcon, const std::string& infoKey) override;

  void Initialize() override;
  void AddHandlers() override;

 private:
  void ShowCharacter(Ref<Sprite> icon, const std::string& infoKey);
  void Continue();

  COMPONENT(ProdigyInfoController, ViewController<ProdigyInfoView>)
};

}  // namespace Core::UI
