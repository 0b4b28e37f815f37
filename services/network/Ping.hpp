#pragma once
#include <string>

#include "engine/core/Thing.hpp"

// One ping of an address, looked at until it is done. The stand-in answers after 30 ms, or fails when offline.
class Ping : public Shared {
 public:
  explicit Ping(const std::string& address);
  bool IsDone() const;
  int Time() const { return time; }  // milliseconds; negative: it failed

  static inline int answerTime = 30;

 private:
  double begun;
  int time;
};
