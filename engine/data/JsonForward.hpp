#pragma once
#include <nlohmann/json_fwd.hpp>

namespace engine {

// Free documents. Members keep their order. This header names them, Json.hpp defines them.
using Json = nlohmann::ordered_json;

}  // namespace engine
