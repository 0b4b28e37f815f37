#pragma once
#include "game/config/CrossPromo.hpp"
#include "game/features/promotion/CrossPromoConfig.hpp"
#include "game/foundation/Singletons.hpp"

namespace Core::Managers {

// Chooses which of the maker's other games to promote, and opens its page.
class CrossPromoManager : public SingletonWrapper<CrossPromoManager> {
 public:
  using Record = Models::CrossPromo::CrossPromo;

  // Also when remote values have come.
  void Initialize(IBaseManagerService* managerService) override;

  const Record& CrossPromo();
  bool IsCrossPromoValid() { return !CrossPromo().Games.empty(); }
  const OrderedMap<int, std::string>& CrossPromoCodeIndex();
  const Models::CrossPromoGameConfig& GetCrossPromoGameConfig(int gameIndex);
  int DefaultGameIndex();
  int ValidateIndex(int gameIndex);
  Models::CrossPromo::OtherGame GetGame(int gameIndex);

  // Pairs of game index and weight.
  void SetCrossPromoRateSettings(const std::string& text);
  const OrderedMap<int, int>& CrossPromoRates() const { return crossPromoRates; }
  int GetPromotedAdIdWithRate(float& ratio);

  // The game's page; the tracker gets the label.
  static void OpenGame(const Models::CrossPromo::OtherGame& game, const std::string& label);
  // Counts the tap, then opens the page. One at a time.
  static void OpenUrl(const std::string& clickUrl, const std::string& impressionUrl);
  // The player is told if there is none yet.
  static void OpenPage(const std::string& address);

 protected:
  void AwaitResult(ResultCallback callback) override { callback(InitializationResult::Initialized); }

 private:
  bool IsAccepted(int gameIndex);
  static Routine SendImpression(std::string clickUrl, std::string impressionUrl);

  std::optional<Record> crossPromo;
  OrderedMap<int, std::string> crossPromoCodeIndex;
  bool hasCodeIndex = false;
  OrderedMap<int, int> crossPromoRates;
  static inline bool _sendImpression = false;

  COMPONENT(CrossPromoManager, SingletonWrapper<CrossPromoManager>)
};

// Promotes games at fixed distances of levels, one after the other.
class CrossPromoTest {
 public:
  bool TryGetCrossPromoIndex(int level, const List<Models::CrossPromo::OtherGame>& games,
                             Models::CrossPromo::OtherGame& game, int& gameIndex);

 private:
  struct StartFinishTest {
    bool IsValid = false;
    int StartIndex = 0, SkipCount = 0, EndIndex = 0;
  };
  static StartFinishTest ReadRange();
};

}  // namespace Core::Managers
