/*
 * Answers the ad optimizer's calls after a short delay with made-up values that follow from a
 * request counter, so the same order of calls gives the same insights.
 */
#include "services/nefta/Nefta.hpp"

Nefta& Nefta::Instance() {
  static auto& nefta = *new Nefta;
  return nefta;
}

void Nefta::Start(const std::string& appId, std::function<void(std::optional<NeftaConfiguration>)> onReady) {
  Record("Start", appId);
  Answer(
      [this, onReady] {
        if (Fails()) return onReady(std::nullopt);
        // Set before the callback, so that Nuid() already holds it there.
        nuid = "stand-in";
        onReady(NeftaConfiguration{nuid, false});
      },
      0.2f);
}

// Every fifth time it has nothing to say.
void Nefta::GetInsights(InsightMask mask, const std::optional<NeftaInsight>& previous,
                        std::function<void(std::optional<NeftaInsight>)> answer) {
  Record("GetInsights", static_cast<int>(mask), previous.has_value());
  Answer(
      [this, answer] {
        constexpr int Steps = 3;
        // Counted when the answer is due, and also when it fails. Requests 1 to 4 give floors of
        // 0.02, 0.03, 0.01 and 0.02 dollars; the fifth gives none.
        int request = ++requests;
        if (Fails() || request % 5 == 0) return answer(std::nullopt);
        answer(NeftaInsight{0.01 * (1 + request % Steps), "", request, request, request});
      },
      0.5f);
}
