#pragma once
#include "engine/draw/Sprite.hpp"
#include "engine/scene/Component.hpp"
#include "game/foundation/Module.hpp"

namespace Core::Models {

// The games that are promoted. Catalogue and remote data name them by these texts.
enum class CrossPromoGameType : int32_t {
  None = 0,
  K1 = 1,
  K2 = 2,
  K3 = 3,
  RZ = 4,
  TQ = 5,
  VX = 6,
  PY = 7,
  GH = 8,
  WU = 9
};

enum class PromoSize : int32_t { Mini = 0, Medium = 1, Large = 2 };

// One way to show a game, as templates in three sizes. Any of them may be missing.
struct CrossPromoInfo {
  std::string Key;  // also tells the tracker what was tapped
  Ref<Sprite> CrossPromoImage;
  Ref<SceneObject> Large, Half, Mini;
  const Ref<SceneObject>& Template(PromoSize size) const;
  // How the tracker names several that were shown together.
  static std::string SortKeysAndConcat(const List<CrossPromoInfo>& promoInfos);
};

struct CrossPromoGameConfig {
  std::string Name, Code = "K1";
  List<CrossPromoInfo> DataSet;
  List<std::string> availablePromoIds;  // empty: all may be shown

  void AvailablePromoCodesConfig(const std::string& codes) { availablePromoIds = SplitEntries(codes, ","); }
  // So many different ones, or as many as there are; none: logged.
  List<CrossPromoInfo> GetRandomPromo(PromoSize size, int count) const;
  // Takes the place of the one that is there. False: everything stays as it is.
  bool TryInstantiate(PromoSize size, Ref<SceneObject> root, Ref<SceneObject>& instantiated,
                      CrossPromoInfo& info) const;
  bool TryInstantiateMini(Ref<SceneObject> root, Ref<SceneObject>& instantiated, CrossPromoInfo& info) const {
    return TryInstantiate(PromoSize::Mini, root, instantiated, info);
  }
  // A different one below each root, as far as there are so many.
  bool TryInstantiate(PromoSize size, const List<Ref<SceneObject>>& roots, List<Ref<SceneObject>>& instantiated,
                      List<CrossPromoInfo>& infos) const;
  bool TryInstantiateMedium(const List<Ref<SceneObject>>& roots, List<Ref<SceneObject>>& instantiated,
                            List<CrossPromoInfo>& infos) const {
    return TryInstantiate(PromoSize::Medium, roots, instantiated, infos);
  }

 private:
  List<CrossPromoInfo> Candidates(PromoSize size, const List<std::string>& keys) const;
};

// The catalogue of promotable games: it decides which codes count.
class CrossPromoConfig : public Shared {
 public:
  static Ref<CrossPromoConfig> Instance() {
    return PellucorGames::Jorbitt::ConfigUtility::LoadConfig<CrossPromoConfig>();
  }

  int DefaultGameIndex = 0;  // the game asks the remote data for it
  List<CrossPromoGameConfig> Games;
  std::string CrossPromoJson;  // a note for who fills the catalogue

  // The first one for an unknown code.
  const CrossPromoGameConfig& GetGame(const std::string& code) const;
  bool ValidateGameCode(const std::string& code) const { return Find(code); }

 private:
  const CrossPromoGameConfig* Find(const std::string& code) const;

  COMPONENT(CrossPromoConfig, Shared)
};

// Marks the templates by which games are promoted.
class CrossPromoController : public Component {
  COMPONENT(CrossPromoController, Component)
};

}  // namespace Core::Models
