#pragma once
#include "engine/core/List.hpp"

// Taps or swipes. Those that come while something still moves wait for their turn; whoever holds them looks in every
// frame:
//   while (!isMoving && !taps.empty()) Choose(taps.TakeNext());
template <class T>
struct TouchQueue : engine::List<T> {
  T TakeNext() {
    T next = std::move(this->front());
    this->RemoveAt(0);
    return next;
  }
};
