#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/List.hpp"

namespace PellucorGames::DataUsageConsentModule {

// A set of the small numbers by which vendors and purposes are known.
class IdSet {
 public:
  bool Contains(int id) const {
    return id >= 0 && static_cast<size_t>(id) < flags.size() && flags[static_cast<size_t>(id)];
  }
  void Add(int first, int last);
  List<int> Ids() const;

 private:
  std::vector<bool> flags;
};

// What the player allows, by the published consent-string format, version 2.
struct TcfConsents {
  IdSet PurposeConsents, PurposeLegitimateInterests, VendorConsents, VendorLegitimateInterests;

  // Throws BadFormat for anything that is cut or malformed.
  static TcfConsents Decode(std::string_view tcString);
};

// The additional-consent format: "2~1.35~dv.9.21" has the version, the granted and the disclosed providers.
struct AdditionalConsents {
  std::string version;
  List<uint64_t> granted;
  List<std::string> consentedIds, disclosedIds;

  // False if the text has another form.
  static bool TryParse(const std::string& acString, AdditionalConsents& result);
};

}  // namespace PellucorGames::DataUsageConsentModule
