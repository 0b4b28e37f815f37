/*
 * Checks that bad access to lists and ordered maps throws, and that a map can feed its own new
 * entries.
 */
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

TEST(Lists, MapsMayBeWrittenFromThemselves) {
  OrderedMap<std::string, std::string> homes{{"Bee", "a hive that is too long to lie inside of its text"}};
  // The right side is evaluated first, so its reference must survive the insertion of the new key.
  for (auto name : {"Fly", "Ant", "Bug", "Cat"}) homes[name] = homes["Bee"];
  EXPECT_EQ(homes["Cat"], homes["Bee"]);
}

}  // namespace
