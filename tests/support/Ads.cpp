/*
 * Brings up the ad modules for tests that run without the whole game, and then plays the viewer
 * who watches or closes ads. Begin makes the modules the ads depend on ready, registers the
 * mediation service and initializes Zandor. What was shown is read back from the calls MaxSdk has
 * recorded, so no state is kept here.
 */
#include "tests/support/Ads.hpp"

#include "game/ads/core/AdsManager.hpp"
#include "game/ads/mediation/ApplovinMediationService.hpp"
#include "game/config/Faldren.hpp"
#include "game/consent/DataUsageConsentManager.hpp"
#include "game/foundation/InternetConnectionManager.hpp"
#include "game/player/Tolvink.hpp"
#include "tests/support/Game.hpp"

using namespace PellucorGames;
using Core::Managers::AdsManager;

namespace {

// In seconds, a little more than the 5.1 with which the SDK's own test earns a reward.
constexpr float LongestAd = 5.2f;

// Stands for a start that is none of the test's business.
template <class M>
void SetReady(M& module) {
  // A module that is ready already keeps its state, so Begin does not announce it a second time.
  if (!module.Ready()) module.SetState(Jorbitt::InitializationResult::Initialized);
}

ServiceCall LastShow() {
  auto& calls = MaxSdk::Instance().Calls();
  // Searched from the newest call backwards; other operations recorded since the last Show are
  // passed over.
  auto last = std::find_if(calls.rbegin(), calls.rend(), [](auto& call) { return call.operation == "Show"; });
  return last == calls.rend() ? throw InvalidOperation("no ad was shown") : *last;
}

}  // namespace

void Ads::Begin(ZandorModule::MediationService& service) {
  AllowLog("ConsentMap is null");
  AllowLog("No save file found");
  Jorbitt::InternetConnectionManager::Inject();
  SetReady(DataUsageConsentModule::DataUsageConsentManager::Instance());
  SetReady(FaldrenModule::Faldren::Instance());
  SetReady(TolvinkModule::Tolvink::Instance());
  service.RegisterToModule();
  ZandorModule::Zandor::Instance().Initialize();
}

void Ads::Begin() {
  Begin(ZandorModule::Services::Applovin::ApplovinMediationService::Instance());
  EXPECT_TRUE(Game::PlayUntil([] { return AdsManager::IsAdReady("REWARDED") && AdsManager::IsAdReady("INTER"); }));
}

// The indices follow the arguments of Show: kind, unit, placement.
AdKind Ads::LastKind() { return LastShow().arguments[0].Get<AdKind>(); }
std::string Ads::LastPlacement() { return LastShow().arguments[2].ToText(); }

bool Ads::AreShowing() { return MaxSdk::Instance().IsShowing(); }

void Ads::Watch(bool toTheEnd) {
  ASSERT_TRUE(Game::PlayUntil(AreShowing, 5));
  if (toTheEnd) Engine::Run(LongestAd);
  finger.Tap("TestAd/CloseButton");
}

void Ads::Close() {
  if (!AreShowing()) return;
  // An ad that can be closed already is not waited for; any other is first played to its end.
  if (!IsInSight("TestAd/CloseButton")) Engine::Run(LongestAd);
  finger.Tap("TestAd/CloseButton");
  Engine::Step();
}

void Ads::End() { MaxSdk::Instance().mode = ServiceMode::Offline; }
