/*
 * Helpers for the device kind, error reports, delayed work, enum and member names and objects made
 * by the loader. Delayed work runs in routines, and the caller gets a handle. Since an object can
 * vanish during a wait, the release routine tests it again after each one.
 */
#include "game/foundation/UtilityExtensions.hpp"

#include <cmath>

#include "engine/app/Screen.hpp"
#include "engine/assets/Assets.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"
#include "game/foundation/glimmet/Glimmet.hpp"
#include "services/firebase/Crashlytics.hpp"
#include "services/http/Http.hpp"
#include "services/network/Reachability.hpp"

namespace Core::Utility {

using PellucorGames::GlimmetModule::Glimmet;

ENUMERATION(DeviceType, Phone, Tablet)

namespace {

constexpr float SmallestTablet = 6.5f;  // inches

}  // namespace

float DetectDevice::DeviceDiagonalSizeInInches() {
  // Zero stands for an unknown size and keeps GetDeviceType from choosing a tablet.
  if (Screen::dpi <= 0) return 0;
  return std::hypot(static_cast<float>(Screen::width), static_cast<float>(Screen::height)) / Screen::dpi;
}

// A screen of unknown density says nothing about its size: most are phones.
DeviceType DeviceUtil::GetDeviceType() {
  int longer = std::max(Screen::width, Screen::height), shorter = std::min(Screen::width, Screen::height);
  // The whole-number division asks whether the longer side is less than twice the shorter. 1080 x
  // 2400 at 400 dpi measures about 6.58 inches, yet 2400 / 1080 is 2, so it is a phone.
  bool isTablet = shorter > 0 && DetectDevice::DeviceDiagonalSizeInInches() > SmallestTablet && longer / shorter < 2;
  return isTablet ? DeviceType::Tablet : DeviceType::Phone;
}

void UtilityExtensions::LogError(const std::exception& exception, const std::string& sender) {
  Crashlytics::Instance().LogException(exception);
  LogFault(exception);
  LogOf("Game").Error("<KELVORA>" + sender + ": " + exception.what());
}
void UtilityExtensions::LogError(const Component& component, const std::exception& exception) {
  LogError(exception, component.TypeName());
}

// The function is taken by value, as the routine outlives its caller.
Routine UtilityExtensions::C_RunWithDelay(std::function<void()> perform, float delay) {
  co_await Seconds{delay};
  if (perform) perform();
}

Handle UtilityExtensions::RunWithDelay(std::function<void()> perform, float delay) {
  return PellucorGames::Jorbitt::RoutineExtensions::Start(C_RunWithDelay(std::move(perform), delay));
}

// Nobody needs the answer.
Routine UtilityExtensions::GetRequest(std::string uri) {
  try {
    co_await Http::Instance().Get(uri);
  } catch (const std::exception&) {
  }
}

bool UtilityExtensions::IsHaveInternetConnection() {
  return Network::PlatformReachability() != Reachability::NotReachable;
}

void UtilityExtensions::CheckAndFixRTL(Ref<TextGraphic> text, const std::string& value) {
  if (!text) return LogOf("Game").Error("there is no field for the text \"" + value + "\"");
  text->SetText(value);
  if (text->rightToLeft) LogOf("Glimmet").Debug("Fixing Text for " + Glimmet::ActiveLanguageCode);
}

double Helpers::Truncate(double value, int digits) {
  // Cuts towards zero: -1.27 with one digit goes over -12.7 and -12 to -1.2.
  double p = std::pow(10.0, digits);
  return std::trunc(value * p) / p;
}

std::string EnumExtensions::GetDescription(const Type& type, int64_t value) {
  auto table = type.FindTable();
  // A missing table, value or description each leads to the plain name of the value.
  auto member = table ? table->FindValue(value) : nullptr;
  auto description = member ? member->Mark<Description>() : nullptr;
  return description ? description->text : EnumName(type, value);
}

// The offset alone is not enough: a nested object and its own first field can start at the same
// place, so the type must match too. Without a match the name is empty.
std::string C6Extension::NameAt(const Table* table, std::ptrdiff_t offset, const Type& type) {
  if (table)
    for (auto& member : table->members)
      if (member.IsStored() && member.offset == offset && member.type == &type) return member.name;
  return {};
}

namespace {

// A negative disableDelay skips the disabling and the callback. The release delay counts from the
// disabling: 1 and 2 seconds release after 3.
Routine Release(Ref<SceneObject> instance, float disableDelay, float releaseDelay, std::function<void()> callback) {
  if (disableDelay >= 0) {
    co_await Seconds{disableDelay};
    // If the object went away meanwhile, the callback is not called either.
    if (!instance) co_return;
    instance->SetActive(false);
    if (callback) callback();
  }
  co_await Seconds{releaseDelay};
  if (instance && !Assets::Release(instance))
    LogOf("Game").Error("There has been a problem releasing addressable: " + instance->name +
                        " was not made by the loader");
}

}  // namespace

Handle AssetReleaseExtensions::ReleaseWithDelay(Ref<SceneObject> instance, float releaseDelay) {
  if (!instance) return {};
  return Routines::Start(Release(instance, -1, releaseDelay, nullptr));
}

Handle AssetReleaseExtensions::DisableAndReleaseWithDelay(Ref<SceneObject> instance, float disableDelay,
                                                          float releaseDelay, std::function<void()> callback) {
  if (!instance) return {};
  // The lower bound keeps a negative delay from being read as the mark for release only.
  return Routines::Start(Release(instance, std::max(0.0f, disableDelay), releaseDelay, std::move(callback)));
}

List<Ref<SceneObject>> TransformExtensions::FindObjectsWithTag(Ref<SceneObject> parent, const std::string& tag) {
  List<Ref<SceneObject>> found;
  for (auto child : parent->Children()) {
    // A child comes before its own descendants; the parent itself is not tested.
    if (child->tag == tag) found.push_back(child);
    for (auto& inner : FindObjectsWithTag(child, tag)) found.push_back(inner);
  }
  return found;
}

}  // namespace Core::Utility
