/*
 * Turns the two stored consent texts into sets that can be asked for an id. The TC string is read
 * as a stream of bits whose position lives in Bits, so its fields must be read in the order in
 * which they stand. The AC string is merely split at its separators. A malformed TC string throws,
 * a malformed AC string returns false.
 */
#include "game/consent/ConsentStrings.hpp"

#include <algorithm>

#include "engine/data/Format.hpp"

namespace PellucorGames::DataUsageConsentModule {

void IdSet::Add(int first, int last) {
  // Both ends belong to the range, hence the extra place: Add(3, 5) on an empty set makes six
  // flags and sets 3, 4 and 5. The set grows but never shrinks.
  if (flags.size() <= static_cast<size_t>(last)) flags.resize(static_cast<size_t>(last) + 1);
  std::fill(flags.begin() + first, flags.begin() + last + 1, true);
}

List<int> IdSet::Ids() const {
  List<int> ids;
  for (size_t i = 0; i < flags.size(); ++i)
    if (flags[i]) ids.push_back(static_cast<int>(i));
  return ids;
}

namespace {

constexpr int PurposeCount = 24, VersionBits = 6, FirstPurposeBit = 152, FirstVendorBit = 213;

// Web-safe Base64 without padding, read bit by bit, the highest first.
class Bits {
 public:
  explicit Bits(std::string_view text) : text(text) {}

  int Read(int count) {
    int number = 0;
    // Earlier bits move up as later ones arrive: 1, 0, 1 goes through 1 and 2 to 5.
    for (; count > 0; --count) number = number << 1 | Next();
    return number;
  }
  void SkipTo(size_t bit) { place = bit; }

 private:
  int Next() {
    if (place / 6 >= text.size()) throw BadFormat("the consent string ends too early");
    // Each letter holds six bits. Place 152 is in letter 25 with remainder 2, so bit 3 of that
    // letter's value is taken.
    int value = ValueOf(text[place / 6]), bit = 5 - static_cast<int>(place % 6);
    ++place;
    return value >> bit & 1;
  }
  static int ValueOf(char letter) {
    if (letter >= 'A' && letter <= 'Z') return letter - 'A';
    if (letter >= 'a' && letter <= 'z') return letter - 'a' + 26;
    if (letter >= '0' && letter <= '9') return letter - '0' + 52;
    if (letter == '-') return 62;
    if (letter == '_') return 63;
    throw BadFormat("the consent string has a letter that is none of its own");
  }

  std::string_view text;
  size_t place = 0;
};

IdSet ReadFlags(Bits& bits, int count) {
  IdSet ids;
  // Ids count from 1, so the first bit belongs to id 1.
  for (int id = 1; id <= count; ++id)
    if (bits.Read(1)) ids.Add(id, id);
  return ids;
}

IdSet ReadVendors(Bits& bits) {
  int largest = bits.Read(16);
  // The bit after the largest id picks the form: one flag for each id, or a list of single ids and
  // ranges.
  if (!bits.Read(1)) return ReadFlags(bits, largest);
  IdSet ids;
  for (int entries = bits.Read(12); entries > 0; --entries) {
    bool isRange = bits.Read(1);
    int first = bits.Read(16), last = isRange ? bits.Read(16) : first;
    // Add doesn't check its range, so a reversed or oversized one must stop here. As the largest
    // id has 16 bits, a set stays within 65536 flags.
    if (first < 1 || last < first || last > largest) throw BadFormat("the consent string names vendors that cannot be");
    ids.Add(first, last);
  }
  return ids;
}

}  // namespace

TcfConsents TcfConsents::Decode(std::string_view tcString) {
  // Only the part before the first dot is decoded; a text without a dot is taken whole.
  Bits bits(tcString.substr(0, tcString.find('.')));
  if (bits.Read(VersionBits) != 2) throw BadFormat("the consent string has another version");
  // The two runs of 24 flags fill bits 152 to 199. Bits 200 to 212 are then skipped.
  bits.SkipTo(FirstPurposeBit);
  TcfConsents result;
  result.PurposeConsents = ReadFlags(bits, PurposeCount);
  result.PurposeLegitimateInterests = ReadFlags(bits, PurposeCount);
  bits.SkipTo(FirstVendorBit);
  // The first vendor section varies in length, so the second can be found only by reading the
  // first to its end.
  result.VendorConsents = ReadVendors(bits);
  result.VendorLegitimateInterests = ReadVendors(bits);
  return result;
}

bool AdditionalConsents::TryParse(const std::string& acString, AdditionalConsents& result) {
  constexpr const char* DisclosedMark = "dv.";
  auto parts = Split(acString, "~");
  // Three parts are version, granted and disclosed; two parts lack the granted ones. For any other
  // count the result stays untouched.
  if (parts.Count() < 2 || parts.Count() > 3) return false;
  result = {};
  result.version = parts[0];
  bool hasGranted = parts.Count() == 3;
  if (hasGranted) result.consentedIds = Split(parts[1], ".");
  auto& disclosed = parts[hasGranted ? 2 : 1];
  // The mark is cut off: "dv.9.21" leaves "9.21" and gives 9 and 21. In the two-part form the list
  // is taken only if it has the mark.
  if (disclosed.size() >= 3 && (hasGranted || disclosed.starts_with(DisclosedMark)))
    result.disclosedIds = Split(disclosed.substr(3), ".");
  for (auto& id : result.consentedIds) {
    uint64_t number = 0;
    // Duplicates and entries that aren't numbers are dropped here, while consentedIds keeps the
    // texts as they came.
    if (ParseUInt64(id, number) && !result.granted.Contains(number)) result.granted.push_back(number);
  }
  return true;
}

}  // namespace PellucorGames::DataUsageConsentModule
