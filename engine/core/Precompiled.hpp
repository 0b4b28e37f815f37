#pragma once
// What nearly every file includes: the compiler reads it once for all. A change here, or in a header named here, builds
// everything again, so only what seldom changes belongs here. Files include what they use all the same.
#include <algorithm>
#include <cmath>
#include <filesystem>
#include <map>
#include <optional>
#include <set>

#include "engine/scene/Component.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/time/Time.hpp"
