/*
 * Lays out right-to-left text again whenever something that affects its layout has changed. The
 * text comes from a caller or, failing that, is taken over from the field shortly after the start.
 * Each frame compares a snapshot with the one from the last fix, and only a difference leads to
 * new work. A plain field gets its line breaks worked out here, while a rich field gets the text
 * as it is and a direction flag.
 */
#include "game/foundation/RTLFixControls.hpp"

#include <algorithm>

#include "engine/app/Screen.hpp"
#include "engine/data/Format.hpp"
#include "engine/text/RtlText.hpp"
#include "engine/time/Time.hpp"

FIELDS(RTLFixControls, PROPERTY(InputText), FixTextForUI)

namespace {

// Localized fields have their first text by then.
constexpr float TakeOverDelay = 0.05f, FirstCheck = 0.06f;

std::string WordsReversed(const std::string& line) {
  auto words = Split(line, " ");
  std::reverse(words.begin(), words.end());
  return Join(words, " ");
}

}  // namespace

void RTLFixControls::SetInputText(std::string text) {
  inputText = std::move(text);
  isSetFromOutside = true;
}

void RTLFixControls::OnStarted() {
  legacyField = object->Get<PlainText>();
  richField = object->Get<RichText>();
  if (!isSetFromOutside) Start(TakeOver());
}

Routine RTLFixControls::TakeOver() {
  co_await Seconds{TakeOverDelay};
  // Switched off so that they do not write over the text from now on.
  for (auto& localized : object->GetAll<LocalizedText>()) localized->SetEnabled(false);
  if (auto field = object->Get<TextGraphic>()) SetInputText(field->text);
}

void RTLFixControls::OnFrame() {
  // Waits slightly longer than the takeover, 0.06 against 0.05 seconds, so that there is a text to
  // fix.
  if (elapsed < FirstCheck) {
    elapsed += Time::dt;
    return;
  }
  if (auto seen = Look(); fixed != seen) {
    FixTextForUI();
    // Taken again after the fix, because the new text may change the object's size. The older
    // snapshot would then differ in the next frame and cause another fix.
    fixed = Look();
  }
}

RTLFixControls::Snapshot RTLFixControls::Look() const {
  // Holds the input and not the field's own text, which the fix itself rewrites.
  Snapshot seen{
      .text = inputText, .screenWidth = Screen::width, .screenHeight = Screen::height, .size = object->Size()};
  if (legacyField) seen.fontSize = legacyField->fontSize, seen.isFieldOn = legacyField->IsEnabled();
  if (richField) seen.fontSize = static_cast<int>(richField->fontSize), seen.isFieldOn = richField->IsEnabled();
  // Folds the chain of parents into one number that depends on their order: serials 7 and 3 give 7
  // * 31 + 3 = 220, but 3 and 7 give 100.
  for (auto place = object->ParentPointer(); place; place = place->ParentPointer())
    seen.structure = seen.structure * 31 + place->Serial();
  return seen;
}

void RTLFixControls::FixTextForUI() {
  // The fields are looked up here if a caller asks for a fix before the start.
  if (!legacyField && !richField) OnStarted();
  if (legacyField) FixLegacyField();
  if (!richField) return;
  richField->text = inputText;
  richField->rightToLeft = !inputText.empty();
}

// The words are put in reading order, so that the field breaks the lines where a reader would, and then each line back
// into display order.
void RTLFixControls::FixLegacyField() {
  if (inputText.empty()) {
    legacyField->text.clear();
    return;
  }
  List<std::string> result;
  // Lines of the input are handled one by one, so its own breaks stay.
  for (auto& line : Split(Replaced(inputText, "\r", ""), "\n")) {
    if (line.empty()) {
      result.push_back("");
      continue;
    }
    // For example "c b a" goes in as "a b c". If the field breaks it after "b", the parts "a b"
    // and "c" become "b a" and "c".
    legacyField->text = WordsReversed(line);
    auto lines = legacyField->Lines();
    // The positions in lines refer to this text, and the field gets another one in the next round.
    auto laidOut = legacyField->text;
    for (auto& part : lines) result.push_back(Trim(WordsReversed(Trim(Cut(laidOut, part.first, part.count)))));
  }
  while (!result.empty() && result.back().empty()) result.pop_back();
  legacyField->text = Join(result, "\n");
}
