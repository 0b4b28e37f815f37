/*
 * Asks for a judgement, through a prompt in the game if the config wants it, and then through the
 * store's review flow. The biased path copies promptPrefab and goes on to the store only after
 * WillRate; the other starts Review at once. Each path ends in onDismiss, also when the prompt is
 * missing or the review fails. The DontAskAgain preference and isReviewing are shared by all
 * requests and turn new ones away.
 */
#include "game/features/appstore/Vossel.hpp"

#include "engine/data/Preferences.hpp"
#include "game/features/appstore/RatingPrompt.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"
#include "services/review/ReviewManager.hpp"

namespace PellucorGames::VosselModule {

using Jorbitt::InitializationResult;
using Views::RatingPromptBase;
using Views::UserResponse;

FIELDS(VosselConfig, enabled, promptPrefab, UseBiasedRequestAndroid, MinimumStarsRequired)

namespace {
constexpr const char* DontAskKey = "DontAskAgain";
}

bool Vossel::DontAskAgain() { return Preferences::GetInt(DontAskKey) != 0; }
void Vossel::SetDontAskAgain(bool on) { Preferences::SetInt(DontAskKey, on ? 1 : 0); }

void Vossel::OnInitialize(Jorbitt::ResultCallback setResult) {
  if (Config()->promptPrefab) return setResult(InitializationResult::Initialized);
  LogOf(*this).Error("PromptPrefab is not set!");
  SetFailureReason(Jorbitt::FailureReason::InvalidConfig);
  setResult(InitializationResult::FailedToInitialize);
}

void Vossel::RequestJudgement(std::function<void()> onDismiss) {
  // From here on onDismiss can be called without a test; calling an empty std::function would
  // throw.
  if (!onDismiss) onDismiss = [] {};
  if (DontAskAgain() || isReviewing) return onDismiss();
  if (Config() && Config()->UseBiasedRequestAndroid) RequestBiasedJudgement(std::move(onDismiss));
  else RequestNonBiasedJudgement(std::move(onDismiss));
}

void Vossel::RequestBiasedJudgement(std::function<void()> onDismiss) {
  auto source = Config()->promptPrefab;
  // Somebody waits for the end: without a prompt the store alone asks.
  if (!source || !source->Get<RatingPromptBase>()) return RequestNonBiasedJudgement(std::move(onDismiss));
  auto object = Copy(source, nullptr);
  // The callback holds object, so that it can destroy the copy itself. The prompt has emptied its
  // own callback by then, so its OnDestroyed sends no second answer.
  object->Get<RatingPromptBase>()->AskForRating([object, onDismiss](UserResponse response) {
    Destroy(object);
    if (response == UserResponse::WillRate) return RequestNonBiasedJudgement(onDismiss);
    onDismiss();
    if (response == UserResponse::DontAskMeAgain) SetDontAskAgain(true);
  });
}

void Vossel::RequestNonBiasedJudgement(std::function<void()> onDismiss) {
  Jorbitt::RoutineExtensions::Start(Review(std::move(onDismiss)));
}

Routine Vossel::Review(std::function<void()> onDismiss) {
  isReviewing = true;
  std::string failure;
  // Exceptions are caught so that the lines below still run. Otherwise isReviewing would stay
  // true, later requests would be turned away, and the caller would wait for onDismiss in vain.
  try {
    auto& client = ReviewManager::Instance();
    auto answer = co_await client.RequestReviewFlow();
    // Launching needs the info of a request that succeeded. Its result replaces the answer, so the
    // next line tests whichever step came last.
    if (answer.error == ReviewErrorCode::NoError) answer = co_await client.LaunchReviewFlow(answer.info);
    if (answer.error != ReviewErrorCode::NoError) failure = EnumName(answer.error);
  } catch (const std::exception& fault) {
    failure = fault.what();
  }
  // Cleared before onDismiss, so that a new request made from inside the callback is not turned
  // away.
  isReviewing = false;
  onDismiss();
  if (!failure.empty()) LogOf("Vossel").Error(failure);
}

void VosselDebugger::InitializeRequiredParameters() {
  ModuleDebugger::InitializeRequiredParameters();
  AddRequiredView("DontAskAgain", [] { return Value(Vossel::DontAskAgain()); });
}

void VosselDebugger::InitializeOptionalParameters() {
  AddOptionalButton("RequestJudgement",
                    [] { Vossel::RequestJudgement([] { LogOf(Module()).Debug("Judgement Dismissed"); }); });
  AddOptionalView("UseBiasedRequest", [] { return Value(ModuleConfig()->UseBiasedRequestAndroid); });
  AddOptionalView("MinimumStarsRequired", [] { return Value(ModuleConfig()->MinimumStarsRequired); });
}

}  // namespace PellucorGames::VosselModule
