#pragma once
// As engine/core/Precompiled.hpp, for the tests.
#include "engine/core/Precompiled.hpp"
#include "tests/support/Test.hpp"
