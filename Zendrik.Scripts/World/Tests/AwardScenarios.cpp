/*
 * Tests how awards turn into scenarios, and how scenarios end together with their owner. AwardsOf
 * builds a composite result from a string of letters, a generator map makes one scenario of it,
 * and a player ticks that until it is complete. Meanwhile the actions write into a string, which
 * shows the order and the frames. The second test plays through a ScenariosService, partly by way
 * of an OwnScenarios.
 */
#include <gtest/gtest.h>

#include "Zendrik.Scripts/World/Scenarios/AwardScenarioGenerators.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

// Capitals play in order, small letters beside their neighbours.
struct LetterAward : Shared::IAwardResult {
  explicit LetterAward(char letter) : Letter(letter) {}
  char Letter;
};
struct UnknownLetterAward : LetterAward {
  using LetterAward::LetterAward;
};

// "?" has no generator, "!" is a lost draw, and "[" wraps the next letter in a requirement.
Shared::AwardResult AwardsOf(std::string_view letters) {
  auto composite = std::make_unique<Shared::CompositeReward::Result>();
  for (std::size_t i = 0; i < letters.size(); ++i) {
    Shared::AwardResult& next = composite->Results.emplace_back();
    if (letters[i] == '?') {
      next = std::make_unique<UnknownLetterAward>('X');
    } else if (letters[i] == '!') {
      next = std::make_unique<Shared::ProbabilityReward::Result>(false, std::make_unique<LetterAward>('X'));
    } else if (letters[i] == '[') {
      auto branch = std::make_unique<Shared::RequirementReward::Result>();
      // Takes the next letter out of the loop as well, so "[" must not come last.
      branch->InnerAwardResult = std::make_unique<LetterAward>(letters[++i]);
      next = std::move(branch);
    } else {
      next = std::make_unique<LetterAward>(letters[i]);
    }
  }
  return composite;
}

TEST(AwardScenarioGeneratorMap, PlaysParallelNeighboursTogetherAndTheOthersInOrder) {
  // Each lasts until the frame after its start, and "|" ends a frame.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"aBcd", "a|B|cd||"}, {"ab", "ab||"}, {"A", "A||"}, {"a?!b", "ab||"}, {"a[Bc", "a|B|c||"}, {"?!", ""}};
  // In "aBcd", the second tick ends a and starts B, the third ends B and starts c and d, and the
  // fourth ends both. That is why strings that play something close with an empty frame, while
  // "?!" is complete before the first tick.
  for (const auto& [letters, expected] : cases) {
    AwardScenarioGeneratorMap<std::string> map;
    map.Register<LetterAward>([](const LetterAward& award, std::string& played) {
      const auto scenario = std::make_shared<SequenceScenario>();
      scenario->Enqueue<ActionScenario>([&played, letter = award.Letter] { played += letter; });
      scenario->Enqueue<SkipFrameScenario>();
      // In ASCII, small letters come after capitals, so this is true for the small ones.
      return AwardScenario{scenario, award.Letter >= 'a'};
    });
    std::string played;
    SequenceScenario player;
    player.Enqueue(map.Generate(AwardsOf(letters).get(), played).Scenario);
    for (; !player.IsComplete(); played += '|') player.EvaluateTick();
    EXPECT_EQ(played, expected) << letters;
  }
}

TEST(OwnScenarios, EndWithTheirOwnerAndLetTheOthersPlayOn) {
  ScenariosService service;
  OwnScenarios own(service);
  std::string played;
  // Doesn't finish by itself, so the two scenarios behind it wait.
  own.Enqueue(std::make_shared<CustomScenario>([] { return false; }, true));
  own.Enqueue(std::make_shared<ActionScenario>([&] { played += "own"; }, true));
  service.Enqueue(std::make_shared<ActionScenario>([&] { played += "other"; }));
  service.EvaluateTick();
  ASSERT_TRUE(service.NeedWait());

  // Empties both sequences at once, so NeedWait is false before a further tick. That tick passes
  // them by and reaches "other".
  own.ForceDestroy();
  EXPECT_FALSE(service.NeedWait());
  service.EvaluateTick();
  EXPECT_EQ(played, "other");
}

}  // namespace
}  // namespace Zendrik::Game
