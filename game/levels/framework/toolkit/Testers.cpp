#include <algorithm>

#include "engine/animation/Skeleton.hpp"
#include "engine/data/Format.hpp"
#include "engine/text/Text.hpp"

// For whoever draws: in no level.

// Plays one of a figure's animations.
class SkeletonAnimationTester : public Component {
 public:
  void Test() {
    constexpr int Track = 1;
    if (!_skeletonGraphic) _skeletonGraphic = object->Get<Skeleton>();
    _skeletonGraphic->SetAnimation(Track, _name, _loop);
  }

 private:
  Ref<Skeleton> _skeletonGraphic;
  std::string _name;
  bool _loop = false;

  COMPONENT(SkeletonAnimationTester, Component)
};
FIELDS(SkeletonAnimationTester, _skeletonGraphic, _name, _loop, Test)

// Tells which characters of some texts a font lacks. Each line has a key and a sample, with a tab between them, and
// belongs to a child with two texts.
class FontCoverageTester : public Component {
 public:
  void Fill() {
    auto lines = Split(SymbolFileContent, "\n");
    for (int i = 0; i < std::min(lines.Count(), object->ChildCount()); ++i) {
      auto cells = Split(lines[i], "\t");
      if (cells.Count() < 2 || object->Child(i)->ChildCount() < 2) continue;
      auto label = object->Child(i)->Child(0)->Get<TextGraphic>(),
           sample = object->Child(i)->Child(1)->Get<TextGraphic>();
      label->font = Default(), label->text = cells[0];
      sample->font = useDefaultForAll ? Default() : fontDictionary.Get(cells[0], Default()), sample->text = cells[1];
      Report(cells[0], *sample);
    }
  }

 private:
  Ref<Font> Default() const { return fontAsset ? fontAsset : Font::Default(); }

  void Report(const std::string& key, const TextGraphic& sample) const {
    std::string borrowed, missing;
    for (char32_t character : Decode(sample.text))
      if (!sample.font->Has(character, false))
        (sample.font->Has(character, true) ? borrowed : missing) += Encode(std::u32string(1, character)) + ", ";
    if (!borrowed.empty()) LogOf(object).Warn(sample.font->name + " is missing " + borrowed);
    if (!missing.empty()) LogOf(object).Error(key + " missing " + missing);
  }

  std::string SymbolFileContent;
  Ref<Font> fontAsset;
  bool useDefaultForAll = false;
  OrderedMap<std::string, Ref<Font>> fontDictionary;

  COMPONENT(FontCoverageTester, Component)
};
FIELDS(FontCoverageTester, SymbolFileContent, fontAsset, useDefaultForAll, fontDictionary, Fill)
