#pragma once

#include <functional>
#include <typeindex>
#include <unordered_map>

#include "Orvane.Local.Shared/Randoms/RandomRewards.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

// An action of the player may have given several rewards, some of which hold others. A generator makes the scenario,
// such as an animation, that shows one kind of reward. AwardScenarioGeneratorMap calls the generators for all rewards,
// and puts their scenarios together. Generators only show things, and never change the player's state.
//
//   map.Register<TileStandReward::Result>([](const TileStandReward::Result& stand, Context& context) { ... });
namespace Zendrik::Game {

struct AwardScenario {
  ScenarioPtr Scenario;  // null if there is nothing to show
  bool Parallel = true;  // true if it may be played at the same time as the scenarios before and after it
};

// Scenarios that were added one right after the other, and that may be played in parallel, are played at the same time.
// All others are played one after the other.
class AwardScenarioBatch {
 public:
  void Add(AwardScenario next);
  // Returns one scenario, which plays them all.
  AwardScenario Finish();

 private:
  std::shared_ptr<SequenceScenario> _sequence;  // what is played one after the other; null if all are parallel so far
  std::shared_ptr<ParallelScenario> _group;     // the parallel scenarios that were added last; null if there are none
};

// The generators get a `TContext`, which holds what they need to know. Rewards that only consist of other rewards need
// no generator.
template <class TContext>
class AwardScenarioGeneratorMap {
 public:
  AwardScenarioGeneratorMap() {
    using namespace Shared;

    Register<CompositeReward::Result>([this](const CompositeReward::Result& composite, TContext& context) {
      AwardScenarioBatch batch;
      for (const AwardResult& child : composite.Results) batch.Add(Generate(child.get(), context));
      return batch.Finish();
    });

    Forward<RequirementReward::Result, RandomWeightReward::Result, RandomAmountWeightReward::Result,
            RequirementRandomWeightReward::Result>();

    // Without luck, nothing is shown.
    Register<ProbabilityReward::Result>([this](const ProbabilityReward::Result& draw, TContext& context) {
      return Generate(draw.Success ? draw.InnerAwardResult.get() : nullptr, context);
    });
  }
  AwardScenarioGeneratorMap(const AwardScenarioGeneratorMap&) = delete;
  AwardScenarioGeneratorMap& operator=(const AwardScenarioGeneratorMap&) = delete;

  // `TResults` are the classes that say what a reward has given, such as TileStandReward::Result.
  template <class... TResults, class Generator>
  void Register(Generator generate) {
    // The compiler repeats the statement below for each class in TResults.
    ((_map[typeid(TResults)] = [generate](const Shared::IAwardResult& result, TContext& context) -> AwardScenario {
       return generate(static_cast<const TResults&>(result), context);
     }),
     ...);
  }
  // For rewards that only hold another one, which is then shown.
  template <class... TResults>
  void Forward() {
    Register<TResults...>([this](const Shared::NestedAwardResult& result, TContext& context) {
      return Generate(result.InnerAwardResult.get(), context);
    });
  }

  AwardScenario Generate(const Shared::IAwardResult* result, TContext& context) const {
    if (!result) return {};
    const auto generator = _map.find(typeid(*result));
    if (generator == _map.end()) return {};  // such rewards aren't shown
    return generator->second(*result, context);
  }

 private:
  // The generators, by the class of the result that they show.
  std::unordered_map<std::type_index, std::function<AwardScenario(const Shared::IAwardResult&, TContext&)>> _map;
};

}  // namespace Zendrik::Game
