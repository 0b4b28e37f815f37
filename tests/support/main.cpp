#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/app/AppInfo.hpp"
#include "engine/app/Screen.hpp"
#include "engine/data/Random.hpp"
#include "engine/time/Date.hpp"
#include "tests/support/Test.hpp"

#if __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>
#endif

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  WatchLog();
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
