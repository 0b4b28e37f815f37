/*
 * Draws text fields and fills them with texts by key. Settings gathers what a field's layout
 * depends on, LayoutNow lays it out again only if that has changed, and drawing, measuring and
 * finding links work from this kept layout. PlainText and RichText differ in the settings they
 * add, and RichText also in tint and underlines. LocalizedText stands beside a field on the same
 * object and sets its text when enabled, when its key changes while running, and when the language
 * changes.
 */
#include "engine/text/Text.hpp"

#include <cmath>
#include <set>

#include "engine/app/Screen.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/text/RtlText.hpp"
#include "engine/ui/Canvas.hpp"

namespace engine {

FIELDS(TextGraphic, text, font, alignment, lineSpacing, rightToLeft, SetText)
FIELDS(PlainText, fontSize, bestFit, minSize, maxSize, wraps, cuts)
FIELDS(RichText, fontSize, autoSize, minSize, maxSize, wraps, cuts, underlinesLinks, sharedMaterial, material)
FIELDS(LocalizedText, key)

namespace {

constexpr int LargestGlyphs = 400;  // larger ones are stretched

// Glyphs are drawn as large as the screen shows them at rest, so that they are sharp there.
float PixelsPerUnit() {
  // The scale at which 1080 by 1920 units fit whole: on a screen of 2160 by 1920 it is 1, not 2.
  return std::min(static_cast<float>(Screen::width) / 1080, static_cast<float>(Screen::height) / 1920);
}

}  // namespace

TextSettings TextGraphic::CommonSettings() const {
  TextSettings settings;
  settings.text = text;
  settings.font = font ? font : Font::Default();
  settings.room = object->Size();
  settings.lineSpacing = lineSpacing;
  settings.alignment = alignment;
  settings.isRightToLeft = rightToLeft;
  return settings;
}

// If anything it depends on has changed.
const TextLayout& TextGraphic::LayOutAnew(Laid& laid, TextSettings settings) {
  if (settings != laid.settings) {
    laid.layout = LayOut(settings);
    laid.text = settings.text;
    // The kept settings take the kept copy and not the field's own text, which may change before
    // the next comparison.
    settings.text = laid.text;
    laid.settings = std::move(settings);
  }
  return laid.layout;
}

const TextLayout& TextGraphic::LayoutNow() { return LayOutAnew(shown, Settings()); }

void TextGraphic::SetText(std::string value) {
  // This must come first, as the next line may move the value away.
  rightToLeft = RtlText::ContainsRtl(value);
  text = rightToLeft ? RtlText::Reverse(value) : std::move(value);
}

float TextGraphic::PreferredHeight() { return LayoutNow().fullHeight; }

// As wide as its longest line would be without wrapping, as high as it is now.
Vector2 TextGraphic::PreferredSize() {
  auto settings = Settings();
  // This layout is kept apart from the shown one; in a single place the two would drive each other
  // out.
  settings.wraps = settings.cuts = false;
  settings.largest = 0;
  return {std::ceil(LayOutAnew(unwrapped, std::move(settings)).extent.x), PreferredHeight()};
}

std::string TextGraphic::LinkAt(Vector2 point) {
  Vector2 local;
  return ScreenToLocal(*object, point, local) ? LayoutNow().LinkAt(local - object->LocalCorner()) : "";
}

void TextGraphic::Draw(const DrawState& state, Color tint) {
  auto& layout = LayoutNow();
  if (layout.glyphs.empty()) return;
  int pixels = std::clamp(static_cast<int>(std::lround(layout.size * PixelsPerUnit())), 1, LargestGlyphs);
  // Turns glyph pixels back into units: size 30 at a scale of 1.5 is drawn with 45 pixels, each
  // 0.67 units wide. The lower bound of 1 keeps this from dividing by zero.
  float unit = layout.size / static_cast<float>(pixels);
  // All at first, so that the pages are handed to the screen once.
  for (auto& glyph : layout.glyphs) shown.settings.font->Glyph(glyph.face, glyph.glyph, pixels);
  for (auto& glyph : layout.glyphs) {
    auto& image = shown.settings.font->Glyph(glyph.face, glyph.glyph, pixels);
    if (!image.texture) continue;
    Color color = layout.styles[glyph.style].Over(tint);
    Painter::Quad(image.texture, state.ToPixel(state.corner + glyph.place + image.offset * unit),
                  state.Edge({image.size.x * unit, 0}), state.Edge({0, image.size.y * unit}), image.uv, color);
  }
}

TextSettings PlainText::Settings() const {
  auto settings = CommonSettings();
  settings.size = static_cast<float>(fontSize);
  if (bestFit) settings.smallest = static_cast<float>(minSize), settings.largest = static_cast<float>(maxSize);
  settings.wraps = wraps, settings.cuts = cuts, settings.countsTags = true;
  return settings;
}

TextSettings RichText::Settings() const {
  auto settings = CommonSettings();
  settings.size = fontSize;
  settings.step = 0.5f;
  if (autoSize) settings.smallest = minSize, settings.largest = maxSize;
  settings.wraps = wraps, settings.cuts = cuts;
  settings.cutsAcross = cuts && !wraps;
  return settings;
}

void RichText::Draw(const DrawState& state, Color tint) {
  // The field's own material goes before the shared one, and its colour also tints the underlines.
  if (auto used = material ? material : sharedMaterial) tint = tint * used->_Color;
  TextGraphic::Draw(state, tint);
  if (underlinesLinks) UnderlineLinks(state, tint);
}

void RichText::UnderlineLinks(const DrawState& state, Color tint) {
  constexpr float Below = 0.12f, Thickness = 0.05f;  // as shares of the size
  auto& layout = LayoutNow();
  for (auto& area : layout.linkAreas) {
    // At size 50 the line begins 6 units below the baseline and is 2.5 thick.
    Vector2 corner{area.place.x, area.baseline - Below * layout.size};
    Painter::Quad(nullptr, state.ToPixel(state.corner + corner), state.Edge({area.place.width, 0}),
                  state.Edge({0, Thickness * layout.size}), {}, layout.styles[area.style].Over(tint));
  }
}

void LocalizedText::SetKey(std::string value) {
  key = std::move(value);
  // Until it runs, the key is only kept; OnEnabled shows it later.
  if (IsRunning()) Show();
}
void LocalizedText::OnValidate() {
  // Called only for the error it logs if the text is missing.
  if (Assets::isChecking && lookUp && !key.empty()) TextOfKey();
}
void LocalizedText::OnEnabled() {
  languageChanged.Add(this, &LocalizedText::Show);
  Show();
}

void LocalizedText::OnDisabled() { languageChanged.Remove(this, &LocalizedText::Show); }

void LocalizedText::Show() {
  auto field = object->Get<TextGraphic>();
  if (!field || !lookUp || key.empty()) return;
  if (auto text = TextOfKey(); !text.empty()) field->SetText(text);  // or what was authored stays
}

std::string LocalizedText::TextOfKey() const {
  static auto& told = *new std::set<std::string>;
  auto text = lookUp(key);
  if (!text.empty()) return text;
  // The list is common to all fields, so a missing key is reported once however many use it. The
  // key itself is then shown in place of the text.
  if (told.insert(key).second) LogOf("Text").Error("no language has the text \"" + key + "\"", object);
  return key;
}

}  // namespace engine
