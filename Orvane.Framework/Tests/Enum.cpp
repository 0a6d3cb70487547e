/*
 * Checks the registry that EnumItem objects enter by their own constructor. An item gets the next
 * free index in the order of construction, and is then found by index or id as the same object,
 * not a copy. The Try methods answer null for what is missing, where the brackets throw.
 */
#include "Orvane.Framework/Replication/Enum.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <deque>

#include "Orvane.Framework/Errors/Errors.h"

namespace Framework::Replication {
namespace {

struct Rank : EnumItem {
  Rank(std::string id, Enum<Rank>& registry) : EnumItem(std::move(id), registry) {}
};

TEST(Enum, FindsItemsByIndexAndId) {
  Enum<Rank> ranks;
  EXPECT_EQ(ranks.TryFromIndex(0), nullptr);
  const Rank leader("leader", ranks), elder("elder", ranks), member("member", ranks);

  std::vector<std::string> ids;
  for (const Rank& rank : ranks) ids.push_back(rank.Id());
  EXPECT_THAT(ids, testing::ElementsAre("leader", "elder", "member"));
  EXPECT_EQ(member.Index(), 2);
  EXPECT_EQ(&ranks[2], &member);
  EXPECT_EQ(&ranks["elder"], &elder);
  EXPECT_EQ(ranks.TryFromIndex(2), &member);
  EXPECT_EQ(ranks.TryFromIndex(3), nullptr);
  EXPECT_EQ(ranks.TryFromIndex(-1), nullptr);
  EXPECT_EQ(ranks.TryFromId("guest"), nullptr);
  EXPECT_THROW(ranks[3], IndexError);
  EXPECT_THROW(ranks["guest"], KeyNotFoundError);
}

TEST(Enum, RefusesARepeatedId) {
  Enum<Rank> ranks, others;
  const Rank leader("leader", ranks);
  // The refused item must leave no trace: elder, made next, still gets index 1, and the count is
  // 2. The same id in another registry is no conflict.
  EXPECT_THROW(Rank("leader", ranks), DuplicateKeyError);
  const Rank elder("elder", ranks), namesake("leader", others);
  EXPECT_EQ(ranks.Count(), 2);
  EXPECT_EQ(&ranks["leader"], &leader);
  EXPECT_EQ(elder.Index(), 1);
}

TEST(Enum, FindsEveryIdOfALargeRegistry) {
  Enum<Rank> ranks;
  // Growing a deque at its end leaves its elements where they are. A vector would move them away
  // from the addresses the registry holds.
  std::deque<Rank> items;
  for (int i = 0; i < 1000; ++i) items.emplace_back(std::to_string(i), ranks);
  for (int i = 0; i < 1000; ++i) EXPECT_EQ(ranks[std::to_string(i)].Index(), i);
  EXPECT_EQ(ranks.TryFromId("1000"), nullptr);
}

}  // namespace
}  // namespace Framework::Replication
