#include "engine/core/Thing.hpp"

#include "engine/core/MainThread.hpp"

namespace engine {
namespace {

std::atomic<int64_t> lastSerial{0}, count{0};

struct Forever : Shared {};

Ref<Thing> MakeForever() {
  auto owner = New<Forever>();
  owner->life->Hold();
  return owner;
}

}  // namespace

const Ref<Thing> NoOwner = MakeForever();

Thing::Thing() : life(new Life) {
  life->thing = this;
  life->serial = ++lastSerial;
  ++count;
}

Thing::~Thing() {
  --count;
  life->isGone = true;
  life->thing = nullptr;
  life->isShared = false;  // what still refers to it keeps only this record
  life->Drop();
}

int64_t Thing::Count() { return count; }

void Life::End() {
  if (!isShared) {
    delete this;
    return;
  }
  // The maker's again, until the thing is gone: references made while it ends must not end it twice, but may stay.
  references = 1;
  if (MainThread::IsCurrent()) delete thing;
  else MainThread::Post([this] { Drop(); });
}

void Life::Unpin() {
  if (--pins == 0) delete thing;
}

void ThrowMissing(const Life* life, const std::type_info& wanted) {
  throw MissingReference("a reference to a " + NameOf(wanted) + " is read " +
                         (life ? "after that was destroyed" : "that was never set"));
}

void EndThing(Thing* thing) {
  thing->life->isGone = true;
  thing->life->Unpin();
}

Pin::Pin(const Thing* thing) : life(thing ? thing->life : nullptr) {
  if (life) life->Hold(), ++life->pins;
}

Pin::Pin(const Pin& other) : life(other.life) {
  if (life) life->Hold(), ++life->pins;
}

Pin::~Pin() {
  if (!life) return;
  life->Unpin();
  life->Drop();
}

}  // namespace engine
