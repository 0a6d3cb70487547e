/*
 * Checks that a change climbs through a chain of three flags, from any through none to all.
 */
#include "Orvane.Local.Shared/Flags/Flags.h"

#include <gmock/gmock.h>

namespace Zendrik::Shared {
namespace {

TEST(Flags, CombinationsFollowTheirChildrenUntilThoseLeaveOrAreDestroyed) {
  OrFlag any(false);
  NotFlag none(false);
  AndFlag all(true);
  std::vector<bool> told;
  const Framework::Listener listener(all.ValueChanged, [&] { told.push_back(all.Value()); });
  none.AddFlag(any);
  all.AddFlag(none);

  ConstFlag first(true);
  EXPECT_TRUE(any.AddUniqueFlag(first));
  EXPECT_FALSE(any.AddUniqueFlag(first));
  {
    ConstFlag second(true);
    any.AddFlag(second);
    EXPECT_TRUE(any.RemoveFlag(first));
    EXPECT_FALSE(any.RemoveFlag(first));
    // Adding first made any true, none false and all false. Since then any has stayed true, so
    // nothing more was told.
    EXPECT_THAT(told, testing::ElementsAre(false));
  }
  // With second destroyed, any falls back to false, so none and all turn true.
  EXPECT_THAT(told, testing::ElementsAre(false, true));

  any.AddFlag(first);
  any.Clear();
  EXPECT_FALSE(any.Value());
}

}  // namespace
}  // namespace Zendrik::Shared
