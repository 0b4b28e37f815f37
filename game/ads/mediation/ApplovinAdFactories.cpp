/*
 * Keeps the factories of other bidders and asks them for a full-screen ad, the highest priority
 * first. Register fills the list and TryCreate returns the first ad that a factory delivers; on
 * null the service builds its own units. A factory that throws or delivers null only loses its
 * turn.
 */
#include "game/ads/mediation/ApplovinAdFactories.hpp"

#include <algorithm>

#include "engine/data/Format.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

namespace {

// Made at the first call, so a factory may register while other static objects are still being
// built. The list holds plain pointers and deletes none of them.
List<IApplovinFullScreenAdFactory*>& Factories() {
  static List<IApplovinFullScreenAdFactory*> factories;
  return factories;
}

template <class T>
std::string ClassOf(const T& thing) {
  // From a name like A::B::Foo only Foo is left.
  return Split(NameOf(typeid(thing)), "::").back();
}

}  // namespace

void ApplovinAdFactories::Register(IApplovinFullScreenAdFactory* factory) {
  auto& log = LogOf("ZANDOR-APPLOVIN");
  if (!factory) return log.Error("Attempted to register a null ad factory. Ignoring.");
  for (auto other : Factories())
    if (typeid(*other) == typeid(*factory))
      return log.Warn("Ad factory " + ClassOf(*factory) + " is already registered. Ignoring duplicate registration.");
  Factories().push_back(factory);
  log.Info("Registering Ad Factory: " + ClassOf(*factory));
}

// Whatever is wrong with one, there are others, and the format's own units.
Ref<Ad> ApplovinAdFactories::TryCreate(AdKind kind) {
  auto& log = LogOf("Zandor-Applovin");
  auto ordered = Factories();
  // The sort works on a copy and is stable: priorities 5, 9, 5 are asked as 9, then both fives in
  // the order of their registration.
  std::stable_sort(ordered.begin(), ordered.end(), [](auto a, auto b) { return a->Priority() > b->Priority(); });
  for (auto factory : ordered) {
    auto name = ClassOf(*factory);
    try {
      if (!factory->CanCreate(kind)) continue;
      if (auto ad = factory->Create(kind)) {
        log.DebugFormat("Ad factory {0} created {1} for {2}", name, ClassOf(*ad), kind);
        return ad;
      }
      log.WarnFormat("Ad factory {0} accepted {1} but created null. Skipping.", name, kind);
    } catch (const std::exception& fault) {
      log.Error(Format("Ad factory {0} failed for {1}. Falling back. ", name, kind), fault);
    }
  }
  return nullptr;
}

}  // namespace PellucorGames::ZandorModule::Services::Applovin
