#pragma once
#include <map>

#include "game/ads/core/AdRecords.hpp"

namespace Core::Managers {

enum class FirstEcpmVariantType : int32_t { DISABLED = 0, FIRST_SESSION = 1, EVERY_SESSION = 2 };
enum class CapDelayOverrideType : int32_t { NONE = 0, COUNTRY_BASED = 1, ENGAGEMENT = 2, ECPM = 3 };

// Finds from remote texts how often a player like this one gets interstitials: by what the first one paid, else by
// country and reached level. After watched videos it grants a rest of its own.
class SegmentedCapDelayHelper : public Shared {
 public:
  float LastEcpmValueUsed = 0;  // cents per thousand impressions

  // Reads the texts once remote values have come. What is asked earlier waits for that.
  void Initialize();
  void CheckCountrySegmentedCapDelay(const std::string& countryCode);
  void CheckEngagedLevelCap(int reachedLevelNo);
  void CheckEngagedRvCap(int displayedRvCount);

 private:
  void Import();
  void ImportLevelCaps(const std::string& text);
  void ImportRewardedCaps(const std::string& text);
  void ImportEcpm(int variant, const std::string& bounds, const std::string& delays, const std::string& caps);
  void WhenImported(std::function<void()> check);

  void OnInterstitialLoaded(const Ref<PellucorGames::ZandorModule::AdDTO>& ad);
  void ApplyEcpm(float ecpm);
  void ApplyCountry(const std::string& countryCode);
  void ApplyLevel(int reachedLevelNo);
  // A cap or delay that is not wanted is -1.
  void Override(CapDelayOverrideType type, int cap, int delay, const std::string& name);

  std::map<int, int> levelCaps;  // by the level from which they hold
  List<int> rewardedCaps;        // by the number of watched videos
  List<int> ecpmBounds, ecpmDelays, ecpmCaps;
  FirstEcpmVariantType ecpmVariant = FirstEcpmVariantType::DISABLED;
  int listening = 0;
  bool isImported = false;
  List<std::function<void()>> checks;
};

}  // namespace Core::Managers
