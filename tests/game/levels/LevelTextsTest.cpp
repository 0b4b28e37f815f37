/*
 * Sets the hints and questions of the solved levels, language by language, into the real text
 * fields and checks that the letters stay large enough. Questions must also keep clear of the tick
 * that appears on a win. The fields are reused for all texts, so each is measured right after it
 * was set.
 */
#include "engine/assets/Assets.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Format.hpp"
#include "engine/text/Text.hpp"
#include "game/levels/gameplay/SuccessFailController.hpp"
#include "tests/support/Finger.hpp"
#include "tests/support/Solution.hpp"

namespace {

// From a place of the text's rect to the nearest line.
float DistanceToWords(TextGraphic& text, Vector2 place) {
  constexpr float Above = 0.75f, Below = 0.2f;  // of the baseline, for each unit of the letters' size
  auto& layout = text.LayoutNow();
  // A text without lines keeps this value and so counts as far away.
  float nearest = std::numeric_limits<float>::max();
  for (auto& line : layout.lines) {
    float baseline = line.baseline - text.object->Size().y / 2;
    // Zero in a direction in which the place lies within the line. With letters of size 40 a line
    // reaches from 8 below its baseline to 30 above, so a place 50 above it is 20 away.
    Vector2 beside{
        std::max(0.0f, std::fabs(place.x) - line.width / 2),
        std::max({0.0f, place.y - baseline - Above * layout.size, baseline - Below * layout.size - place.y})};
    nearest = std::min(nearest, beside.Length());
  }
  return nearest;
}

// All languages, as a narrow phone shows them.
TEST(LevelTexts, CanBeReadAlsoBesideTheTick) {
  constexpr float Readable = 44;
  auto canvas = ShowLevel("DragTarget")->Parent();
  Engine::Run(0.1f);
  auto title = Find("Riddle")->Get<TextGraphic>();
  auto copy = [&](const char* screen) { return CopyInactive(Assets::LoadTemplate(screen), canvas); };
  auto hint = copy("Wexmoor/HintControllerRevised")->GetDown<TextGraphic>(WithInactive);
  auto tick = copy("Wexmoor/SuccessFailController")->GetDown<Core::UI::WinFailView>(WithInactive)->revisedWinPanel;
  // In the title's own coordinates, as its lines are measured there.
  Vector2 place = title->object->ToLocal(tick->WorldPosition());
  for (auto& level : SolvedLevels())
    for (auto& line : Split(Files::Read(Assets::Find("Levels/" + level + "/Texts", {".txt"})), "\n")) {
      bool isHint = line.starts_with("Hint");
      if (!isHint && !line.starts_with("Question")) continue;
      auto& field = isHint ? hint : title;
      auto words = Split(line, "\t");
      // The first column is the key, such as the one beginning with Hint; the texts follow it.
      for (int i = 1; i < words.Count(); ++i) {
        field->SetText(words[i]);
        EXPECT_GE(field->LayoutNow().size, Readable) << words[i];
        if (!isHint) EXPECT_GE(DistanceToWords(*title, place), tick->Size().x / 2) << words[i];
      }
    }
}

}  // namespace
