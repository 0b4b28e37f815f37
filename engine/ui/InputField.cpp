/*
 * Edits a UTF-8 string from what a keyboard sends. A tap makes the field the one shared active
 * field; Type and Erase build the next text and hand it to Change, which stores it and raises
 * changed if it differs. OnFrame then rebuilds the label from text, composition and caret, so
 * edits show without touching the label themselves.
 */
#include "engine/ui/InputField.hpp"

#include <unicode/uchar.h>

#include <algorithm>

#include "engine/data/Format.hpp"
#include "engine/text/RtlText.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Canvas.hpp"

namespace engine {

FIELDS(InputField, text, label, placeholder, digitsOnly, longest, changed, submitted, Activate, Deactivate, Submit)

namespace {

bool BeginsCharacter(char byte) { return (byte & 0xC0) != 0x80; }

// Pops the continuation bytes, then the lead byte: for "é", A9 and then C3. An empty text stays
// empty.
void DropLastCharacter(std::string& text) {
  while (!text.empty() && !BeginsCharacter(text.back())) text.pop_back();
  if (!text.empty()) text.pop_back();
}

// Keyboards of some languages have digits of their own.
std::string LatinDigits(const std::string& typed) {
  std::string digits;
  for (char32_t code : Decode(typed))
    if (int digit = u_charDigitValue(static_cast<UChar32>(code)); digit >= 0) digits += static_cast<char>('0' + digit);
  return digits;
}

}  // namespace

void InputField::Activate() {
  if (!IsRunning()) return;
  active = this;
  isAllSelected = true;
}

void InputField::Deactivate() {
  // A field that isn't active must not take the keyboard from the one that is.
  if (!IsActive()) return;
  active = nullptr;
  composed.clear();
}

void InputField::Change(std::string next) {
  // The selection ends even if the text stays the same, so that the next key appends instead of
  // replacing again.
  if (std::exchange(isAllSelected, false); next == text) return;
  text = std::move(next);
  changed.RaiseGuarded(text);
}

void InputField::Type(const std::string& typed) {
  composed.clear();
  std::string next = isAllSelected ? "" : text;
  // Control characters are dropped. The cast keeps the bytes of non-Latin characters, which would
  // be negative where char is signed.
  for (char byte : digitsOnly ? LatinDigits(typed) : typed)
    if (static_cast<unsigned char>(byte) >= ' ') next += byte;
  while (longest > 0 && std::count_if(next.begin(), next.end(), BeginsCharacter) > longest) DropLastCharacter(next);
  Change(next);
}

void InputField::Erase() {
  std::string next = isAllSelected ? "" : text;
  DropLastCharacter(next);
  Change(next);
}

void InputField::Submit() {
  // Comes before the event, so a listener can activate a field and it stays active.
  Deactivate();
  submitted.RaiseGuarded(text);
}

void InputField::OnEnabled() { Touch::FingerDown.Add(this, &InputField::OnFingerDown); }

void InputField::OnDisabled() {
  Touch::FingerDown.Remove(this, &InputField::OnFingerDown);
  Deactivate();
}

void InputField::OnFingerDown(Ref<Finger> finger) {
  if (Distance(*object, finger->position) > 0) Deactivate();
}

void InputField::OnFrame() {
  constexpr double Blinks = 2;  // on and off, a second
  if (placeholder) placeholder->SetActive(text.empty() && !IsActive());
  bool hasCaret = IsActive() && static_cast<int64_t>(Time::unscaledNow * Blinks) % 2 == 0;
  if (!label) return;
  auto seen = text + composed + (hasCaret ? "|" : "");
  label->SetText(RtlText::ContainsRtl(seen) ? RtlText::Shape(seen) : seen);
}

}  // namespace engine
