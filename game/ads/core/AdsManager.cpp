#include "game/ads/core/AdsManager.hpp"

namespace Core::Managers {

FIELDS(AdsManager)

void AdsManager::WatchRewarded(std::function<void()>, std::function<void()> onFail, RwType) {
  constexpr float AnswerSeconds = 0.25f;
  if (onFail) LaterScaled(NoOwner, AnswerSeconds, std::move(onFail));
}

}  // namespace Core::Managers
