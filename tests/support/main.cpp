#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/app/AppInfo.hpp"
#include "engine/app/Screen.hpp"
#include "engine/core/Log.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Random.hpp"
#include "engine/time/Date.hpp"
#include "tests/support/Test.hpp"

#if __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>
#endif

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
        return (line.text + " @ " + line.object).find(part) != std::string::npos;
      };
      std::erase_if(missing, contains);
      if (std::none_of(expected.begin(), expected.end(), contains) &&
          std::none_of(allowed.begin(), allowed.end(), contains))
        ADD_FAILURE() << "unexpected log line: [" << line.tag << "] " << line.text << " @ " << line.object;
    }
    for (auto& part : missing) ADD_FAILURE() << "no log line has: " << part;
  }
};

}  // namespace

void ExpectLog(const std::string& part) { expected.push_back(part); }
void AllowLog(const std::string& part) { allowed.push_back(part); }

uint64_t WantedSeed(uint64_t otherwise) {
  auto wanted = std::getenv("SEED");
  return wanted ? std::strtoull(wanted, nullptr, 10) : otherwise;
}

const std::string& TemporaryFolder() {
  static const std::string folder = [] {
    std::string name = (std::filesystem::temp_directory_path() / "game-test-XXXXXX").string();
    if (!mkdtemp(name.data())) std::abort();
    return name;
  }();
  return folder;
}

void SavePicture(const std::string& name, RenderTexture& picture) {
  auto folder = std::getenv("PICTURES");
  if (!folder) return;
  Files::MakeFolder(folder);
  EXPECT_TRUE(Screen::SavePicture(picture, std::string(folder) + "/" + name + ".png"));
}
void SavePicture(const std::string& name) { SavePicture(name, *Painter::ScreenTexture()); }

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  testing::UnitTest::GetInstance()->listeners().Append(new LogWatcher);
  auto owner = getpid();
  Clock::Step(0);  // from here on time passes by frames alone
  if (auto phone = std::getenv("SCREEN")) std::sscanf(phone, "%dx%d", &Screen::width, &Screen::height);
  Random::Seed(WantedSeed(1));
  Date::SetUtcNow(Date::Of(2026, 5, 4, 12, 0, 0, DateKind::Utc));
  AppInfo::Read(TemporaryFolder() + "/data");
  int result = RUN_ALL_TESTS();
  std::error_code ignored;
  if (getpid() == owner) std::filesystem::remove_all(TemporaryFolder(), ignored);
  std::fflush(nullptr);
#if __has_feature(address_sanitizer)
  __lsan_do_leak_check();
#endif
  // Workers may still be under way, also in that folder; nothing is taken from under them.
  std::_Exit(result);
}
