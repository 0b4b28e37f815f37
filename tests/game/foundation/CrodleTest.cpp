/*
 * Puts the encrypted key and value store through round trips, damage, sudden death of the process
 * and changed types. A test fills a store, lets it be written by Save, a frame or a drained queue,
 * and opens a second store of the same name to see what arrived. Stores live in Preferences
 * through Prefs or in a file through PersistentPath. The fixture's handler counts the reports of
 * corruption, which separates a store that is damaged from one that is just new.
 */
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "engine/app/AppInfo.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Hash.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/data/Random.hpp"
#include "engine/time/Date.hpp"
#include "game/foundation/crodle/Crodle.hpp"
#include "game/foundation/crodle/Rijndael256.hpp"
#include "tests/support/Test.hpp"

using namespace PellucorGames::CrodleModule;

namespace {

struct Coin {
  std::string name;
  int count = 0;
  Value extra;
  bool operator==(const Coin&) const = default;
};
// The members named here are what a store writes and reads; Token below relies on count and extra
// having the same names.
RECORD(Coin, name, count, extra)

// The same record after a new version gave it another name and new members.
struct Token {
  int count = 0, weight = 7;
  std::string extra = "none";
};
RECORD(Token, count, weight, extra)

std::string Hex(const Rijndael256::Block& block) {
  return ToHex({reinterpret_cast<const char*>(block.data()), block.size()});
}

// The block has 32 bytes, where AES has 16, so an AES routine can't stand in for this cipher.
TEST(Rijndael, MatchesKnownBlocks) {
  Rijndael256 cipher(Rijndael256::Block{});
  auto encrypted = cipher.Encrypt({});
  EXPECT_EQ(Hex(encrypted), "c6227e7740b7e53b5cb77865278eab0726f62366d9aabad908936123a1fc8af3");
  EXPECT_EQ(cipher.Decrypt(encrypted), Rijndael256::Block{});
  // The lengths lie around the edges of a block: 31 and 32 fit into one, 33 needs a second.
  // Whatever fills the last block must be gone again after decrypting.
  for (size_t length : {0u, 1u, 31u, 32u, 33u, 500u}) {
    std::string plain(length, 'p');
    auto chained = cipher.EncryptChained(plain, encrypted);
    EXPECT_EQ(chained.size() % 32, 0u);
    EXPECT_EQ(cipher.DecryptChained(chained, encrypted), plain);
  }
  // Five bytes are no whole block, which gives no result instead of a wrong text.
  EXPECT_FALSE(cipher.DecryptChained("short", encrypted));
  EXPECT_FALSE(cipher.DecryptChained("", encrypted));
}

struct CrodleTest : testing::Test {
  int reports = 0;
  // Other kinds of error are not counted. The test framework makes a new fixture for each test, so
  // reports starts at 0.
  CrodleErrorHandler count = [this](CrodleError error) { reports += error == CrodleError::CorruptedFile; };
};

TEST_F(CrodleTest, ValuesKeepTheirTypes) {
  ExpectLog("No save file found. Creating new one.");
  auto store = Crodle::Prefs("wallet", count, false);
  EXPECT_FALSE(store->Has("coins"));
  EXPECT_EQ(store->Get("coins", 5), 5);
  Date now = Date::Now();
  List<Coin> coins{{"gold", 3, 1.5f}, {"ö", -1, {}}};
  // The big value is 9223372036854775808, one more than a signed 64-bit number can hold, so it
  // would come back negative if it were read as one.
  store->Set("coins", 7), store->Set("big", uint64_t{1} << 63), store->Set("real", 0.1f), store->Set("when", now);
  store->Set("text", "a\nü"), store->Set("list", coins), store->Set("yes", true), store->Set("none", Value());
  store->Set("flags", OrderedMap<std::string, bool>{{"z", true}, {"a", false}});
  store->Save();
  auto first = Preferences::GetText("wallet");
  EXPECT_NE(first, "") << "it is written with all else that changes now";
  store->Save();
  Engine::Step();
  // The values are the same but the text is not, so two texts can't be compared to learn whether a
  // store has changed.
  EXPECT_NE(Preferences::GetText("wallet"), first);

  auto back = Crodle::Prefs("wallet", count, false);
  EXPECT_EQ(back->Get<int>("coins"), 7);
  EXPECT_EQ(back->Get<uint64_t>("big"), uint64_t{1} << 63);
  EXPECT_EQ(back->Get<float>("real"), 0.1f);
  EXPECT_EQ(back->Get<Date>("when"), now);
  EXPECT_EQ(back->Get<Date>("when").kind, DateKind::Local);
  EXPECT_EQ(back->Get<std::string>("text"), "a\nü");
  EXPECT_EQ(back->Get<List<Coin>>("list"), coins);
  // The keys come back in the order they were added, z before a, and not sorted.
  EXPECT_EQ((back->Get<OrderedMap<std::string, bool>>("flags").At(0).first), "z");
  // A stored 7 is not taken for true: a number read as a bool is an error.
  EXPECT_THROW(back->Get<bool>("coins"), FailedCast);
  EXPECT_EQ(reports, 0);
}

// A name from outside, or one cut in the middle of a letter, must not cost the whole store at the next start.
TEST_F(CrodleTest, BrokenTextsSpoilNothing) {
  ExpectLog("No save file found");
  auto store = Crodle::Prefs("guests", count, true);
  // C3 opens a letter of two bytes in UTF-8 whose second byte is missing, and FF and FE occur
  // nowhere in it. The broken byte of the name comes back as the replacement character U+FFFD.
  store->Set("coins", 7), store->Set("name", std::string("Zo\xC3")), store->Set("\xFF", List<Coin>{{"\xFE", 1, {}}});
  Engine::Step();
  auto back = Crodle::Prefs("guests", count, false);
  EXPECT_EQ(back->Get<int>("coins"), 7);
  EXPECT_EQ(back->Get<std::string>("name"), "Zo\uFFFD");
  EXPECT_EQ(reports, 0);
}

TEST_F(CrodleTest, DamagedStoresAreReportedAndKept) {
  ExpectLog("No save file found");
  auto store = Crodle::Prefs("bank", count, false);
  store->Set("text", std::string(300, 'x')), store->Set("n", 5);
  store->Save();
  Engine::Step();
  auto text = Preferences::GetText("bank");
  ExpectLog("Error occured at deserialization process");
  ExpectLog("damaged"), ExpectLog("decrypted");
  int damaged = 0;
  // Steps of 7 reach each of the four positions within a base64 group in turn: 0, 7, 14 and 21
  // leave 0, 3, 2 and 1.
  for (size_t place = 0; place < text.size(); place += 7) {
    auto changed = text;
    // An A becomes B and all else A, so the text differs in every round.
    changed[place] = changed[place] == 'A' ? 'B' : 'A';
    Preferences::SetText("bank", changed);
    EXPECT_FALSE(Crodle::Prefs("bank", count, false)->Has("n")) << place;
    ++damaged;
  }
  for (auto bad :
       {std::string("no base64!"), text.substr(0, 80), text.substr(0, text.size() - 4), std::string("AAAA")}) {
    Preferences::SetText("bank", bad);
    EXPECT_FALSE(Crodle::Prefs("bank", nullptr, false)->Has("n"));
    EXPECT_EQ(Preferences::GetText("bank_damaged"), bad);
  }
  // One report for each changed letter. The four texts after them were opened without a handler
  // and don't count.
  EXPECT_EQ(reports, damaged);
}

TEST_F(CrodleTest, FilesHaveTheOldOrTheNewContent) {
  auto path = AppInfo::facts.dataFolder + "/safe.crodle";
  for (int round = 0; round < 25; ++round) {
    pid_t child = fork();
    if (child == 0) {
      // The child never leaves its loop, so it can't return into the test framework and run the
      // remaining tests a second time. It goes on counting from the number that the rounds before
      // it left.
      auto store = Crodle::PersistentPath("safe", nullptr, true);
      for (int i = store->Get("number", 0);; ++i)
        store->Set("text", std::string(3000, 'a') + std::to_string(i)), store->Set("number", i);
    }
    // The blow falls after 3 to 24.6 milliseconds, later in each round, so it meets the writing at
    // different points.
    usleep(3000 + 900 * static_cast<useconds_t>(round));
    kill(child, SIGKILL);
    // Until the child is gone it could still write while the store is being opened.
    waitpid(child, nullptr, 0);
    auto store = Crodle::PersistentPath("safe", count, false);
    // Killed before the first save there is neither file nor text; after it both must be there.
    EXPECT_EQ(store->Has("text"), Files::Exists(path));
  }
  EXPECT_EQ(reports, 0);
  Files::Write(path, "");
  EXPECT_FALSE(Crodle::PersistentPath("safe", count, false)->Has("text"));
  EXPECT_EQ(reports, 0);
}

// It may be sound and only locked today: nothing is written over it.
TEST_F(CrodleTest, AFileThatCannotBeReadStays) {
  auto path = AppInfo::facts.dataFolder + "/odd.crodle";
  // The link can be opened, but reading from the start of the process's memory fails, since
  // nothing is mapped at address 0. Unlike missing permissions this also works for root.
  std::filesystem::create_symlink("/proc/self/mem", path);
  ExpectLog("cannot read");
  auto store = Crodle::PersistentPath("odd", count, true);
  store->Set("a", 1);
  EXPECT_EQ(store->Get<int>("a"), 1);
  // A save that replaced the file would have put a plain one in place of the link.
  EXPECT_TRUE(std::filesystem::is_symlink(path));
}

// A class that was renamed, removed or cannot be kept costs neither the other values nor the later saves.
TEST_F(CrodleTest, OddValuesCostOnlyThemselves) {
  ExpectLog("No save file found");
  auto store = Crodle::Prefs("odd", count, true);
  store->Set("coins", List<Coin>{{"gold", 3, 1.5f}}), store->Set("coin", Coin{"silver", 5, {}});
  ExpectLog("a store cannot keep a Vector2"), ExpectLog("A value is not saved");
  store->Set("place", Vector2{1, 2}), store->Set("number", 500);
  Engine::Step();
  // The second run proves that the first one's save kept the records: it finds 501 and the same
  // coins, still stored as Coin though they were read as Token.
  for (int run = 0; run < 2; ++run) {
    auto back = Crodle::Prefs("odd", nullptr, true);
    EXPECT_EQ(back->Get<int>("number"), 500 + run);
    EXPECT_FALSE(back->Has("place"));
    ExpectLog("Coin.extra");  // it changed its type
    auto token = back->Get<Token>("coin");
    EXPECT_EQ(token.count, 5);
    // The store knows no weight, so the member keeps its default; extra does too, because what is
    // stored there is no text.
    EXPECT_EQ(token.weight, 7);
    EXPECT_EQ(token.extra, "none");
    EXPECT_EQ(back->Get<List<Token>>("coins")[0].count, 3);
    EXPECT_THROW(back->Get<std::string>("coin"), FailedCast);
    EXPECT_THROW(back->Get<Coin>("coins"), FailedCast);
    back->Set("number", 501);  // what nobody asked for is written as it was
    Engine::Step();
  }
}

TEST_F(CrodleTest, PauseWritesWhatIsQueued) {
  ExpectLog("No save file found");
  auto store = Crodle::Prefs("late", nullptr, true);
  store->Set("a", 1);
  // The queue has not run yet. When it does, the write must carry the state after these calls,
  // without a.
  store->Remove("a"), store->Set("b", 2);
  MainThread::Drain();
  EXPECT_FALSE(Crodle::Prefs("late", nullptr, false)->Has("a"));
  EXPECT_EQ(ObjectGraph::ReadText(ObjectGraph::WriteText("{\"a\": 1}")), "{\"a\": 1}");
  EXPECT_THROW(ObjectGraph::ReadText("abc"), BadFormat);
}

}  // namespace
