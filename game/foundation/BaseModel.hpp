#pragma once
#include "engine/core/Table.hpp"

namespace PellucorGames::WexmoorCore {

// Values by key, with notice of each change: what a screen shows, and the player's profile. Callbacks are live only
// while the model is bound.
class BaseModel : public Shared {
 public:
  // Models declare their keys here. Make them by MakeModel, which calls this once.
  virtual void Initialize() {}

  // A missing key and a value of another type are faults.
  Value Get(const std::string& key) const;
  template <class T>
  T Get(const std::string& key) const {
    return Get(key).Get<T>();
  }
  // Tells nobody when the key is new or the value the same.
  void Set(const std::string& key, const Value& value);

  void Bind();
  void Unbind();

  // The callback takes (init, value); init: its first call, with the present value.
  template <class O, class F>
  void Subscribe(const std::string& key, O owner, F callback) {
    auto member = Find(key, "subscribe");
    if (!member || IsMissing(callback)) return;
    if (isBound) {
      Event<bool, const Value&> first;
      first.Add(owner, callback);
      first.Raise(true, Value(member->value));
    }
    // The first call may have added keys.
    cache[key].bindings.Add(owner, callback);
  }
  template <class O, class F>
  void Unsubscribe(const std::string& key, O owner, F callback) {
    if (auto member = Find(key, "unsubscribe"); member && !IsMissing(callback))
      member->bindings.Remove(owner, callback);
  }

 private:
  struct ReactiveMember {
    Value value;
    Event<bool, const Value&> bindings;
    std::shared_ptr<Value> told = std::make_shared<Value>();  // what callbacks are being told
  };
  ReactiveMember* Find(const std::string& key, const char* purpose);
  static void ComplainOfCallback();
  template <class F>
  static bool IsMissing(const F& callback) {
    if constexpr (requires { callback == nullptr; })
      if (callback == nullptr) return ComplainOfCallback(), true;
    return false;
  }

  bool isBound = false;
  OrderedMap<std::string, ReactiveMember> cache;
};

template <class T>
Ref<T> MakeModel() {
  auto model = New<T>();
  model->Initialize();
  return model;
}

}  // namespace PellucorGames::WexmoorCore
