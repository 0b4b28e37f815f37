#pragma once
#include <string>

#include "engine/core/Table.hpp"

// Which of the maker's other games are promoted.
namespace Core::Models::CrossPromo {

enum class PromoGameType : int32_t {
  None = 0,
  Kelvora1 = 1,
  Kelvora2 = 2,
  Kelvora3 = 3,
  Sarnix = 4,
  Pendry = 5,
  Tavisk = 6,
  Bellweft = 7
};

namespace PromoGameTypeExtensions {
std::string ToKey(PromoGameType type);  // empty for none
PromoGameType GetId(const std::string& code);
}  // namespace PromoGameTypeExtensions

struct PromoImages {
  std::string Name;
};

struct OtherGame {
  std::string Name, Link, Impression;
  List<PromoImages> LargeImages, MediumImages, SmallImages;  // obsolete
};

struct PromoRow {
  int Level = 0, GameIndex = 0;
};

struct CrossPromo {
  int DefaultGameIndex = 0;
  List<PromoRow> Row;
  List<OtherGame> Games;
};

}  // namespace Core::Models::CrossPromo
