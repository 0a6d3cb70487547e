#include <gtest/gtest.h>

#include <limits>
#include <string>
#include <tuple>
#include <vector>

#include "Orvane.Tools/Reactive/Property.h"
#include "Orvane.Tools/Reactive/Trigger.h"

namespace Tools {
namespace {

constexpr double NaN = std::numeric_limits<double>::quiet_NaN();

TEST(Property, TellsOfRealChangesOnly) {
  Property<std::tuple<int, double>> property;
  int told = 0;
  Framework::Listener listener(property.Changed, [&](const auto&, const auto&) { ++told; });
  property.SetValue({0, -0.0});
  property.SetValue({0, NaN});
  property.SetValue({0, NaN});
  EXPECT_EQ(told, 1);
  property.SetValue({1, NaN});
  property.SetValueWithCallChanged({1, NaN});
  EXPECT_EQ(told, 3);
}

TEST(Property, NestedWriteLeavesTheOuterRaiseItsValues) {
  Property<std::string> property("a");
  std::vector<std::string> seen;
  Framework::Listener first(property.Changed, [&](std::string, std::string value) {
    if (value == "b") property.SetValue("c");
  });
  Framework::Listener second(property.Changed,
                             [&](std::string old, std::string value) { seen.push_back(old + value); });
  property.SetValue("b");
  EXPECT_EQ(seen, (std::vector<std::string>{"bc", "ab"}));
  EXPECT_EQ(property.Value(), "c");
}

}  // namespace
}  // namespace Tools
