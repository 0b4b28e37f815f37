#include "services/adjust/Adjust.hpp"

#include "engine/data/Random.hpp"
#include "services/StandInData.hpp"

Adjust& Adjust::Instance() {
  static auto& adjust = *new Adjust;
  return adjust;
}

void Adjust::GetAdid(std::function<void(const std::string&)> answer) {
  Record("GetAdid");
  if (Fails()) return;
  Answer(
      [answer] {
        auto stored = StandInData::ReadTexts("Adjust");
        if (!stored.Has("id")) stored.Set("id", Random::Guid()), StandInData::WriteTexts("Adjust", stored);
        answer(stored["id"]);
      },
      1);
}
