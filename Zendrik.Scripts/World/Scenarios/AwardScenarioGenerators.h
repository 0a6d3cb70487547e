#pragma once

#include <functional>
#include <typeindex>
#include <unordered_map>

#include "Orvane.Local.Shared/Randoms/RandomRewards.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

// Turns the tree of what an action has awarded into one scenario. Generators never change the player's state.
//
//   map.Register<TileStandReward::Result>([](const TileStandReward::Result& stand, Context& context) { ... });
namespace Zendrik::Game {

struct AwardScenario {
  ScenarioPtr Scenario;  // null when there is nothing to show
  bool Parallel = true;  // whether it may play beside its neighbours
};

// Parallel neighbours play side by side, and the others in order between them.
class AwardScenarioBatch {
 public:
  void Add(AwardScenario next);
  AwardScenario Finish();

 private:
  std::shared_ptr<SequenceScenario> _sequence;
  std::shared_ptr<ParallelScenario> _group;
};

// Knows from the start how to look into the rewards that only choose among other rewards.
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
    Register<ProbabilityReward::Result>([this](const ProbabilityReward::Result& draw, TContext& context) {
      return Generate(draw.Success ? draw.InnerAwardResult.get() : nullptr, context);
    });
  }
  AwardScenarioGeneratorMap(const AwardScenarioGeneratorMap&) = delete;
  AwardScenarioGeneratorMap& operator=(const AwardScenarioGeneratorMap&) = delete;

  // For results of exactly these classes, in place of the generator before.
  template <class... TResults, class Generator>
  void Register(Generator generate) {
    ((_map[typeid(TResults)] = [generate](const Shared::IAwardResult& result, TContext& context) -> AwardScenario {
       return generate(static_cast<const TResults&>(result), context);
     }),
     ...);
  }
  // These look as the result inside them does.
  template <class... TResults>
  void Forward() {
    Register<TResults...>([this](const Shared::NestedAwardResult& result, TContext& context) {
      return Generate(result.InnerAwardResult.get(), context);
    });
  }

  // No result, or one without a generator, shows nothing.
  AwardScenario Generate(const Shared::IAwardResult* result, TContext& context) const {
    const auto found = result ? _map.find(typeid(*result)) : _map.end();
    return found == _map.end() ? AwardScenario{} : found->second(*result, context);
  }

 private:
  std::unordered_map<std::type_index, std::function<AwardScenario(const Shared::IAwardResult&, TContext&)>> _map;
};

}  // namespace Zendrik::Game
