/*
 * Gives out the build's outside addresses and makes tracker links from them; both token methods
 * join an address and a token and leave the label to GetLink.
 */
#include "game/config/GameSettings.hpp"

#include "engine/data/Format.hpp"
#include "game/foundation/Module.hpp"

namespace Core {

FIELDS(GameSettings, TrackerClickAddress, TrackerImpressionAddress, SocialNetworkPage, StoreDetailsPage)

const GameSettings& GameSettings::Get() {
  // Stands in when no asset loads; being static, it outlives the reference handed out.
  static const auto none = New<GameSettings>();
  auto settings = PellucorGames::Jorbitt::ConfigUtility::LoadConfig<GameSettings>();
  return settings ? *settings : *none;
}

std::string TrackerLinks::GetLinkByToken(const std::string& token, const std::string& customParameter) {
  return GetLink(GameSettings::Get().TrackerClickAddress + "/" + token, customParameter);
}
std::string TrackerLinks::GetImpressionByToken(const std::string& token, const std::string& customParameter) {
  return GetLink(GameSettings::Get().TrackerImpressionAddress + "/impression/" + token, customParameter);
}
// A link ending in /abc with the parameter x becomes /abc?label=x; an empty parameter leaves it
// unchanged.
std::string TrackerLinks::GetLink(const std::string& link, const std::string& customParameter) {
  return customParameter.empty() ? link : link + Format("?label={0}", customParameter);
}

}  // namespace Core
