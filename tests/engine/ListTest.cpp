#include "tests/support/Test.hpp"

namespace {

TEST(Lists, CheckEveryAccess) {
  List<std::string> names;
  OrderedMap<std::string, int> counts;
  EXPECT_THROW(names.front(), OutOfRange);
  EXPECT_THROW(names.back(), OutOfRange);
  EXPECT_THROW(names.pop_back(), OutOfRange);
  EXPECT_THROW(names[0], OutOfRange);
  EXPECT_THROW(names.RemoveAt(-1), OutOfRange);
  EXPECT_THROW(counts.At(0), OutOfRange);
  EXPECT_THROW(std::as_const(counts)["Fly"], MissingKey);
}

}  // namespace
