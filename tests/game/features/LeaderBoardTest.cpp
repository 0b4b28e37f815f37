/*
 * Checks the leader board on the screen and in its numbers. The popup slides from the player's
 * last rank to the new one, asks for a name once and keeps rank and name in Preferences; the
 * score, and from it the rank, follows from the passed levels. The fixture fills the board, opens
 * the popup and reads back which ranks are in sight, so rows have to be set before Open. The tests
 * at the end run the generator that writes a board into the configuration, and its random indexes,
 * without a screen.
 */
#include "engine/data/Files.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/ui/InputField.hpp"
#include "game/features/leaderboard/BoardGenerator.hpp"
#include "game/features/leaderboard/LeaderBoardController.hpp"
#include "game/features/leaderboard/LeaderBoardHelper.hpp"
#include "game/features/leaderboard/RandomUtil.hpp"
#include "game/player/ProfileManager.hpp"
#include "tests/support/ScreenTest.hpp"

using namespace Core;
using namespace Core::UI;
using namespace PellucorGames::UlvastModule;

namespace {

struct LeaderBoard : ScreenTest {
  // The popup and LeaderBoardHelper work with this same record, so a change made here shows in
  // them.
  Ref<LeaderBoardConfig> config = LeaderBoardConfig::Load();

  // The new rank comes first and the one of the last visit second; the popup slides from the
  // second to the first.
  Ref<LeaderBoardController> Open(int playerRank, int lastRank) {
    auto popup = ui()->SetGuiState(GuiState::LeaderBoard).As<LeaderBoardController>();
    popup->Initialize(playerRank, lastRank);
    return popup;
  }
  // A board of so many rows, from the lowest to the highest.
  void SetRows(int count) {
    config->Board.clear();
    // Row i has the score i, so exactly s rows lie below a score of s, as long as the board is
    // that long.
    for (int i = 0; i < count; ++i) config->Board.push_back({"Row" + std::to_string(i), "en", i});
  }
  // The ranks that are to be seen, from the top, each at its place.
  static List<std::string> SeenRanks() {
    // Positions are brought into the board's own space, so it does not matter which parent moves
    // the rows. A row counts while its middle lies within half the board's height, and y is
    // negated so that sorting upwards gives the order from the top.
    List<std::pair<float, std::string>> rows;
    auto board = Find("Board");
    float room = board->Size().y / 2;
    for (auto& row : board->GetAllDown<BoardItemController>()) {
      float y = board->ToLocal(row->object->WorldPosition()).y;
      if (row->object->IsActiveInHierarchy() && std::fabs(y) < room)
        rows.push_back({-y, row->object->Child("RankPanel/Rank")->Get<TextGraphic>()->text});
    }
    std::sort(rows.begin(), rows.end());
    List<std::string> ranks;
    for (auto& [y, rank] : rows) ranks.push_back(rank);
    return ranks;
  }
};

TEST_F(LeaderBoard, SlidesToTheNewRankAndAsksForANameOnce) {
  auto popup = Open(40, 57);
  Engine::Run(0.3f);
  LookAt("sliding");
  EXPECT_EQ(Preferences::GetInt("PlayerPrefRank"), 40) << "seen, even if it is closed now";
  Engine::Run(1.3f);
  EXPECT_EQ(SeenRanks(), (List<std::string>{"#38", "#39", "#40", "#41", "#42"}));
  // The slide is over and the centred row is switched off, so the #40 seen above is a row of the
  // board itself.
  EXPECT_FALSE(popup->View()->CenteredPlayerItem->object->IsActive());
  Engine::Run(0.5f);
  LookAt("asks");
  finger.Tap("Panel/Input");
  InputField::Active()->Type("Ada of the very long name");
  Engine::Run(0.1f);
  LookAt("typed");
  finger.Tap("Panel/SaveButton");
  Engine::Run(0.5f);
  LookAt("named");
  // Of the 25 characters typed the first 15 are kept.
  EXPECT_EQ(Preferences::GetText("PlayerPrefUserName"), "Ada of the very");
  EXPECT_EQ(Find("Rows/New Board Item 1")->Get<BoardItemController>()->ActiveItemInfo.PhotoId.size(), 2U);
  finger.Tap("Root/Close");
  Engine::Run(0.5f);
  EXPECT_TRUE(HomeIsFree());

  popup = Open(38, 40);
  Engine::Run(2);
  // The rank has changed again, but a name is known now, so the editor opens only on request.
  EXPECT_FALSE(popup->View()->NameEditorView->IsOpen);
  finger.Tap("Root/ChangeName");
  Engine::Run(0.5f);
  finger.Tap("Panel/Input");
  InputField::Active()->Type("  ");
  finger.Tap("Panel/SaveButton");
  Engine::Run(0.5f);
  EXPECT_EQ(Preferences::GetText("PlayerPrefUserName"), "Ada of the very") << "no name typed: it stays";
}

// Whatever the board holds, five rows are in sight in every frame, or all that there are.
TEST_F(LeaderBoard, HasNoGapOnTheWay) {
  // With a name present the editor does not come up over the sliding rows.
  Preferences::SetText("PlayerPrefUserName", "Ada");
  // The last number is the least that must be in sight: five, or two on a board of two rows. The
  // cases go up and down, touch both ends and include a board far longer than the window.
  struct {
    int rows, from, to, seen;
  } cases[] = {{200, 57, 40, 5},       {200, 1, 200, 5}, {200, 200, 1, 5},
               {10000, 9000, 8990, 5}, {5, 5, 1, 5},     {2, 2, 1, 2}};
  for (auto& [rows, from, to, seen] : cases) {
    SetRows(rows);
    auto popup = Open(to, from);
    for (int frame = 0; frame < 100; ++frame) {
      Engine::Step();
      EXPECT_GE(SeenRanks().Count(), seen) << rows << " rows, from " << from << " to " << to << " in frame " << frame;
      // One gap is enough to know; without this the same failure could be reported for a hundred
      // frames.
      if (HasFailure()) return;
    }
    EXPECT_TRUE(SeenRanks().Contains("#" + std::to_string(to)));
    // The popup has to be gone before the next round changes the rows and opens another.
    UIManager::Finish(popup);
    Engine::Run(0.5f);
  }
  // An empty board has no ranks to compare; getting through the second without an error is the
  // test.
  SetRows(0);
  Open(1, 1);
  Engine::Run(1);
}

TEST_F(LeaderBoard, NothingHappensToWhoStayedWhereHeWas) {
  auto popup = Open(40, 40);
  Engine::Run(2);
  EXPECT_FALSE(popup->View()->NameEditorView->IsOpen);
  // The rank must not be written at all, which GetInt alone could not tell from a stored value.
  EXPECT_FALSE(Preferences::Has("PlayerPrefRank"));
}

TEST_F(LeaderBoard, TheRankFollowsFromTheLevels) {
  // A level that is listed twice counts twice, while -1 and 5000 lie outside the table and add
  // nothing.
  EXPECT_EQ(config->CalculateScore({0, 0, -1, 5000}), 2 * config->singleLevelScores[0]);
  EXPECT_GE(config->singleLevelScores.Count(), Managers::ProfileManager::Instance()->LevelCount())
      << "the last levels give no points: BoardGenerator.hpp tells how to make more";
  // Scores run from 0 to 99. With 30 points 69 rows have more, so the player gets rank 70 and
  // stands before the row with equal points.
  SetRows(100);
  auto user = std::make_shared<Models::UserModel>();
  for (int level : {1, 2, 3}) user->PassedLevels.push_back(Models::Level::Played(level, "x"));
  Managers::ProfileManager::Instance()->SetImportedUser(user);
  EXPECT_TRUE(LeaderBoardHelper::InitiateLeaderBoard());
  EXPECT_EQ(Preferences::GetInt("PlayerPrefRank"), 70);  // 30 points: 30 rows have fewer
  Engine::Run(1);
  // Without a table there is no score, and that is an error and not a zero.
  config->singleLevelScores.clear();
  EXPECT_THROW(config->CalculateScore({0}), InvalidOperation);
}

TEST_F(LeaderBoard, MedalsAreForTheFirstThree) {
  auto row = Copy(Assets::LoadTemplate("Shared/Screens/LeaderboardRow"), nullptr)->Get<BoardItemController>();
  struct {
    int rank;
    bool hasMedal;
    float width;
  } cases[] = {{1, true, 120}, {3, true, 120}, {4, false, 120}, {100, false, 143}, {1000, false, 166}};
  // The same row goes through all ranks, so the medal of rank 3 has to be switched off again for
  // rank 4. The panel grows by 23 units for each digit beyond two: 143 for 100 and 166 for 1000.
  for (auto& [rank, hasMedal, width] : cases) {
    row->SetRank(rank);
    EXPECT_EQ(row->object->Child("Medal")->IsActive(), hasMedal) << rank;
    EXPECT_EQ(row->object->Child("RankPanel")->Size().x, width) << rank;
  }
}

// Lets the generator work in a temporary folder that is added as a root for assets, then reads
// back the file and compares it with the record in memory.
TEST(BoardGenerator, KeepsWhatItMadeInTheConfiguration) {
  auto folder = TemporaryFolder() + "/generated/", asset = folder + "Config/LeaderBoardConfig.json";
  Files::Write(asset, "{}");
  Assets::AddRoot(folder);
  Files::Write(folder + "names", "Ada\nBo\nCy");
  Files::Write(folder + "flags", "en\nfr");
  auto made = New<LeaderBoardConfig>();
  made->nameFilePath = folder + "names", made->avatarIdSetFilePath = folder + "flags";
  int number = 0;
  // Gives the five further paths the names 1 to 5 in the temporary folder, so that no two stages
  // share a file.
  for (auto path : {&made->photoIndexFilePath, &made->progressStatesFilePath, &made->realTimeDataPath,
                    &made->simulatedDataPath, &made->boardDataPath})
    *path = folder + std::to_string(++number);
  made->refresh = made->generatePhotoIds = made->generateSingleRandomProgress = made->generateSimulatedDistribution =
      made->generateBoard = true;
  // Eight rows but only three names: the shortage is logged, and the board still gets its full
  // length.
  made->boardLength = 8, made->maxLevelCount = 20;
  ExpectLog("Given name set is smaller than board length: 8");
  BoardGenerator(*made).Run();

  auto kept = Assets::ReadRecord<LeaderBoardConfig>(asset);
  // The switches are stored as off, so that loading the configuration again does not generate a
  // new board.
  EXPECT_FALSE(kept->refresh || kept->generateBoard);
  EXPECT_EQ(kept->singleLevelScores, List<int>(20, 10));
  ASSERT_EQ(kept->Board.Count(), 8);
  for (int i = 0; i < 8; ++i) {
    EXPECT_EQ(kept->Board[i].ToText(), made->Board[i].ToText());
    // The rows are kept from the lowest score to the highest, and neighbours may have equal
    // scores.
    EXPECT_TRUE(i == 0 || kept->Board[i - 1].Score <= kept->Board[i].Score);
  }
}

TEST(RandomIndexes, ComeOnceAsFarAsThereAreEnough) {
  // Twenty out of twenty must give each index once, which sorting makes visible. Five out of three
  // cannot do without repeats, but the count and the range from 0 to 2 still hold.
  auto all = RandomUtil::GetRandomIndexSet(20, 20), more = RandomUtil::GetRandomIndexSet(3, 5);
  std::sort(all.begin(), all.end());
  for (int i = 0; i < 20; ++i) EXPECT_EQ(all[i], i);
  EXPECT_EQ(more.Count(), 5);
  for (int index : more) EXPECT_TRUE(index >= 0 && index < 3);
}

}  // namespace
