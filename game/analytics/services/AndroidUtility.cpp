/*
 * Asks Android's package manager which packages brought the game onto the phone, reading only what
 * the system's API level offers.
 */
#include "game/analytics/services/AndroidUtility.hpp"

#include "services/android/PackageManager.hpp"

namespace PellucorGames::NimbrelModule::Services {

ENUMERATION(PackageSource, PackageSourceUnspecified, PackageSourceOther, PackageSourceStore, PackageSourceLocalFile,
            PackageSourceDownloadedFile)

InstallSourceInfo AndroidUtility::GetInstallSourceInformation() {
  constexpr int FirstWithSourceInfo = 30, FirstWithPackageSource = 33;
  auto& packages = PackageManager::Instance();
  InstallSourceInfo info;
  info.InstallingPackageName = packages.InstallerPackageName();
  // Level 29 yields the installer alone, level 31 all three names, and level 33 the package source
  // too. Fields not read keep their defaults.
  if (packages.ApiLevel() < FirstWithSourceInfo) return info;
  info.InitiatingPackageName = packages.InitiatingPackageName();
  info.OriginatingPackageName = packages.OriginatingPackageName();
  if (packages.ApiLevel() >= FirstWithPackageSource)
    info.PackageSource = static_cast<PackageSource>(packages.PackageSource());
  return info;
}

}  // namespace PellucorGames::NimbrelModule::Services
