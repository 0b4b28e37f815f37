/*
 * Tests what events and subjects do when listeners change them in the middle of a call: by adding,
 * by removing, by writing a new value or by ending the subject itself. Listeners that must not be
 * called contain ADD_FAILURE, so a wrong call fails the test.
 */
#include "engine/core/Table.hpp"
#include "tests/support/Test.hpp"

namespace {

struct Counter : Shared {
  void Count() { ++calls; }
  int calls = 0;
};

// Removing the wrong one of two functions would go unnoticed.
template <class F>
concept CanBeRemoved = requires(Event<> event, F operation) {
  event.Remove(NoOwner, operation);
};
static_assert(CanBeRemoved<void (*)()> && !CanBeRemoved<std::function<void()>>);

TEST(Events, RememberWhatTheirListenersRemember) {
  Event<> event;
  int calls = 0;
  event.Add(NoOwner, [&] { event.Add(NoOwner, [] {}); });
  // The count lives in the listener itself. If a raise called mere copies of the listeners, own
  // would start from 0 each time and calls would stay 1.
  event.Add(NoOwner, [&calls, own = 0]() mutable { calls = ++own; });
  event.Raise();
  event.Raise();
  EXPECT_EQ(calls, 2);
}

TEST(Events, AnOldTokenRemovesNothingElse) {
  auto counter = New<Counter>();
  Event<> button, other;
  Member count{.name = "Count", .role = Role::Operation, .call = [](void* self, const void*) {
                 static_cast<Counter*>(static_cast<Thing*>(self))->Count();
               }};
  button.AddAuthored(std::make_shared<Binding>(Binding{counter, &count, {}}), nullptr);
  auto copy = button;
  int token = copy.Add(NoOwner, [] { ADD_FAILURE(); });
  copy.Remove(token);
  // Removing a second time must not hit the authored listener that came along with the copy.
  copy.Remove(token);
  copy.Raise();
  EXPECT_EQ(counter->calls, 1);

  token = copy.Add(NoOwner, [] { ADD_FAILURE(); });
  other.Add(counter, &Counter::Count);
  // The token belongs to the list that is replaced here, so it must not match the listener moved
  // in. other is empty afterwards, and its raise adds nothing to the 2.
  copy = std::move(other);
  copy.Remove(token);
  copy.Raise();
  other.Raise();
  EXPECT_EQ(counter->calls, 2);
}

TEST(Events, ChangeWhileTheirListenersEnd) {
  struct Guest : Shared {
    explicit Guest(Event<>& event) : event(event), token(event.Add(NoOwner, [] { ADD_FAILURE(); })) {}
    ~Guest() override { event.Remove(token); }
    Event<>& event;
    int token;
  };
  Event<> event;
  auto host = New<Counter>();
  // Each listener owns a guest whose destructor removes another listener from the same event, so
  // the list is changed while its entries are being ended.
  for (int i = 0; i < 5; ++i) event.Add(host, [guest = New<Guest>(event)] {});
  Destroy(host);
  Engine::Step();
  event.Add(NoOwner, [] {});
  event.Raise();
  event.RemoveAll();
  EXPECT_FALSE(event.HasListeners());
}

TEST(Subjects, MayBeWrittenOrEndedByTheirSubscribers) {
  using Names = List<std::string>;
  std::string told;
  auto names = std::make_unique<Subject<Names>>(Names{"Fly", "Bee"});
  // Three names make this subscriber write three times while it still walks row, which must stay
  // readable meanwhile. The outer call then hands the newest value to the next subscriber, hence
  // the second "Cat".
  names->Subscribe(NoOwner, [&](bool, const Names& row) {
    for (auto& name : row)
      if (row.Count() == 3) names->SetValue({name});
  });
  names->Subscribe(NoOwner, [&](bool, const Names& row) { told += row.back() + " "; });
  names->SetValue({"Ant", "Bug", "Cat"});
  EXPECT_EQ(told, "Bee Ant Bug Cat Cat ");  // nobody is left with an old value

  // Ends the subject in the middle of its own call; the subscriber after it must still get the
  // value.
  names->Subscribe(NoOwner, [&](bool isFirst, const Names&) {
    if (!isFirst) names.reset();
  });
  names->Subscribe(NoOwner, [&](bool, const Names& row) { told = row[0]; });
  names->SetValue({"A name that is too long to lie inside of its text"});
  EXPECT_EQ(told, "A name that is too long to lie inside of its text");
}

}  // namespace
