#pragma once
#include <exception>
#include <functional>
#include <string>

#include "engine/core/Log.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/text/Text.hpp"

namespace Core::Utility {

enum class DeviceType : int32_t { Phone = 0, Tablet = 1 };

namespace DetectDevice {
float DeviceDiagonalSizeInInches();  // 0 when the screen's density is unknown
}
namespace DeviceUtil {
DeviceType GetDeviceType();
}

namespace UtilityExtensions {

// Also reported to the crash service.
void LogError(const std::exception& exception, const std::string& sender);
void LogError(const Component& component, const std::exception& exception);

Handle RunWithDelay(std::function<void()> perform, float delay);
Routine C_RunWithDelay(std::function<void()> perform, float delay);
Routine GetRequest(std::string uri);
bool IsHaveInternetConnection();

// A missing sequence or action is logged.
template <class S, class F>
void ForEach(const S* sequence, F action) {
  bool isMissing = !sequence;
  if constexpr (std::is_constructible_v<bool, F>) isMissing |= !action;
  if (isMissing) return LogOf("UtilityExtensions").Error("a missing sequence or action is called for each element");
  for (auto& element : *sequence) action(element);
}

// As the field's own SetText, which knows right-to-left texts; the log tells of these.
void CheckAndFixRTL(Ref<TextGraphic> text, const std::string& value);

}  // namespace UtilityExtensions

namespace Helpers {

template <class F, class... A>
void CallbackWithValue(const F& action, const A&... values) {
  if (action) action(values...);
}
inline void Callback(const std::function<void()>& action) { CallbackWithValue(action); }
double Truncate(double value, int digits);

}  // namespace Helpers

namespace EnumExtensions {

struct Description {
  std::string text;
};
std::string GetDescription(const Type& type, int64_t value);
// The text marked on the value, else its name.
template <class E>
  requires std::is_enum_v<E>
std::string GetDescription(E value) {
  return GetDescription(TypeOf<E>(), static_cast<int64_t>(value));
}

}  // namespace EnumExtensions

namespace C6Extension {

std::string NameAt(const Table* table, std::ptrdiff_t offset, const Type& type);
// The name under which a member is listed; empty for one that is not.
template <class C, class T>
std::string nameof(T C::*member) {
  return NameAt(Table::Of(typeid(C)), std::bit_cast<std::ptrdiff_t>(member), TypeOf<T>());
}

}  // namespace C6Extension

namespace AssetReleaseExtensions {
Handle ReleaseWithDelay(Ref<SceneObject> instance, float releaseDelay);
Handle DisableAndReleaseWithDelay(Ref<SceneObject> instance, float disableDelay, float releaseDelay,
                                  std::function<void()> callback = nullptr);
}  // namespace AssetReleaseExtensions

namespace TransformExtensions {
// Below the parent, depth first; inactive ones too.
List<Ref<SceneObject>> FindObjectsWithTag(Ref<SceneObject> parent, const std::string& tag);
}  // namespace TransformExtensions

namespace UiRectExtensions {
// The pivot stays where it is.
inline void SetHeight(Ref<SceneObject> rect, float height) { rect->SetHeight(height); }
}  // namespace UiRectExtensions

}  // namespace Core::Utility
