/*
 * Plays chance cards through configured rewards and checks what the player's counters hold
 * afterwards. The tests cover the answer to a question, a run of picks with its payout, and moves
 * that must fail without a trace. CardPlayer supplies the small configuration that they share, in
 * which prizes add to the supply counter and luck sets how many picks win.
 */
#include <gmock/gmock.h>

#include "Orvane.Local.Shared/ChanceCards/ChanceCardRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"

namespace Zendrik::Shared {
namespace {

// Cards 0, 18 and 32, and one with a single option. Each reward of the last comes once, until both have come.
struct CardPlayer : TestPlayer {
  // Each weight of the last card is 1 minus the times picked, so it drops from 1 to 0 after one
  // pick. Of its numbers, luck is PositiveChoicesAmount and 4 is MaxChoicesAmount.
  CardPlayer()
      : TestPlayer(R"({
    "randoms": {"cards": {}},
    "counters": {"supply": "default", "luck": "default"},
    "chance_cards": {
      "chance_card_stash": {"auto_chance": ["", {"grab_chance_reward": ["chance_card_stash"]}]},
      "chance_card_moral_choice_ light":
        {"choice_chance": ["", [[{"counter": ["supply", 1]}, ""], [{"counter": ["supply", 10]}, ""]]]},
      "no_choice": {"choice_chance": ["", [["empty", ""]]]},
      "cumulative_choice_chance_card_dugout": {"cumulative_choice": ["", "", "luck", 4, "cards", "", [
        [{"sub": [1, {"cumulative_choice_chance_reward_weight": ["cumulative_choice_chance_card_dugout", 0]}]},
         {"counter": ["supply", 1]}],
        [{"sub": [1, {"cumulative_choice_chance_reward_weight": ["cumulative_choice_chance_card_dugout", 1]}]},
         {"counter": ["supply", 10]}]]]}
    }})") {}
};

TEST(ChanceCards, AChoicePaysTheOptionChosenInThisPlay) {
  CardPlayer player;
  const char* isOpen = R"({"chance_activity": ["chance_card_moral_choice_ light"]})";
  const char* grab = R"({"grab_chance_reward": ["chance_card_moral_choice_ light"]})";
  player.Award(R"([{"tile_chance": [32, true]}, {"tile_chance": [18, true]},
                   {"select_tile_chance_option": ["chance_card_moral_choice_ light", 1]}])");
  // Both cards are active, and card 32 was dealt first. TryGetActiveChance goes by the order of
  // ChanceCards(), so it finds the question card.
  EXPECT_EQ(player.User.TryGetActiveChance()->Description.Index(), 1);
  player.Award(grab);
  EXPECT_EQ(player.Counter("supply"), 10);
  EXPECT_TRUE(player.IsMet(isOpen));

  // Closing the card sets SelectedOption back to 0, so the next grab pays the first option: 10 + 1
  // = 11.
  player.Award(R"({"tile_chance": [18, false]})");
  EXPECT_FALSE(player.IsMet(isOpen));
  player.Award(grab);
  EXPECT_EQ(player.Counter("supply"), 11);
}

TEST(ChanceCards, PicksAddUpUntilOneLosesThemAll) {
  // With luck 2, two picks give 1 + 10 = 11, and the third empties the stash and sets
  // PositiveChoices to 0, so the later ones lose as well. With luck 4, both weights are 0 after
  // two picks; TryReset clears the counts, and the prizes come again: 11 + 11 = 22. The last case
  // stops after one pick, yet IsWin is true, since it compares luck with the maximum of 4. It also
  // expects the first draw to be the prize worth 1.
  const struct {
    int Luck;
    std::string Picks;
    int Supply;
    bool IsWin;
  } cases[] = {
      {2, "++", 11, false}, {2, "++---", 0, false}, {0, "-", 0, false}, {4, "++++", 22, true}, {4, "+", 1, true}};
  for (const auto& [luck, expected, supply, isWin] : cases) {
    SCOPED_TRACE(expected);
    CardPlayer player;
    player.SetCounter("luck", luck);
    player.Award(R"({"tile_chance": [32, true]})");
    std::string picks;
    while (picks.size() < expected.size()) {
      const AwardResult pick =
          player.Award(R"({"cumulative_choice_card_make_selection": ["cumulative_choice_chance_card_dugout"]})");
      picks += Exists<CumulativeChoiceCardMakeSelectionReward::SuccessResult>(*pick) ? '+' : '-';
    }
    EXPECT_EQ(picks, expected);
    // Picks only fill the stash; nothing is paid before the grab.
    EXPECT_EQ(player.Counter("supply"), 0);

    const AwardResult result = player.Award(R"({"grab_chance_reward": ["cumulative_choice_chance_card_dugout"]})");
    const auto& grab = Cast<const CumulativeChoiceChanceCardGrabAwardResult>(
        *Cast<const GrabChanceCardReward::Result>(*result).ChanceCardGrabAwardResult);
    EXPECT_EQ(player.Counter("supply"), supply);
    // A losing pick clears the stash, so the count is then 0, however many picks came before.
    EXPECT_EQ(grab.SelectionCount, supply ? std::ssize(picks) : 0);
    EXPECT_EQ(grab.IsWin, isWin);
  }
}

TEST(ChanceCards, AMoveThatCannotBeMadeChangesNothing) {
  // Card 33 is one past the end of the list, card 1 is listed but not configured here, and the
  // question has only options 0 and 1.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"tile_chance": [33, true]})", "There is no chance card number 33"},
      {R"({"tile_chance": [1, true]})", "'chance_card_tent'"},
      {R"({"select_tile_chance_option": ["chance_card_moral_choice_ light", 2]})", "has no option 2"},
      {R"({"select_tile_chance_option": ["chance_card_stash", 0]})", "cast"},
      {R"({"grab_chance_reward": ["chance_card_stash"]})", "'chance_card_stash'"},  // it grabs itself
  };
  CardPlayer player;
  // Taken once for all cases, so each failed move is compared with the untouched player.
  const Framework::Bytes before = player.Image();
  for (const auto& [reward, error] : cases) {
    EXPECT_THAT(ErrorOf([&] { player.Award(reward); }), testing::HasSubstr(error));
    EXPECT_EQ(DifferenceOf(before, player.User), "") << reward;
  }
}

}  // namespace
}  // namespace Zendrik::Shared
