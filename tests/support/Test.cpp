/*
 * Fails a test whose log holds a line nobody announced or lacks one that was expected, and gives
 * tests a seed, a folder and a place for pictures. ExpectLog and AllowLog fill two lists; the
 * watcher empties these and the log when a test starts and compares them when it ends. So both
 * belong inside the test or its SetUp, and WatchLog has to come before the tests run.
 */
#include "tests/support/Test.hpp"

#include <filesystem>

#include "engine/app/Screen.hpp"
#include "engine/core/Log.hpp"
#include "engine/data/Files.hpp"

namespace {

std::vector<std::string> expected, allowed;

class LogWatcher : public testing::EmptyTestEventListener {
  void OnTestProgramStart(const testing::UnitTest& all) override {
    if (all.test_to_run_count() > 1)
      std::puts("Each test expects a process of its own, as ./test gives it: here one may disturb the next.");
  }

  void OnTestStart(const testing::TestInfo&) override { Log::Clear(), expected.clear(), allowed.clear(); }

  void OnTestEnd(const testing::TestInfo&) override {
    auto missing = expected;
    for (auto& line : Log::Lines()) {
      if (line.severity == Severity::Info) continue;
      auto contains = [&](const std::string& part) {
        return line.text.find(part) != std::string::npos || Log::TextOf(line).find(part) != std::string::npos;
      };
      // One line may meet several expected parts, and one expected part may cover many lines.
      std::erase_if(missing, contains);
      if (std::none_of(expected.begin(), expected.end(), contains) &&
          std::none_of(allowed.begin(), allowed.end(), contains))
        ADD_FAILURE() << "unexpected log line: [" << line.tag << "] " << line.text << " @ " << line.object;
    }
    for (auto& part : missing) ADD_FAILURE() << "no log line has: " << part;
  }
};

}  // namespace

// The listeners of gtest take ownership, so nothing here deletes the watcher.
void WatchLog() { testing::UnitTest::GetInstance()->listeners().Append(new LogWatcher); }

void ExpectLog(const std::string& part) { expected.push_back(part); }
void AllowLog(const std::string& part) { allowed.push_back(part); }

uint64_t WantedSeed(uint64_t otherwise) {
  auto wanted = std::getenv("SEED");
  return wanted ? std::strtoull(wanted, nullptr, 10) : otherwise;
}

const std::string& TemporaryFolder() {
  static const std::string folder = [] {
    std::string name = (std::filesystem::temp_directory_path() / "game-test-XXXXXX").string();
    // mkdtemp writes the chosen name over the six X in place, so it needs a string of its own that
    // can be changed.
    if (!mkdtemp(name.data())) std::abort();
    return name;
  }();
  return folder;
}

void SavePicture(const std::string& name, RenderTexture& picture) {
  auto folder = std::getenv("PICTURES");
  // Without PICTURES in the environment nothing is saved, and that is no failure.
  if (!folder) return;
  Files::MakeFolder(folder);
  EXPECT_TRUE(Screen::SavePicture(picture, std::string(folder) + "/" + name + ".png"));
}
void SavePicture(const std::string& name) { SavePicture(name, *Painter::ScreenTexture()); }
