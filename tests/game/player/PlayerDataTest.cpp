/*
 * Checks three things other code leans on at the start: what is known about the session and the
 * version, the inventory with its limits, and a signal that calls its listeners when something is
 * ready. Runs that follow each other share what was saved but not the memory, so each has to
 * initialize again.
 */
#include "engine/app/AppInfo.hpp"
#include "game/foundation/ReadySignal.hpp"
#include "game/player/PlayerData.hpp"
#include "game/player/Tolvink.hpp"
#include "tests/support/Game.hpp"

using namespace Core::Managers;
using namespace PellucorGames;
using Startup::PlayerDataManager;
using TolvinkModule::Tolvink;
namespace PlayerData = Startup::PlayerData;

namespace {

// What the player-data step decides, run by run on one phone.
TEST(PlayerData, SessionsAndVersions) {
  struct Case {
    const char* version;
    bool isFirst, isUpdated;
    const char* previous;
  };
  // Versions are compared by number, so 1.10 is newer than 1.2. Going back to 1.9.1 is no update
  // but is remembered; "beta" is not, since 1.9.2 still finds 1.9.1 before it.
  for (auto& one :
       {Case{"1.2", true, false, ""}, Case{"1.2", false, false, ""}, Case{"1.10", false, true, "1.2"},
        Case{"1.9.1", false, false, ""}, Case{"beta", false, false, ""}, Case{"1.9.2", false, true, "1.9.1"}})
    EXPECT_TRUE(Game::Run([&one] {
      AppInfo::facts.version = one.version;
      EXPECT_THROW(PlayerData::FirstSession(), InvalidOperation);
      // Starts as true to show that the failed call sets it to false.
      bool value = true;
      EXPECT_FALSE(PlayerData::TryGetFirstSession(value) || value);
      PlayerDataManager::Instance().Initialize();
      EXPECT_EQ(PlayerData::FirstSession(), one.isFirst) << one.version;
      EXPECT_EQ(PlayerData::IsGameUpdated, one.isUpdated) << one.version;
      EXPECT_EQ(PlayerData::PreviousVersion, one.previous);
      PlayerData::SaveManually();
      Engine::Step();
    }));
}

TEST(Tolvink, HoldsWithinItsLimits) {
  AllowLog("No save file found");
  Tolvink::Config()->itemDatabase.Set("it-cup", TolvinkModule::Item::Create("it-cup", "Cup", 5));
  // Before Initialize nothing is added.
  Tolvink::AddItem("it-cup", 3);
  EXPECT_EQ(Tolvink::GetOwnedQuantity("it-cup"), 0);
  Tolvink::Instance().Initialize();
  std::string told;
  Tolvink::ItemAdded.Add(NoOwner, [&](const std::string&, int count) { told += "+" + std::to_string(count); });
  Tolvink::ItemRemoved.Add(NoOwner, [&](const std::string&, int count) { told += "-" + std::to_string(count); });
  // The cup holds 5: 4 go in, then 1 of 3, then none, and the last call tells nobody.
  for (int quantity : {4, 3, 3}) Tolvink::AddItem("it-cup", quantity);
  EXPECT_TRUE(Tolvink::IsMaxCapacity("it-cup"));
  Tolvink::RemoveItem("it-cup", 7);
  EXPECT_FALSE(Tolvink::HasItem("it-cup"));
  EXPECT_TRUE(Tolvink::TryGetEntry("it-cup"));
  Tolvink::SetOwnedQuantity("it-cup", 2);
  Tolvink::SetOwnedQuantity("it-cup", -3);
  Tolvink::AddItem("nothing", 1);
  EXPECT_EQ(told, "+4+1-5+2-2");
  // The sum would overflow an int; it stops at the largest one.
  Tolvink::AddItem("it-hint", 2000000000);
  Tolvink::AddItem("it-hint", 2000000000);
  EXPECT_EQ(Tolvink::GetOwnedQuantity("it-hint"), 2147483647);
}

TEST(Tolvink, IsThereAgainAtTheNextStart) {
  for (int run = 0; run < 2; ++run)
    EXPECT_TRUE(Game::Run([run] {
      Tolvink::Instance().Initialize();
      EXPECT_EQ(Tolvink::GetOwnedQuantity("it-skip"), 3 * run);
      Tolvink::AddItem("it-skip", 3);
      Engine::Step();
    }));
}

TEST(ReadySignal, CallsEveryoneOnce) {
  Core::Utility::ReadySignal<int> signal;
  std::string told;
  signal.WhenReady([&](int value) { told += "a" + std::to_string(value); });
  // A listener that throws must not keep the next from being called.
  signal.WhenReady([](int) { throw Fault("no"); });
  signal.WhenReady([&](int value) { told += "b" + std::to_string(value); });
  signal.MarkReady(5);
  // The first value stays, so the late listener below gets 5 at once.
  signal.MarkReady(7);
  signal.WhenReady([&](int value) { told += "c" + std::to_string(value); });
  EXPECT_EQ(std::exchange(told, ""), "a5b5c5");
  signal.Reset();
  signal.WhenReady([&](int value) { told += std::to_string(value); });
  // Reset also forgets those still waiting.
  signal.Reset();
  signal.MarkReady(9);
  EXPECT_EQ(told, "");
}

}  // namespace
