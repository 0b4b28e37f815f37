#pragma once
// clang-format off: dense tables and requires clauses read worse its way
#include <stdexcept>
#include <string>

// What engine and game throw. The guard around every call into game code logs them and ends that call alone.
namespace engine {

struct Fault : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct MissingArgument : Fault {
  using Fault::Fault;
};
struct InvalidArgument : Fault {
  using Fault::Fault;
};
struct InvalidOperation : Fault {
  using Fault::Fault;
};
struct NotSupported : Fault {
  using Fault::Fault;
};
struct OutOfRange : Fault {
  using Fault::Fault;
};
struct MissingKey : Fault {
  using Fault::Fault;
};
struct FailedCast : Fault {
  using Fault::Fault;
};
struct MissingReference : Fault {
  using Fault::Fault;
};
struct MissingFile : Fault {
  using Fault::Fault;
};
struct BadFormat : Fault {
  using Fault::Fault;
};

}  // namespace engine

using namespace engine;
