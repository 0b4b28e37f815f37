/*
 * Checks an event, a user id or a user property against fixed limits, cutting what is too long and
 * leaving out what can't be used. ValidateEvent hands the name to Fitted and each of the first 25
 * parameters to AddParameter, which tests the key, cuts the text and has Typed turn the value into
 * a type the service takes. Each problem runs through Report, so the text a caller finds in its
 * result is the one passed to Crashlytics. The functions share no state of their own.
 */
#include "game/analytics/services/FirebaseAnalyticsValidator.hpp"

#include "services/firebase/Crashlytics.hpp"

namespace PellucorGames::NimbrelModule::Services::FirebaseAnalyticsValidator {

namespace {

constexpr int MostParameters = 25, LongestName = 40, LongestUserId = 256, LongestPropertyName = 24,
              LongestPropertyValue = 36;

// Only three exact keys get more room: a text of length 350 passes whole as page_referer but is
// cut to 300 as page_title and to 100 under an ordinary key.
int LongestValue(const std::string& key) {
  if (key == "page_title") return 300;
  if (key == "page_referer") return 420;
  if (key == "page_location") return 1000;
  return 100;
}

std::string Report(std::string problem) {
  try {
    Crashlytics::Instance().Log("FirebaseAnalyticsValidator: " + problem);
    Crashlytics::Instance().LogException(InvalidArgument(problem));
  } catch (const std::exception&) {
    // Reports are a help, no reason to lose the event.
  }
  return problem;
}

// Cuts a text that is too long and tells so.
template <class F>
std::string Fitted(const std::string& text, int limit, F complain) {
  // The limit itself still fits: an event name of length 40 passes untouched, one of 41 brings a
  // single complaint and is cut to 40.
  if (TextLength(text) <= limit) return text;
  complain();
  return Cut(text, 0, limit);
}

// None: the service has no such type.
std::optional<Value> Typed(const Value& value, const std::string& text) {
  if (value.Is<std::string>()) return text;
  if (value.Is<int32_t>()) return static_cast<int64_t>(value.Get<int32_t>());
  if (value.Is<uint32_t>()) return static_cast<int64_t>(value.Get<uint32_t>());
  if (value.Is<int64_t>() || value.Is<double>()) return value;
  // An unsigned 64-bit number may exceed int64_t, so it goes as a double, which holds each whole
  // number exactly only up to 2^53.
  if (value.Is<uint64_t>()) return static_cast<double>(value.Get<uint64_t>());
  if (value.Is<float>()) return static_cast<double>(value.Get<float>());
  if (value.Is<bool>()) return Value(value.Get<bool>() ? "true" : "false");
  return std::nullopt;
}

void AddParameter(EventValidationResult& result, const std::string& key, const Value& value) {
  auto complain = [&](std::string problem) { result.Errors.push_back(Report(std::move(problem))); };
  if (Trim(key).empty()) return complain("Invalid parameter: key is null or empty.");
  if (TextLength(key) > LongestName)
    return complain(Format("Parameter name '{0}' too long (> {1}). Dropped.", key, LongestName));
  // Has to stay ahead of the ExactType()->Name() below, which is used without a test for an absent
  // value.
  if (value.IsAbsent()) return complain("Parameter '" + key + "' has null value. Dropped.");
  auto whole = value.ToText();
  if (Trim(whole).empty()) return complain("Parameter '" + key + "' is empty. Dropped.");
  int limit = LongestValue(key);
  auto text = Fitted(whole, limit, [&] {
    complain(Format("Parameter '{0}' value too long (> {1}). It will be truncated.", key, limit));
  });
  auto typed = Typed(value, text);
  if (!typed)
    complain("Parameter '" + key + "' has unsupported type '" + value.ExactType()->Name() + "', converted to string.");
  result.ValidatedParameters.Set(key, typed.value_or(text));
  result.ValidParametersString += "\t[" + key + ": " + whole + "]\n";
}

}  // namespace

EventValidationResult ValidateEvent(const std::string& eventName, const EventParameters& parameters) {
  EventValidationResult result;
  auto complain = [&](std::string problem) { result.Errors.push_back(Report(std::move(problem))); };
  // Without a usable name the parameters are still gone through. Errors also holds mere repairs,
  // so HasErrors alone doesn't tell that an event is unusable.
  if (Trim(eventName).empty()) complain("Event name is null/empty!");
  else
    result.ValidatedEventName = Fitted(eventName, LongestName, [&] {
      complain(Format("Event name \"{0}\" exceeds limit: {1}. Truncating", eventName, LongestName));
    });
  result.ValidParametersString = "Parameters: [\n";
  if (parameters.Count() > MostParameters)
    complain(Format("Parameter list exceeded limit ({0} > {1}). Extra parameters will be dropped.", parameters.Count(),
                    MostParameters));
  // Counts the parameters looked at, not those kept: of 27, the last two are left out even if
  // AddParameter refused one of the first 25.
  int seen = 0;
  for (auto& [key, value] : parameters)
    if (++seen <= MostParameters) AddParameter(result, key, value);
  result.ValidParametersString += "\n]";
  return result;
}

Validated ValidateUserId(const std::string& userId) {
  if (Trim(userId).empty()) return {.error = Report("UserId is null or empty.")};
  // A cut id stays valid and carries an error as well, so callers have to go by isValid, not by an
  // empty error.
  Validated result{.isValid = true};
  result.value = Fitted(userId, LongestUserId, [&] {
    result.error = Report(Format("UserId too long (> {0}). It will be truncated.", LongestUserId));
  });
  return result;
}

Validated ValidateUserProperty(const std::string& name, const std::string& value) {
  if (Trim(name).empty()) return {.error = Report("User property name is null or empty.")};
  if (Trim(value).empty()) return {.error = Report("User property '" + name + "' has null/empty value.")};
  Validated result{.isValid = true};
  result.name = Fitted(name, LongestPropertyName, [&] {
    result.error =
        Report(Format("User property name '{0}' too long (> {1}). It will be truncated.", name, LongestPropertyName));
  });
  // If name and value are both cut, error ends up with the message on the value, though both were
  // reported.
  result.value = Fitted(value, LongestPropertyValue, [&] {
    result.error =
        Report(Format("User property '{0}' value too long (> {1}). It will be truncated.", name, LongestPropertyValue));
  });
  return result;
}

}  // namespace PellucorGames::NimbrelModule::Services::FirebaseAnalyticsValidator
