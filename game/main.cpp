#include "engine/app/Engine.hpp"

int main() { Engine::Run(1); }
