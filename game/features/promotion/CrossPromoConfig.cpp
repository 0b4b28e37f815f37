/*
 * Picks templates at random from a game's data set and puts copies of them below the given roots.
 * Candidates filters by size and by permitted keys, GetRandomPromo draws from what is left, and
 * the two TryInstantiate methods swap the old copies for new ones. The catalogue finds a game by
 * its code and falls back to its first game.
 */
#include "game/features/promotion/CrossPromoConfig.hpp"

#include "engine/data/Random.hpp"

namespace Core::Models {

ENUMERATION(CrossPromoGameType, None, K1, K2, K3, RZ, TQ, VX, PY, GH, WU)
ENUMERATION(PromoSize, Mini, Medium, Large)
RECORD(CrossPromoInfo, Key, CrossPromoImage, Large, Half, Mini)
RECORD(CrossPromoGameConfig, Name, Code, DataSet, availablePromoIds)
FIELDS(CrossPromoConfig, DefaultGameIndex, Games, CrossPromoJson)
FIELDS(CrossPromoController)

const Ref<SceneObject>& CrossPromoInfo::Template(PromoSize size) const {
  return size == PromoSize::Mini ? Mini : size == PromoSize::Medium ? Half : Large;
}

std::string CrossPromoInfo::SortKeysAndConcat(const List<CrossPromoInfo>& promoInfos) {
  List<std::string> keys;
  for (auto& info : promoInfos) keys.push_back(info.Key);
  // The infos arrive in random order; sorting gives the same set the same label, so "b", "a" and
  // "a", "b" both become "a-b".
  std::sort(keys.begin(), keys.end());
  return Join(keys, "-");
}

List<CrossPromoInfo> CrossPromoGameConfig::Candidates(PromoSize size, const List<std::string>& keys) const {
  List<CrossPromoInfo> result;
  for (auto& info : DataSet)
    if (info.Template(size) && (keys.empty() || keys.Contains(info.Key))) result.push_back(info);
  return result;
}

List<CrossPromoInfo> CrossPromoGameConfig::GetRandomPromo(PromoSize size, int count) const {
  auto candidates = Candidates(size, availablePromoIds);
  // When no permitted key has a template of this size, the restriction is dropped, so that
  // something can still be shown.
  if (candidates.empty()) candidates = Candidates(size, {});
  if (candidates.empty()) LogOf("CrossPromo").Error("No " + EnumName(size) + " Promo Whatsoever");
  List<CrossPromoInfo> result;
  while (result.Count() < count && !candidates.empty()) {
    int index = Random::Below(candidates.Count());
    result.push_back(candidates[index]);
    // A drawn candidate is removed, so none comes twice, and a count above the number of
    // candidates simply ends the loop early.
    candidates.RemoveAt(index);
  }
  return result;
}

bool CrossPromoGameConfig::TryInstantiate(PromoSize size, Ref<SceneObject> root, Ref<SceneObject>& instantiated,
                                          CrossPromoInfo& info) const {
  auto picked = GetRandomPromo(size, 1);
  if (picked.empty()) return false;
  info = picked[0];
  // The old copy goes only after a new one has been picked, so a failed pick leaves the place
  // filled.
  if (instantiated) Destroy(instantiated);
  instantiated = Copy(info.Template(size), root);
  return true;
}

bool CrossPromoGameConfig::TryInstantiate(PromoSize size, const List<Ref<SceneObject>>& roots,
                                          List<Ref<SceneObject>>& instantiated, List<CrossPromoInfo>& infos) const {
  // The infos are replaced even when nothing is found; BigCrossPromoController reads the empty
  // list as having no game.
  infos = GetRandomPromo(size, roots.Count());
  if (infos.empty()) return false;
  for (auto& old : instantiated) Destroy(old);
  instantiated.clear();
  // At most roots.Count() infos were asked for, so roots[i] exists. With fewer infos, the last
  // roots stay empty.
  for (int i = 0; i < infos.Count(); ++i) instantiated.push_back(Copy(infos[i].Template(size), roots[i]));
  return true;
}

const CrossPromoGameConfig* CrossPromoConfig::Find(const std::string& code) const {
  for (auto& game : Games)
    if (game.Code == code) return &game;
  return nullptr;
}

const CrossPromoGameConfig& CrossPromoConfig::GetGame(const std::string& code) const {
  // Static, because a reference to it is returned when the catalogue has no games.
  static const CrossPromoGameConfig none;
  auto found = Find(code);
  return found ? *found : Games.empty() ? none : Games[0];
}

}  // namespace Core::Models
