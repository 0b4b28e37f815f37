#include "engine/text/Text.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/LevelManager.hpp"

using Core::Managers::LevelManager;

// Number keys. What they wrote is handed in as the level's answer, and stays until it was wrong or another is begun.
class KeypadInput : public Component {
 public:
  void Write(int digit) {
    if (std::exchange(isEntered, false)) written.clear();
    if (written.Count() < longest) written.push_back(digit), Show();
  }
  void Delete() {
    isEntered = false;
    if (!written.empty()) written.pop_back(), Show();
  }
  // What stands in a field that the player types into.
  void SetText(std::string text) {
    written.clear();
    for (char digit : text) Write(digit - '0');
    Show();
  }
  void Enter() {
    isEntered = true;
    if (!written.empty()) cellManager->NextStepWithValues({Number()});
  }

  void OnStarted() override {
    cellManager = object->GetUp<BaseCellManager>(SkipSelf);
    if (!labels.empty()) LevelManager::OnLevelFailStart.Add(this, [this] { SetText(""); });
    Show();
  }

 private:
  std::string Number() const {
    std::string number;
    for (int digit : written) number += std::to_string(digit);
    return number;
  }
  void Show() {
    if (labels.Count() == 1) labels[0]->text = written.empty() ? "?" : Number();
    for (int i = 0; i < labels.Count() && labels.Count() > 1; ++i)
      labels[i]->text = i < written.Count() ? std::to_string(written[i]) : "";
  }

  List<Ref<TextGraphic>> labels;  // one for all digits, or one for each; none where a field shows what is typed
  int longest = 3;
  List<int> written;
  bool isEntered = false;
  Ref<BaseCellManager> cellManager;

  COMPONENT(KeypadInput, Component)
};
FIELDS(KeypadInput, labels, longest, Write, Delete, SetText, Enter)
