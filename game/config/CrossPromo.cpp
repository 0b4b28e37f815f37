/*
 * Translates between promoted games and their short codes through one fixed table, read forwards
 * by GetId and searched backwards by ToKey.
 */
#include "game/config/CrossPromo.hpp"

namespace Core::Models::CrossPromo {

ENUMERATION(PromoGameType, None, Kelvora1, Kelvora2, Kelvora3, Sarnix, Pendry, Tavisk, Bellweft)
RECORD(PromoImages, Name)
RECORD(OtherGame, Name, Link, Impression, LargeImages, MediumImages, SmallImages)
RECORD(PromoRow, Level, GameIndex)
RECORD(CrossPromo, DefaultGameIndex, Row, Games)

namespace {
// Each code and each game stands here once, so SX gives Sarnix and Sarnix gives SX again. None has
// no code: ToKey returns an empty text for it, and GetId returns None for an unknown code.
const OrderedMap<std::string, PromoGameType> codes{{"K1", PromoGameType::Kelvora1}, {"K2", PromoGameType::Kelvora2},
                                                   {"K3", PromoGameType::Kelvora3}, {"SX", PromoGameType::Sarnix},
                                                   {"PY", PromoGameType::Pendry},   {"TK", PromoGameType::Tavisk},
                                                   {"BW", PromoGameType::Bellweft}};
}

std::string PromoGameTypeExtensions::ToKey(PromoGameType type) {
  for (auto& [code, game] : codes)
    if (game == type) return code;
  return "";
}

PromoGameType PromoGameTypeExtensions::GetId(const std::string& code) { return codes.Get(code, PromoGameType::None); }

}  // namespace Core::Models::CrossPromo
