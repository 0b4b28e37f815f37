#include "engine/scene/Component.hpp"
#include "engine/text/Text.hpp"

// A thing that can be dragged out of the riddle: it lies over the words that the riddle marks as a link, wherever the
// player's language has them, and its label is written as large. Both are children of the level.
class OverWord : public Component {
 public:
  void OnStarted() override {
    if (auto riddle = object->Parent()->Child("Riddle")) sentence = riddle->Get<RichText>();
    if (!sentence) LogOf(object).Error("There is no riddle beside it to lie over");
  }
  void OnFrame() override {
    if (!sentence || sentence->text == placedOver) return;
    placedOver = sentence->text;
    auto& layout = sentence->LayoutNow();
    if (layout.linkAreas.empty()) return;
    Vector2 middle;
    for (auto& letter : layout.linkAreas) middle += letter.place.Centre() / static_cast<float>(layout.linkAreas.size());
    object->SetWorldPosition(sentence->object->ToWorld(sentence->object->LocalCorner() + middle));
    if (label) label->fontSize = layout.size;
  }

 private:
  Ref<RichText> sentence, label;
  std::string placedOver;

  COMPONENT(OverWord, Component)
};
FIELDS(OverWord, label)
