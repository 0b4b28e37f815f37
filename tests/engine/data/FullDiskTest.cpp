/*
 * Simulates a full disk through the process's file size limit and checks that a failed save leaves
 * the old file whole, leaves no partial file behind, and is repeated until there is room.
 */
#include <sys/resource.h>

#include <csignal>
#include <filesystem>

#include "engine/data/Files.hpp"
#include "engine/data/Preferences.hpp"
#include "tests/support/Test.hpp"

namespace {

// No file may grow beyond so many bytes, as on a disk without room.
void LimitFiles(rlim_t bytes) {
  rlimit limit{};
  getrlimit(RLIMIT_FSIZE, &limit);
  // The hard limit is written back unchanged, so a later call can raise the soft one again.
  limit.rlim_cur = bytes;
  setrlimit(RLIMIT_FSIZE, &limit);
}

TEST(Preferences, AFullDiskKeepsTheOldFileAndIsTriedAgain) {
  std::signal(SIGXFSZ, SIG_IGN);
  auto file = TemporaryFolder() + "/full.json";
  Preferences::Open(file);
  Preferences::SetText("progress", "old");
  Preferences::Save();
  auto old = Files::Read(file);

  ExpectLog("cannot write");
  Preferences::SetText("progress", std::string(5000, 'n'));
  LimitFiles(1000);
  Preferences::Save();
  EXPECT_EQ(Files::Read(file), old);
  for (auto& entry : std::filesystem::directory_iterator(TemporaryFolder()))
    EXPECT_NE(entry.path().extension(), ".new") << "left over";
  Engine::Run(5);
  EXPECT_EQ(Log::Lines().size(), 1u);  // one line, not one a second
  LimitFiles(RLIM_INFINITY);
  // Nothing is set or saved anew, so the waiting change must be retried within this time.
  Engine::Run(1.1f);
  EXPECT_NE(Files::Read(file).find("nnn"), std::string::npos);
}

}  // namespace
