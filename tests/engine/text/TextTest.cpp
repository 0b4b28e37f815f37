/*
 * Tests text layout: glyphs, wrapping, fitting, alignment, links and right-to-left writing.
 * MakePage and AddText build a field in a box of known size, and LayoutNow then gives glyphs and
 * lines at once, without a frame having to pass. Right-to-left text goes through RtlText::Shape
 * first, which puts it into the order in which it is seen; the field then breaks and aligns the
 * result.
 */
#include "engine/text/RtlText.hpp"
#include "engine/text/Text.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Widgets.hpp"
#include "tests/support/Finger.hpp"

namespace {

Ref<SceneObject> MakePage() {
  auto page = NewObject("page", nullptr);
  page->Add<Canvas>();
  auto back = NewObject("back", page);
  back->anchorMin = {0, 0}, back->anchorMax = {1, 1};
  back->Add<RawImage>()->color = {0.98f, 0.96f, 0.92f, 1};
  return page;
}

Ref<RichText> AddText(Ref<SceneObject> page, const std::string& text, float y, float size = 48,
                      Vector2 room = {1000, 130}) {
  auto object = NewObject("text", page);
  object->SetSize(room);
  object->SetLocalPosition({0, y});
  // The tinted image has the same size as the field and shows the room that the text may use.
  object->Add<RawImage>()->color = {0.9f, 0.93f, 1, 1};
  auto field = NewObject("field", object)->Add<RichText>();
  field->object->SetSize(room);
  field->fontSize = size;
  field->color = {0.15f, 0.15f, 0.25f, 1};
  field->SetText(text);
  return field;
}

TEST(Text, EveryScriptOfTheGame) {
  auto page = MakePage();
  float y = 850;
  auto add = [&](const std::string& text) {
    for (auto& letter : AddText(page, text, y)->LayoutNow().glyphs)
      EXPECT_NE(letter.glyph, 0u) << text;  // an empty box
    y -= 150;
  };
  for (std::string text :
       {"Latin: Drag the fly, 3 × (now)! ÄÖÜ ğış", "Русский: Помоги пауку (3)", "हिन्दी: मक्खी को क्षत्रिय जाल में खींचें (3)",
        "ไทย: ลากแมลงวันไปที่ใยแมงมุมน้ำ (3)", "বাংলা: মাছিটিকে টানুন ক্ষ (3)", "中文：把苍蝇拖到网上（3）",
        "日本語：ハエを網へ運んで", "한국어: 파리를 끌어요"})
    add(text);
  for (std::string text : {"مرحبا بالعالم (3) {0} من 12", "שָׁלוֹם עולם (3) {0}/{1} מתוך 12%", "اُردو میں خوش آمدید",
                           "لغة: office हिन्दी ไทย 한국어"})
    add(RtlText::Shape(text, text[0] != '\xD7'));
  LookAt("scripts");
}

TEST(Text, LinesWrapFitAndAlign) {
  auto page = MakePage();
  auto field = AddText(
      page,
      "A <b>bold</b> and <color=#D03030>red</color> text with a <link=\"terms\">link</link> that wraps <i>here</i>",
      600, 50, {600, 300});
  EXPECT_EQ(field->Lines().Count(), 3);
  EXPECT_EQ(field->Lines()[0].first, 0);
  field->alignment = Alignment::UpperLeft;
  auto& layout = field->LayoutNow();
  auto link = std::find_if(layout.glyphs.begin(), layout.glyphs.end(),
                           [&](auto& g) { return layout.styles[g.style].link >= 0; });
  ASSERT_NE(link, layout.glyphs.end());
  // Glyph places count from the lower left corner of the field, while LinkAt of the field wants a
  // world position. The 5 units lead from the glyph's origin into the letter.
  Vector2 place = field->object->ToWorld(field->object->LocalCorner() + link->place + Vector2{5, 5});
  EXPECT_EQ(field->LinkAt(place), "terms");
  EXPECT_EQ(field->LinkAt({0, 0}), "");

  auto fitted = AddText(page, "This text is made as large as it can be", 200, 50, {600, 300});
  fitted->autoSize = true, fitted->maxSize = 200;
  float size = fitted->LayoutNow().size;
  // It has to grow beyond the 50 it was given, but only as far as width and height allow; the
  // tenth is for rounding.
  EXPECT_GT(size, 60);
  EXPECT_LE(fitted->LayoutNow().extent.x, 600.1f);
  EXPECT_LE(fitted->PreferredHeight(), 300.1f);
  auto arabic =
      AddText(page, RtlText::Shape("هذا نص طويل يجب أن يلتف على أكثر من سطر واحد في الحقل"), -200, 50, {600, 300});
  EXPECT_TRUE(arabic->rightToLeft);
  arabic->alignment = Alignment::UpperRight;
  auto thai = AddText(page, "แมงมุมตัวนี้ชอบอยู่บนใยของมันและไม่ชอบให้ใครมารบกวน", -600, 50, {600, 300});
  // The sentence has no spaces, so more than one line means that breaks were found between its
  // words.
  EXPECT_GT(thai->Lines().Count(), 1);
  LookAt("wrapping");
}

List<int> FirstCharacters(TextGraphic& field) {
  List<int> result;
  for (auto& line : field.Lines()) result.push_back(line.first);
  return result;
}

TEST(Text, NewGlyphsAlwaysFindRoom) {
  // Asks for 2,600 different large glyphs (100 sizes of 26), each of which must still get a
  // texture.
  for (int pixels = 100; pixels < 200; ++pixels)
    for (uint32_t letter = 36; letter < 62; ++letter)
      ASSERT_TRUE(Font::Default()->Glyph(0, letter, pixels).texture) << letter << " in " << pixels;
}

TEST(Text, LinesTellTheirCharacters) {
  auto page = MakePage();
  auto rich = AddText(page, "<b>ab</b> cd\r\nef\n", 0);
  // Tags are not counted, but both characters of the line break are: the second line starts at 7.
  // The break at the end opens an empty third line at 10.
  EXPECT_EQ(FirstCharacters(*rich), (List<int>{0, 7, 10}));
  auto plain = NewObject("plain", page)->Add<PlainText>();
  plain->object->SetSize({1000, 100});
  plain->text = "<b>ab</b> cd\nef";  // indexes into the text itself
  // Here tags are ordinary characters, so the break stands at 12 and the second line starts at 13.
  EXPECT_EQ(FirstCharacters(*plain), (List<int>{0, 13}));
  plain->text = "";
  EXPECT_TRUE(plain->Lines().empty());
}

TEST(Text, EveryAlignment) {
  auto page = MakePage();
  for (int i = 0; i < 9; ++i) {
    // Relies on the alignments being numbered row by row from the upper left: 5 is column 2 in row
    // 1, thus right and middle.
    int across = i % 3, down = i / 3;
    auto field = AddText(page, "Two\nlines", static_cast<float>(600 - 250 * down), 48, {300, 200});
    field->object->Parent()->SetLocalPosition(
        {static_cast<float>(across - 1) * 340, static_cast<float>(600 - 250 * down)});
    field->alignment = static_cast<Alignment>(i);
    auto& layout = field->LayoutNow();
    auto& line = layout.lines[1];
    // Glyph 3 is the first of the second line, as the break has no glyph. The free width goes
    // before it by none, half or all.
    EXPECT_NEAR(layout.glyphs[3].place.x, (300 - line.width) * static_cast<float>(across) / 2, 1);
    auto& face = Font::Default()->Face(0);
    float above = layout.lines[0].baseline + 48 * face.Ascent(), below = line.baseline - 48 * face.Descent();
    // The gap above must vanish in the top row and the gap below in the bottom row; in the middle
    // row the two must be equal.
    EXPECT_NEAR(down == 0 ? 200 - above : down == 2 ? below : (200 - above) - below, 0, 1);
  }
  LookAt("alignments");
}

TEST(Text, WhatIsTooMuchIsCut) {
  auto page = MakePage();
  auto field = AddText(page, "one\ntwo\nthree\nfour", 0, 50, {600, 130});
  float height = field->PreferredHeight();
  field->cuts = true;
  EXPECT_EQ(field->Lines().Count(), 2);
  // What is cut away still counts for the preferred height, so a caller can learn how much room
  // the whole text needs.
  EXPECT_EQ(field->PreferredHeight(), height);
  field->text = "A name that is much longer than its place in the list";
  field->wraps = false;
  EXPECT_LE(field->LayoutNow().extent.x, 600.1f);
  EXPECT_GT(field->PreferredSize().x, 700);
  field->cuts = false;
  EXPECT_GT(field->LayoutNow().extent.x, 700);
}

TEST(Text, LinksAreFoundWhereTheyAreSeen) {
  auto page = MakePage();
  for (std::string text : {"See <link=\"a\">our terms</link> i <link=\"b\">x</link>",
                           "אב <link=\"a\">גד הו</link> ז <link=\"b\">ח</link>"}) {
    auto field = AddText(page, RtlText::Shape(text, false), 0);
    auto& layout = field->LayoutNow();
    // Starts from the far ends of the room, so that all areas of the link, however many, narrow
    // down to its full reach.
    float low = 1000, high = 0;
    for (auto& area : layout.linkAreas)
      if (layout.links[area.link] == "a")
        low = std::min(low, area.place.x), high = std::max(high, area.place.x + area.place.width);
    EXPECT_GT(high - low, 50);
    float y = layout.lines[0].baseline + 5;
    // LinkAt of the layout takes places within the field, unlike that of the field itself.
    for (float x = low + 1; x < high; x += 5) EXPECT_EQ(layout.LinkAt({x, y}), "a");  // blanks too
    EXPECT_EQ(layout.LinkAt({low - 3, y}), "");
    EXPECT_EQ(layout.LinkAt({high + 3, y}), "");
  }
}

TEST(Text, RightToLeftLinesBreakAroundBrackets) {
  auto page = MakePage();
  auto field = AddText(page, RtlText::Shape("אבגד (הוזח) טיכל", false), 0, 50, {150, 300});
  // The bracketed word keeps both its brackets on the middle line, from 5 to 10, with the blank at
  // 11.
  EXPECT_EQ(FirstCharacters(*field), (List<int>{0, 5, 12}));
}

TEST(Text, RightToLeftTextsKeepWhatStandsInThem) {
  // Letters and words change their order and brackets are mirrored, but each placeholder stays
  // readable as a whole.
  EXPECT_EQ(RtlText::Shape("אב {0}/{1} (גד)", false), "(דג) {0}/{1} בא");
  // Without false, digits become Arabic ones, even the index in a placeholder, though not the
  // format behind the colon. A text that is to be filled in by {0} later needs false.
  EXPECT_EQ(RtlText::Shape("אב {0:N0} {name} 10"), "١٠ {name} {٠:N0} בא");
  EXPECT_NE(RtlText::Shape("عدد {0} من", false).find("{0}"), std::string::npos);
  EXPECT_NE(RtlText::Shape("عدد {0} من").find("{٠}"), std::string::npos);
  // Tags go on enclosing the same letters, and each line is turned by itself.
  EXPECT_EQ(RtlText::Reverse("ab<b>cd</b>e\n<b>f</b> <b>g</b>"), "e<b>dc</b>ba\n<b>g</b> <b>f</b>");
  // Shape leaves the second line alone, as it has no right-to-left letters; Reverse would have
  // swapped its words.
  EXPECT_EQ(RtlText::Shape("אב <link=\"x\">גד</link>\n<b>a</b> <b>b</b>", false),
            "<link=\"x\">דג</link> בא\n<b>a</b> <b>b</b>");
  EXPECT_TRUE(RtlText::ContainsRtl("a ש"));
  EXPECT_FALSE(RtlText::ContainsRtl("plain"));
  // Hebrew is only turned round: the last letter stands first.
  EXPECT_EQ(RtlText::Shape("אבג", false), "גבא");
}

}  // namespace
