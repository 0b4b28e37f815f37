#pragma once
#include <functional>

namespace Road {
// By fingers alone, from the present level up to and with the one of this number, whatever the game shows between two.
// The first function may pass a level in another way than by solving it, the second one may answer what is shown
// between two. Gives the number of the one that could not be passed, or 0.
int PlayThrough(int last, const std::function<bool(int levelNo)>& isPassedOtherwise = nullptr,
                const std::function<bool()>& isAnswered = nullptr);
}  // namespace Road
