#pragma once
#include "engine/scene/Scene.hpp"
#include "game/foundation/InitializationResult.hpp"

namespace PellucorGames::Jorbitt {

// A plain object with exactly one instance for the run.
template <class T>
class Singleton : public Shared {
 public:
  static T& Instance() {
    static const Ref<T> instance = New<T>();
    return *instance;
  }
};

// Reports once how its start ended.
template <class T>
class AsyncSingleton : public Singleton<T>, public IAsyncInitialize {
 public:
  static bool IsReady() { return isReady; }
  Subject<InitializationResult>& State() { return state; }

  void Initialize() {
    OnInitialize([this](InitializationResult result) { SetState(result); });
  }
  void WhenReady(ResultCallback callback) override {
    if (isReady) return callback(state.Value());
    stateEvent.Add(NoOwner, callback);
  }
  // Only the first report counts.
  void SetState(InitializationResult result) {
    if (std::exchange(isReady, true)) return;
    state.SetValue(result);
    stateEvent.RaiseGuarded(state.Value());
    stateEvent.RemoveAll();
  }

 protected:
  virtual void OnInitialize(ResultCallback setResult) = 0;

 private:
  static inline bool isReady = false;
  // Until something is reported, only IsReady tells that nothing was.
  Subject<InitializationResult> state{InitializationResult::FailedToInitialize};
  Event<InitializationResult> stateEvent;
};

// A component with exactly one instance for the run: the one in the scene, or one made when it is first asked for.
template <class T>
class SingletonBehaviour : public Component {
 public:
  // None only if it is asked for the first time after the end has begun.
  static Ref<T> Instance() {
    if (!std::exchange(isResolved, true)) Resolve();
    return instance;
  }

  void OnAppQuit() override { isShuttingDown = true; }
  void OnDestroyed() override { isShuttingDown = true; }

 private:
  static void Resolve() {
    auto name = Table::Of(typeid(T))->name;
    if (isShuttingDown) return LogOf("Singleton").Warn(name + " has already destroyed, returning null.");
    if ((instance = FindFirst<T>())) return;
    auto object = NewObject("[" + name + "]", nullptr);
    Scenes::KeepAcrossScenes(object);
    // Its first hook may ask for the instance already.
    object->SetActive(false);
    instance = object->template Add<T>();
    object->SetActive(true);
  }

  static inline Ref<T> instance;
  static inline bool isResolved = false, isShuttingDown = false;

  COMPONENT(SingletonBehaviour, Component)
};
template <class T>
void SingletonBehaviour<T>::Describe(Table& table) {
  MEMBERS()
}

// The same, reporting how its start ended. Later reports are stored, but told only to subscribers of the state.
template <class T>
class AsyncSingletonBehaviour : public SingletonBehaviour<T>, public IAsyncInitialize {
 public:
  static bool IsReady() { return isReady; }
  Subject<InitializationResult>& State() { return state; }

  void Initialize() {
    Ref<AsyncSingletonBehaviour> self(this);
    OnInitialize([self](InitializationResult result) { self->SetState(result); });
  }
  void WhenReady(ResultCallback callback) override {
    if (isReady) return callback(state.Value());
    stateEvent.Add(NoOwner, callback);
  }
  void WhenInitialized(std::function<void()> callback) { When(InitializationResult::Initialized, std::move(callback)); }
  void WhenFailedToInitialize(std::function<void()> callback) {
    When(InitializationResult::FailedToInitialize, std::move(callback));
  }
  void SetState(InitializationResult result) {
    bool isFirst = !std::exchange(isReady, true);
    state.SetValue(result);
    if (!isFirst) return;
    stateEvent.RaiseGuarded(state.Value());
    stateEvent.RemoveAll();
  }

 protected:
  virtual void OnInitialize(ResultCallback setResult) = 0;

 private:
  void When(InitializationResult wanted, std::function<void()> callback) {
    if (isReady && state.Value() == wanted) return callback();
    stateEvent.Add(NoOwner, [wanted, callback](InitializationResult result) {
      if (result == wanted) callback();
    });
  }

  static inline bool isReady = false;
  Subject<InitializationResult> state{InitializationResult::FailedToInitialize};
  Event<InitializationResult> stateEvent;

  COMPONENT(AsyncSingletonBehaviour, SingletonBehaviour<T>)
};
template <class T>
void AsyncSingletonBehaviour<T>::Describe(Table& table) {
  MEMBERS()
}

}  // namespace PellucorGames::Jorbitt

namespace Core::Managers {

using PellucorGames::Jorbitt::InitializationResult;
using PellucorGames::Jorbitt::ResultCallback;

// Passed to each manager's start by the application manager.
struct IBaseManagerService {
  virtual ~IBaseManagerService() = default;
};

// Base of the game's managers.
template <class T>
class SingletonWrapper : public PellucorGames::Jorbitt::SingletonBehaviour<T> {
 public:
  virtual void Initialize(IBaseManagerService* managerService) = 0;
  // The callback takes the result, or nothing: then it is never called after a failure.
  template <class F>
  void WhenReady(F callback) {
    if constexpr (std::is_invocable_v<F, InitializationResult>) AwaitResult(std::move(callback));
    else
      AwaitResult([callback](InitializationResult result) {
        if (result == InitializationResult::Initialized) callback();
      });
  }

 protected:
  // Answers at once when the manager is ready, else later.
  virtual void AwaitResult(ResultCallback callback) = 0;

  COMPONENT(SingletonWrapper, PellucorGames::Jorbitt::SingletonBehaviour<T>)
};
template <class T>
void SingletonWrapper<T>::Describe(Table& table) {
  MEMBERS()
}

}  // namespace Core::Managers
