/*
 * Steps a hand-set clock through a chat timeout to see when messages are refused.
 */
#include <gtest/gtest.h>

#include "Orvane.Local.Shared/Chat/ChatAntiSpam.h"

namespace Zendrik::Shared {
namespace {

TEST(ChatAntiSpam, RefusesMessagesDuringATimeout) {
  Framework::SetNow now;
  now.Set(100'000);
  ChatAntiSpam guard(now);
  EXPECT_FALSE(guard.CheckSpam());

  guard.User = {5, 99'000, 100'000, true};
  now.Set(102'000);
  EXPECT_TRUE(guard.CheckSpam());
  EXPECT_EQ(guard.User.MessagesCount, 5);
  // The count has already dropped to 0 here, but the timeout alone still refuses until 103'000.
  now.Set(102'999);
  EXPECT_TRUE(guard.CheckSpam());
  EXPECT_EQ(guard.User.MessagesCount, 0);
  now.Set(103'000);
  EXPECT_FALSE(guard.CheckSpam());
  EXPECT_FALSE(guard.User.Timeout);
}

}  // namespace
}  // namespace Zendrik::Shared
