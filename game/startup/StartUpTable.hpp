#pragma once
#include "engine/app/Engine.hpp"

// What starts before, with and after the first scene, in this order.
const StartUp& StartUpTable();
