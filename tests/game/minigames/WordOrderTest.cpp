/*
 * Tests the word order minigame from the bottom up: finding a word in its sentence, reading a
 * level's rows from CSV or JSON, and moving the words on the board. The file tests write small
 * files into a temporary folder that the game takes for its read-only one. The board tests open a
 * level, drag or tap words, let the engine run until they rest, and then compare which word lies
 * in which box.
 */
#include "engine/app/AppInfo.hpp"
#include "engine/data/Files.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/minigames/wordorder/KeywordSearch.hpp"
#include "game/minigames/wordorder/WordOrderRow.hpp"
#include "tests/support/Finger.hpp"

using Core::Managers::LevelManager;

namespace {

// Returns the match as the sentence has it, so its case, marks or apostrophe may differ from the
// word's. The range counts bytes, as substr does; a wrong length would show as a cut letter in the
// texts beyond ASCII.
std::string Found(const std::string& sentence, const std::string& word) {
  size_t start = 0, length = 0;
  return KeywordSearch::TryFindMatchRange(sentence, word, start, length) ? sentence.substr(start, length) : "-";
}

TEST(KeywordSearch, FindsWordsAsTheyAreWritten) {
  EXPECT_EQ(Found("Dinner comes in the evening.", "EVENING"), "evening");
  EXPECT_EQ(Found("Das Frühstück kommt", "Frühstück"), "Frühstück");
  EXPECT_EQ(Found("Dès l’aube, on dort", "l'aube"), "l’aube");
  EXPECT_EQ(Found("Nothing is here", "noon"), "-");
  // An empty word, or one of spaces, is found nowhere rather than everywhere.
  EXPECT_EQ(Found("Nothing is here", ""), "-");
  EXPECT_EQ(Found("Nothing is here", " "), "-");
  EXPECT_EQ(Found("", "noon"), "-");
  // With marks, a stretched line and a letter in its final form; written plainly.
  EXPECT_EQ(Found("في الصَّبـاح نأكل", "الصباح"), "الصَّبـاح");
  EXPECT_EQ(Found("في الصباحِ نأكل", "الصباح"), "الصباحِ");
  EXPECT_EQ(Found("هذا ﻫﻮ", "هو"), "ﻫﻮ");
  EXPECT_EQ(Found("اليوم نأكل مِن الطبق", "من"), "مِن") << "not where one word ends and the next begins";
  EXPECT_EQ(Found("בַּבֹּקֶר אוכלים", "בבקר"), "בַּבֹּקֶר");
}

struct WordFileTest : testing::Test {
  WordOrderLevelData data;
  const List<RowDatas>& Rows() const { return data._levelDatasContainer.RowDatasList; }

  // The loaders get bare file names and look them up in this folder, which is also where Write
  // puts them.
  void SetUp() override { AppInfo::facts.readOnlyFolder = TemporaryFolder(); }
  static void Write(const std::string& name, const std::string& text) {
    Files::Write(TemporaryFolder() + "/" + name, text);
  }
};

TEST_F(WordFileTest, TakesTheRowsOfOneLevel) {
  // The rows try one rule after another: quotes within quotes, spaces around a field, another
  // level, an empty line, a column too many, one too few, and values that are no numbers or out of
  // range.
  Write("rows.csv",
        "Level,Clue,Answer,ClueKey,AnswerKey,Box,Color\n"
        "3,\"Eat, \"\"now\"\"\",now, A , B ,2,4\n"
        "4,Other,other,,,1,1\n"
        "\n"
        "3,Later,later,,,1,x,more\n"
        "3,Too,few,,,1\n"
        "x,Bad,bad,,,1,1\n"
        "3,Bad,bad,,,one,1\n"
        "3,Odd,odd,,,3,12\n");
  // The reported number is one less than the row's place in the text: the short row is the sixth
  // line there.
  ExpectLog("Line 5: Not enough columns (6) -> 3,Too,few,,,1");
  ExpectLog("Line 6: Invalid LevelId -> x");
  ExpectLog("Line 7: Invalid AnswerCorrectBoxId -> one");
  ExpectLog("Line 8: Invalid Color index -> 12");
  data.LoadDataWithCsv(3, "rows.csv");
  // Eat, Later and Odd remain. A colour that cannot be used, be it x or 12, becomes Red, while a
  // bad box number or a missing column costs the whole row.
  ASSERT_EQ(Rows().Count(), 3);
  EXPECT_EQ(Rows()[0].ClueDefault, "Eat, \"now\"");
  EXPECT_EQ(Rows()[0].AnswerLocalizeTag, "B");
  // Boxes count from 1 in the file and from 0 in memory, so 2 becomes 1. The JSON below follows
  // the same rule.
  EXPECT_EQ(Rows()[0].AnswerCorrectBoxId, 1);
  EXPECT_EQ(Rows()[0].Color, WordOrderColors::Blue);
  EXPECT_EQ(Rows()[1].AnswerDefault, "later");
  EXPECT_EQ(Rows()[1].Color, WordOrderColors::Red);
  EXPECT_EQ(Rows()[2].Color, WordOrderColors::Red);

  Write("rows.json",
        R"({"Levels": [{"RowDatasList": []}, {"RowDatasList": [{"ClueDefault": "Now", "AnswerDefault": "now",
            "ClueLocalizeTag": "", "AnswerLocalizeTag": "", "AnswerCorrectBoxId": 1, "Color": 4}]}]})");
  // In JSON the level is the place in the list, counted from 1.
  data.LoadDataWithJson(2, "rows.json");
  ASSERT_EQ(Rows().Count(), 1);
  EXPECT_EQ(Rows()[0].AnswerCorrectBoxId, 0);
  EXPECT_EQ(Rows()[0].Color, WordOrderColors::Blue);
  // The list has two entries, so level 3 finds nothing, and the row of the load before must not
  // stay.
  data.LoadDataWithJson(3, "rows.json");
  EXPECT_TRUE(Rows().empty());
}

TEST_F(WordFileTest, AFileThatCannotBeReadLeavesTheLevelEmpty) {
  Write("broken.json", "{\"Levels\": [");
  Write("header.csv", "Level,Clue\n");
  ExpectLog("broken.json");
  ExpectLog("CSV file is empty or missing headers.");
  ExpectLog("CSV file not found: ");
  ExpectLog("File not found: ");
  auto isEmptied = [&](auto load) {
    // A row is put in first; otherwise a load that did nothing at all would look like one that
    // emptied the list.
    data._levelDatasContainer.RowDatasList = {RowDatas()};
    load();
    return Rows().empty();
  };
  EXPECT_TRUE(isEmptied([&] { data.LoadDataWithJson(1, "broken.json"); }));
  EXPECT_TRUE(isEmptied([&] { data.LoadDataWithJson(1, "none.json"); }));
  EXPECT_TRUE(isEmptied([&] { data.LoadDataWithCsv(1, "header.csv"); }));
  EXPECT_TRUE(isEmptied([&] { data.LoadDataWithCsv(1, "none.csv"); }));
}

struct WordBoardTest : testing::Test {
  int successes = 0;
  Ref<SceneObject> level;
  List<Ref<WordOrderRow>> rows;

  // The words belong into the boxes 3, 1 and 2.
  void Open(const std::string& id = "Word1") {
    AllowLog("UIManager should not be null");
    PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
    LevelManager::OnLevelSuccessStart.Add(NoOwner, [this] { ++successes; });
    level = ShowLevel(id);
    Engine::Run(0.3f);
    // Inactive rows are wanted too, so that a hidden one keeps its place in the list.
    rows = level->GetAllDown<WordOrderRow>(WithInactive);
  }
  static void Drag(const std::string& word, const std::string& target) {
    finger.Drag(word, target);
    Engine::Run(1.1f);  // a word rests before it can be taken again
  }
  // The number of the word in each box; 0: none.
  std::vector<int> Boxes() const {
    std::vector<int> words;
    for (auto& row : rows) {
      auto answer = row->Box()->AssignedAnswer;
      // The last character of the name is the number, "Answer3" giving 3, so this works for up to
      // nine words.
      words.push_back(answer ? answer->object->name.back() - '0' : 0);
    }
    return words;
  }
};

using Words = std::vector<int>;

TEST_F(WordBoardTest, WordsChangePlaces) {
  Open();
  Drag("Answer1", "Box1"), Drag("Answer2", "Box2");
  EXPECT_EQ(Boxes(), Words({1, 2, 0}));
  // Both words lie in boxes, so they swap. Word 2 is now in its right box.
  Drag("Answer1", "Box2");
  EXPECT_EQ(Boxes(), Words({2, 1, 0}));
  // Word 3 comes from its sentence and has no box to give in exchange, so word 1 goes home.
  Drag("Answer3", "Box2");
  EXPECT_EQ(Boxes(), Words({2, 3, 0}));
  EXPECT_TRUE(rows[0]->Label()->IsAtHome());
  // Word 3 was right in Box2 and can still be taken away: words are fixed only when a full board
  // is checked.
  Drag("Answer3", "Box3");
  EXPECT_EQ(Boxes(), Words({2, 0, 3}));
  // This fills the last box and starts the check: 1 and 3 are wrong and go home, 2 stays.
  Drag("Answer1", "Box2");
  EXPECT_EQ(Boxes(), Words({2, 0, 0})) << "only the right one stays";
  Drag("Answer2", "Box3");
  EXPECT_EQ(Boxes(), Words({2, 0, 0})) << "for good";
  // A fixed word cannot be pushed out by another either.
  Drag("Answer1", "Box1");
  EXPECT_EQ(Boxes(), Words({2, 0, 0}));
  Drag("Answer1", "Box3");
  Drag("Answer3", "Box2");
  EXPECT_EQ(successes, 1);
}

TEST_F(WordBoardTest, ATapSendsAWordAlsoWhenTheFingerSlips) {
  Open();
  auto tap = [](const std::string& word) {
    constexpr Vector2 Slip{12, 0};
    // A short way in a short time still counts as a tap. It sends the word into the first free
    // box, or home if it lies in a box.
    finger.DragTo(MiddleOf(word), MiddleOf(word) + Slip, 0.1f);
    Engine::Run(1.1f);
  };
  tap("Answer1"), tap("Answer2");
  EXPECT_EQ(Boxes(), Words({1, 2, 0}));
  EXPECT_FALSE(rows[0]->Label()->IsAtHome());
  tap("Answer1");
  EXPECT_EQ(Boxes(), Words({0, 2, 0}));
  EXPECT_TRUE(rows[0]->Label()->IsAtHome());
}

TEST_F(WordBoardTest, ASentenceIsTakenForItsWord) {
  Open();
  constexpr Vector2 Begin{-0.4f, 0.3f};  // far from the word
  auto beginOf = [&](int row) {
    auto card = rows[row]->object->Child("Card");
    // Begin is a fraction of the card's size, so the point moves with the card and its scale.
    return Vector2(card->ToWorld(card->Size() * Begin));
  };
  finger.DragTo(beginOf(0), MiddleOf("Box2"));
  Engine::Run(1.1f);
  EXPECT_EQ(Boxes(), Words({0, 1, 0}));
  finger.DragTo(beginOf(0), MiddleOf("Box3"));
  Engine::Run(1.1f);
  EXPECT_EQ(Boxes(), Words({0, 0, 1}));
  // Word 3 lands in Box1 and word 2 in Box2. The board is full, so both go home and word 1 is
  // fixed in Box3.
  finger.TapAt(beginOf(2)), finger.TapAt(beginOf(1));  // both wrong
  Engine::Run(1.1f);
  Vector2 place = MiddleOf("Answer1");
  finger.DragTo(beginOf(0), MiddleOf("Box1"));
  Engine::Run(1.1f);
  EXPECT_LT((MiddleOf("Answer1") - place).Length(), 1) << "the right one stays";
  finger.TapAt(beginOf(1)), finger.TapAt(beginOf(2));
  EXPECT_EQ(successes, 1);
}

TEST_F(WordBoardTest, AWinOutlivesABreakInItsEnding) {
  Open();
  Drag("Answer2", "Box1"), Drag("Answer3", "Box2");
  finger.Drag("Answer1", "Box3");
  // The last word has just been dropped, and the level is switched off before its ending is over.
  // The win must be recorded all the same, and once.
  level->SetActive(false), Engine::Run(0.2f), level->SetActive(true);
  Engine::Step(2);
  EXPECT_EQ(LevelManager::LevelProgressionIndex(), 1);
  EXPECT_EQ(successes, 1);
}

TEST_F(WordBoardTest, TheHintEmptiesTheBoxes) {
  Open();
  Drag("Answer2", "Box1"), Drag("Answer1", "Box2");
  // The hint shows the answers in the boxes, so the words have to leave them. The texts are fully
  // visible after 0.6 seconds and gone 1.5 seconds later.
  Core::UI::GameScreenController::OnCustomHint.Raise("");
  Engine::Run(0.6f);
  EXPECT_EQ(Boxes(), Words({0, 0, 0}));
  for (auto& row : rows) EXPECT_EQ(Find(row->Box()->object->name + "/Hint")->Get<TextGraphic>()->color.a, 1);
  Engine::Run(1.5f);
  for (auto& row : rows) EXPECT_EQ(Find(row->Box()->object->name + "/Hint")->Get<TextGraphic>()->color.a, 0);
}

TEST_F(WordBoardTest, SentencesMayComeOneByOne) {
  // Has to be set before the level opens, as the first sentence then stands alone from the start.
  Core::Managers::RemoteConfigManager::AdmostConfig()->wordOrderInstantShow = false;
  Open("Word3");
  auto shown = [&] {
    return std::count_if(rows.begin(), rows.end(), [](auto& row) { return row->Label()->object->IsActive(); });
  };
  EXPECT_EQ(shown(), 1);
  Drag("Answer1", "Box1");
  EXPECT_EQ(shown(), 2);
  Drag("Answer1", "Box2");
  EXPECT_EQ(shown(), 2) << "it was out already";
  // Each of these words enters a box for the first time and so brings out one more sentence: 2 + 2
  // = 4.
  Drag("Answer2", "Box1"), Drag("Answer3", "Box3");
  EXPECT_EQ(shown(), 4);
}

}  // namespace
