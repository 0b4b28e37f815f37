/*
 * Loads level instances by key, holds them inactive until they are shown, and releases them.
 * LoadLevel enters a key with a fresh ticket, checks the question and passes it to LoadQuestion;
 * OnMade stores the result and raises OnLevelLoaded, or Retry tries again. Between these steps the
 * entry may be removed or loaded anew, so each late result is checked against the ticket by
 * IsWanted. LevelQuestion outlives the entries, so a key keeps its question when it is loaded
 * again.
 */
#include "game/levels/framework/LevelPool.hpp"

#include "engine/assets/Assets.hpp"
#include "engine/data/Format.hpp"
#include "engine/scene/Layers.hpp"
#include "game/levels/framework/Tags.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::Managers {

namespace {

// Counted from 0, so there are up to eight attempts with seven pauses, 3.5 seconds of waiting in
// all. The fault is reported once, at the fourth failure.
constexpr int ReportedTry = 3, LastTry = 7;
constexpr float SecondsBetweenTries = 0.5f;

// Ids may come from outside, and become names of files.
bool IsQuestionId(const std::string& text) {
  return !text.empty() && std::all_of(text.begin(), text.end(), [](unsigned char c) {
    return c < 128 && (std::isalnum(c) || c == '_' || c == '-');
  });
}

std::string FailureOf(const std::string& key, const std::string& question, int retryCount) {
  return Format("{0} failed to load for {1} and {2} for {3} times..", "levelInstance", key, question, retryCount);
}

}  // namespace

// These are used again and again: their first instance stays for the run.
LevelPool::LevelPool() : unremoveableLevelCache{{"505", nullptr}, {"509", nullptr}, {"182", nullptr}} {}

void LevelPool::LoadLevel(const std::string& key, const std::string& question, std::function<void()> onFail,
                          bool ignoreCaching) {
  LogOf(*this).Debug("Loading " + question + " for Level " + key);
  if (cache.Has(key) && !ignoreCaching) return LogOf(*this).Error("Level is already being loaded.");
  Load load{key, question, ++lastTicket, std::move(onFail)};
  // Only the ticket changes. With ignoreCaching an older instance stays in the entry until OnMade
  // replaces and releases it.
  cache[key].ticket = load.ticket;
  // A known question wins over the one passed in and skips the search, having passed it before.
  if (auto known = LevelQuestion.Find(key)) {
    load.question = *known;
    return Begin(load);
  }
  Assets::Locate(question, [self = Ref<LevelPool>(this), load](List<std::string> places) {
    if (!self->IsWanted(load)) return;
    if (!places.empty() && IsQuestionId(load.question)) {
      self->LevelQuestion.Set(load.key, load.question);
      return self->Begin(load);
    }
    LogOf("LevelPool").Error(load.question + " not found, loading next level");
    if (load.onFail) load.onFail();
  });
}

// If key "7" is removed under ticket 3 and loaded again under ticket 4, the late result of 3 finds
// its entry but not its ticket, and is dropped.
bool LevelPool::IsWanted(const Load& load) const {
  auto entry = cache.Find(load.key);
  return entry && entry->ticket == load.ticket;
}

// Whoever waits for the level hears of a fault too.
void LevelPool::Begin(const Load& load) {
  if (!Guarded("LevelPool", [&] { LoadQuestion(load, 0); }) && load.onFail) load.onFail();
}

void LevelPool::LoadQuestion(const Load& load, int retryCount) {
  auto kept = unremoveableLevelCache.find(load.question);
  if (kept != unremoveableLevelCache.end() && kept->second)
    return OnMade(load, retryCount, std::exchange(kept->second, nullptr));
  auto screen = UI::UIManager::Instance() ? UI::UIManager::Instance()->GameScreen() : nullptr;
  Assets::Make(
      load.question, screen ? screen->LevelRoot() : nullptr,
      [self = Ref<LevelPool>(this), load, retryCount](Ref<SceneObject> made) { self->OnMade(load, retryCount, made); });
}

void LevelPool::OnMade(const Load& load, int retryCount, Ref<SceneObject> instance) {
  // Nobody holds an unwanted instance, so it is released here.
  if (!IsWanted(load)) return ReleaseLevel(instance);
  if (!instance) return Retry(load, retryCount);
  instance->layer = Layers::Number(Layer::Questions);
  instance->SetActive(false);
  if (retryCount > 0)
    LogFault(MissingReference(Format("{0} came null for {1} and {2} for {3} times, but loaded..", "levelInstance",
                                     load.key, load.question, retryCount)),
             "LevelPool");
  LogOf(*this).Info("Loaded " + load.question + " for Level " + load.key);
  // Stored before the event is raised, because listeners fetch it through IsCached.
  ReleaseLevel(std::exchange(cache[load.key].instance, instance));
  OnLevelLoaded.Raise(load.key);
}

void LevelPool::Retry(const Load& load, int retryCount) {
  if (retryCount == ReportedTry)
    LogFault(MissingReference(FailureOf(load.key, load.question, retryCount)), "LevelPool");
  if (retryCount >= LastTry) {
    LogOf("LevelManager").Error(FailureOf(load.key, load.question, retryCount));
    if (load.onFail) load.onFail();
    return;
  }
  Later(this, SecondsBetweenTries, [this, load, retryCount] {
    // The level may have been removed during the pause.
    if (IsWanted(load)) LoadQuestion(load, retryCount + 1);
  });
}

// True means that an entry exists; the instance is still null while it loads, so callers must
// check both.
bool LevelPool::IsCached(const std::string& key, Ref<SceneObject>& instance) const {
  auto entry = key.empty() ? nullptr : cache.Find(key);
  instance = entry ? entry->instance : nullptr;
  return entry;
}

void LevelPool::RemoveLevel(const std::string& key) {
  auto entry = cache.Find(key);
  if (!entry) return LogOf(*this).Info("Level " + key + " already removed.");
  // Taken out first, since the entry is gone after Remove.
  auto instance = entry->instance;
  LogOf(*this).Info("Level " + key + " unloaded.");
  cache.Remove(key);
  if (!instance) return;
  instance->SetActive(false);
  auto kept = unremoveableLevelCache.find(LevelQuestion.Get(key, ""));
  // An instance goes back to its slot only if the question has one and it is empty; a second copy
  // of "505" is released.
  if (kept == unremoveableLevelCache.end() || kept->second) ReleaseLevel(instance);
  else kept->second = instance;
}

void LevelPool::RemoveExcept(const std::string& kept) {
  // Keys are gathered first because RemoveLevel changes the cache being walked.
  List<std::string> keys;
  for (auto& [key, entry] : cache)
    if (key != kept) keys.push_back(key);
  for (auto& key : keys) RemoveLevel(key);
}

void LevelPool::ReleaseLevel(Ref<SceneObject> instance) {
  if (!instance) return;
  // A fault is logged and goes no further, so RemoveExcept can still remove the remaining levels.
  try {
    LogOf(*this).Info("Unloaded " + instance->name);
    instance->SetActive(false);
    if (!Assets::Release(instance)) Destroy(instance);
  } catch (const std::exception& fault) {
    LogOf(*this).Error("There has been a problem releasing addressable: " + std::string(fault.what()));
  }
}

}  // namespace Core::Managers
