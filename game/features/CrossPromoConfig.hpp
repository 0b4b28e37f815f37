#pragma once
#include "engine/scene/Component.hpp"
#include "game/foundation/Module.hpp"

namespace Core::Models {

enum class PromoSize : int32_t { Mini = 0, Medium = 1, Large = 2 };

// One way to show a game, as templates in three sizes. Any of them may be missing.
struct CrossPromoInfo {
  std::string Key;  // also tells the tracker what was tapped
  Ref<SceneObject> Large, Half, Mini;
  const Ref<SceneObject>& Template(PromoSize size) const;
  // How the tracker names several that were shown together.
  static std::string SortKeysAndConcat(const List<CrossPromoInfo>& promoInfos);
};

struct CrossPromoGameConfig {
  std::string Name, Code;
  List<CrossPromoInfo> DataSet;
  List<std::string> availablePromoIds;  // empty: all may be shown

  // So many different ones, or as many as there are; none: logged.
  List<CrossPromoInfo> GetRandomPromo(PromoSize size, int count) const;
  // Takes the place of the one that is there. False: everything stays as it is.
  bool TryInstantiateMini(Ref<SceneObject> root, Ref<SceneObject>& instantiated, CrossPromoInfo& info) const;
  // A different one below each root, as far as there are so many.
  bool TryInstantiateMedium(const List<Ref<SceneObject>>& roots, List<Ref<SceneObject>>& instantiated,
                            List<CrossPromoInfo>& infos) const;

 private:
  List<CrossPromoInfo> Candidates(PromoSize size, const List<std::string>& keys) const;
};

// The catalogue of promotable games: it decides which codes count.
class CrossPromoConfig : public Shared {
 public:
  static Ref<CrossPromoConfig> Instance() {
    return PellucorGames::Jorbitt::ConfigUtility::LoadConfig<CrossPromoConfig>();
  }

  List<CrossPromoGameConfig> Games;

  // The first one for an unknown code.
  const CrossPromoGameConfig& GetGame(const std::string& code) const;
  bool ValidateGameCode(const std::string& code) const { return Find(code); }

 private:
  const CrossPromoGameConfig* Find(const std::string& code) const;

  COMPONENT(CrossPromoConfig, Shared)
};

}  // namespace Core::Models
