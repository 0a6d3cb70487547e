#include <gtest/gtest.h>

#include <limits>
#include <string>
#include <tuple>
#include <vector>

#include "Orvane.Tools/Reactive/Property.h"
#include "Orvane.Tools/Reactive/ProviderField.h"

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

TEST(ProviderField, AnswersWhileItHasAProvider) {
  ProviderField<int> field;
  int answer = 0;
  Framework::Listener ask(field.HasProvider().Changed, [&](bool, bool has) { answer = has ? field.Request() : -1; });
  field.Set([] { return 5; });
  EXPECT_EQ(answer, 5);
  EXPECT_THROW(field.Set([] { return 6; }), Framework::Error);
  EXPECT_EQ(field.Request(), 5);
  field.Clear();
  EXPECT_EQ(answer, -1);
  EXPECT_THROW(field.Clear(), Framework::Error);
  try {
    field.Request();
    FAIL();
  } catch (const Framework::Error& error) {
    EXPECT_STREQ(error.what(), "Requested value int from provider field without provider.");
  }
}

}  // namespace
}  // namespace Tools
