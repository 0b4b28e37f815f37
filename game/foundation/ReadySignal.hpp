#pragma once
#include <cstdio>
#include <exception>
#include <functional>
#include <tuple>
#include <utility>
#include <vector>

namespace Core::Utility {

// Says once that something has happened, and with which value. Who comes later is told at once.
template <class... T>
class ReadySignal {
 public:
  using Callback = std::function<void(const T&...)>;

  bool IsReady() const { return _isReady; }
  void WhenReady(Callback callback) {
    if (!callback) return;
    if (_isReady) std::apply(callback, _value);
    else _onReady.push_back(std::move(callback));
  }
  void MarkReady(T... value) {
    if (_isReady) return;
    _isReady = true;
    _value = {std::move(value)...};
    // Taken out first: nobody is called twice.
    for (auto& callback : std::exchange(_onReady, {})) Call(callback);
  }
  // Those who wait are forgotten.
  void Reset() { _isReady = false, _onReady.clear(); }

 private:
  // A failure does not stop the others.
  void Call(const Callback& callback) const {
    try {
      std::apply(callback, _value);
    } catch (const std::exception& fault) {
      std::printf("%s threw: %s\n", sizeof...(T) ? "Signal<T>" : "Signal", fault.what());
    }
  }

  bool _isReady = false;
  std::tuple<T...> _value;
  std::vector<Callback> _onReady;
};

}  // namespace Core::Utility
