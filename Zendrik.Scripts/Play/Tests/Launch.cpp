#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {
namespace {

TEST_F(GameTest, ARestartFindsTheSamePlayer) {
  Start();
  const std::int64_t id = User().PublicId().Value();
  EXPECT_NE(id, 0);
  Quit();
  ServerUser().GetCounter("supply").SetAmount(12345);
  Start();
  EXPECT_EQ(User().PublicId().Value(), id);
  EXPECT_EQ(User().GetCounter("supply").Amount(), 12345);
}

}  // namespace
}  // namespace Zendrik::Game
