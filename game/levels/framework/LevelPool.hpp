#pragma once
#include <map>

#include "engine/scene/SceneObject.hpp"

namespace Core::Managers {

// Loads the content of levels ahead of play, keeps it by level key and releases it. A question's content lies in an
// asset whose address is the question's id.
class LevelPool : public Shared {
 public:
  LevelPool();

  static inline Event<const std::string&> OnLevelLoaded;
  // The question that a key got first stays its own.
  OrderedMap<std::string, std::string> LevelQuestion;

  void LoadLevel(const std::string& levelName, const std::string& questionName, std::function<void()> onFail,
                 bool ignoreCaching = false);
  // Also while it still loads; then there is no instance yet.
  bool IsCached(const std::string& levelName, Ref<SceneObject>& levelInstance) const;
  void RemoveLevel(const std::string& levelName);
  void RemoveExcept(const std::string& levelKey);
  void RemoveAll() { RemoveExcept(""); }

 private:
  // A load that is no longer wanted releases what it got.
  struct Entry {
    Ref<SceneObject> instance;
    int ticket = 0;
  };
  struct Load {
    std::string key, question;
    int ticket = 0;
    std::function<void()> onFail;
  };
  bool IsWanted(const Load& load) const;
  void Begin(const Load& load);
  void LoadQuestion(const Load& load, int retryCount);
  void OnMade(const Load& load, int retryCount, Ref<SceneObject> instance);
  void Retry(const Load& load, int retryCount);
  void ReleaseLevel(Ref<SceneObject> instance);

  OrderedMap<std::string, Entry> cache;
  std::map<std::string, Ref<SceneObject>> unremoveableLevelCache;  // by question
  int lastTicket = 0;
};

}  // namespace Core::Managers
