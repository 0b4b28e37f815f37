/*
 * Converts between values and the text in the panel's rows, and offers the remote values as such
 * rows. Typed and Next look at the row's present value first, because its type decides the type of
 * the result. A remote row reads from the loaded configuration, but a change goes into the saved
 * overrides and reaches that configuration at once only if Orvane's settings say so.
 */
#include "game/debug/DebugValues.hpp"

#include "game/config/Faldren.hpp"
#include "game/debug/Orvane.hpp"

using namespace PellucorGames::OrvaneModule;
using Models::RemoteAddress;
using PellucorGames::FaldrenModule::Faldren;

namespace {

double NumberOf(const Value& value) {
  return value.Is<int>()     ? value.Get<int>()
         : value.Is<float>() ? static_cast<double>(value.Get<float>())
                             : value.Get<double>();
}

Value NumberLike(const Value& value, double number) {
  auto within = [number]<class T>(T) {
    // Limited to the type's range first, since casting a double that doesn't fit is undefined. For
    // an int the fraction is cut off: 2.9 becomes 2.
    return static_cast<T>(std::clamp(number, static_cast<double>(std::numeric_limits<T>::lowest()),
                                     static_cast<double>(std::numeric_limits<T>::max())));
  };
  return value.Is<int>() ? Value(within(int())) : value.Is<float>() ? Value(within(float())) : Value(number);
}

Ref<Shared> ConfigOf(const RemoteAddress& address) {
  for (auto& config : Faldren::ConfigList())
    if (config->TypeName() == address.ConfigName) return config;
  return nullptr;
}

List<RemoteAddress> Addresses() {
  auto all = OrvaneUtility::GetAllRemoteConfigs();
  for (auto& address : all)
    for (auto& first : Orvane::Config()->RemoteOverrides)
      if (first.ConfigName == address.ConfigName && first.FieldName == address.FieldName)
        address.Prioritize = first.Prioritize;
  return all;
}

void Override(const RemoteAddress& address, const Value& value) {
  auto& overrides = Orvane::Registry().FaldrenOverrides;
  // The earlier override of the same field goes first, so that each field has at most one and the
  // last entry is the new one.
  std::erase_if(overrides,
                [&](auto& old) { return old.ConfigName == address.ConfigName && old.FieldName == address.FieldName; });
  overrides.push_back({address.ConfigName, address.FieldName, value});
  Orvane::Save();
  if (Orvane::Config()->SetOverrideImmediately) OrvaneUtility::OverrideConfigs({overrides.back()});
}

}  // namespace

namespace DebugValues {

std::string Words(const std::string& name) {
  // Also answers for places outside the name: at 0, i - 1 wraps round to a huge number and counts
  // as no capital.
  auto isCapital = [&](size_t i) { return i < name.size() && std::isupper(static_cast<unsigned char>(name[i])); };
  std::string words;
  for (size_t i = 0; i < name.size(); ++i) {
    bool isDigit = std::isdigit(static_cast<unsigned char>(name[i]));
    // A run of capitals stays together up to the one that starts the next word: "HTTPServer2"
    // becomes "HTTP Server 2", and "PlayerID" becomes "Player ID".
    bool begins = i > 0 && name[i - 1] != ' ' && name[i] != ' ' &&
                  ((isCapital(i) && (!isCapital(i - 1) || (i + 1 < name.size() && !isCapital(i + 1)))) ||
                   (isDigit && !std::isdigit(static_cast<unsigned char>(name[i - 1]))));
    if (begins) words += ' ';
    bool isWord = isCapital(i) && !isCapital(i + 1) && !isCapital(i - 1);
    words += i > 0 && isWord ? static_cast<char>(std::tolower(name[i])) : name[i];
  }
  if (!words.empty()) words[0] = static_cast<char>(std::toupper(words[0]));
  return words;
}

Value Typed(const DebugRow& row, const std::string& text) {
  auto present = row.getter();
  if (!row.choices.empty()) return row.choices.Contains(text) ? Value(text) : Value();
  if (present.IsAbsent() || present.Is<std::string>()) return text;
  double number = 0;
  if (!ParseDouble(text, number) || !std::isfinite(number)) return {};
  // A number out of bounds is accepted and moved to the nearest one: 150 with a high of 100 gives
  // 100.
  return NumberLike(present, std::clamp(number, row.low, row.high));
}

Value Next(const DebugRow& row, int direction) {
  auto present = row.getter();
  if (row.choices.empty())
    return NumberLike(present, std::clamp(NumberOf(present) + direction * row.step, row.low, row.high));
  int count = row.choices.Count();
  // Adding count keeps the remainder from being negative: with three choices, a step back from
  // index 0 gives (0 - 1 + 3) % 3 = 2, the last one.
  return row.choices[(row.choices.IndexOf(present.Get<std::string>()) + direction + count) % count];
}

List<std::string> Categories() {
  List<std::string> categories;
  for (auto& address : Addresses())
    if (!categories.Contains(address.Category())) categories.push_back(address.Category());
  // What testers have chosen comes first.
  if (categories.Remove(RemoteAddress::TEST_CATEGORY_NAME))
    categories.insert(categories.begin(), RemoteAddress::TEST_CATEGORY_NAME);
  return categories;
}

List<DebugRow> Rows(const std::string& category) {
  List<DebugRow> rows;
  for (auto& address : Addresses()) {
    if (address.Category() != category) continue;
    // The address was made from this same list by the same type name, so a configuration is found.
    auto config = ConfigOf(address);
    auto& field = FieldOf(*config, address.FieldName);
    rows.push_back({address.FieldName, [config, &field] { return Read(*config, field); },
                    [address](const Value& value) { Override(address, value); }, nullptr});
  }
  return rows;
}

void ForgetOverrides() {
  // Only the registry is emptied. What was already written into the loaded configurations stays
  // there while the game runs.
  Orvane::ResetRegistry();
  LogOf("Orvane").Info("The remote values hold again from the next start on.");
}

}  // namespace DebugValues
