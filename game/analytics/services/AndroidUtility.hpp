#pragma once
#include <cstdint>
#include <string>

namespace PellucorGames::NimbrelModule::Services {

// As Android numbers them.
enum class PackageSource : int32_t {
  PackageSourceUnspecified = 0,
  PackageSourceOther = 1,
  PackageSourceStore = 2,
  PackageSourceLocalFile = 3,
  PackageSourceDownloadedFile = 4
};

struct InstallSourceInfo {
  std::string InitiatingPackageName, InstallingPackageName, OriginatingPackageName;
  Services::PackageSource PackageSource = Services::PackageSource::PackageSourceUnspecified;
};

namespace AndroidUtility {
// From where the game came onto the phone, as far as its system knows. May throw.
InstallSourceInfo GetInstallSourceInformation();
}  // namespace AndroidUtility

}  // namespace PellucorGames::NimbrelModule::Services
