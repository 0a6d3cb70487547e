#include "Zendrik.Scripts/Features/Board/Steps/StepScenarioGenerator.h"

#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Shared/Bosses/BossRewards.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Paths/StepRewards.h"
#include "Orvane.Local.Shared/Tiles/RandomTileWeightReward.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Zendrik.Scripts/Features/Board/Awards/ChestScenarioGenerator.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Features/Board/Fights/Boss/BossFightScreenEntry.h"
#include "Zendrik.Scripts/Features/Board/Fights/CombatScenarioGenerator.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Board/Steps/IChanceCardEntry.h"
#include "Zendrik.Scripts/Features/Board/Steps/MakeStepScenarioGenerator.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileSelector.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

namespace Zendrik::Game {

class StepScenarioGenerator : public IStepScenarioGenerator, public IDisposable {
 public:
  StepScenarioGenerator(Engine::Scope& scope, PathSceneProvider& scene, PathViewManager& views, TileSelector& selector,
                        BossFightScreenEntryService& bossScreen, IChanceCardEntry& cards)
      : _scene(scene),
        _views(views),
        _selector(selector),
        _bossScreen(bossScreen),
        _cards(cards),
        _steps(scope.Make<MakeStepScenarioGenerator>()),
        _fights(scope.Make<CombatScenarioGenerator>()),
        _chests(scope.Make<ChestScenarioGenerator>()) {
    using namespace Shared;
    _map.Register<MakeStepReward::Result>(
        [this](const IAwardResult&, Context& context) { return _steps->Generate(context); });
    _map.Register<NpcCombatReward::Result>(std::bind_front(&CombatScenarioGenerator::Generate, _fights.get()));
    _chests->RegisterIn(_map);

    _map.Forward<TilePassReward::Result, RandomTileWeightReward::PassResult>();
    _map.Register<TileStandReward::Result>(std::bind_front(&StepScenarioGenerator::TileStand, this));
    _map.Register<RandomTileWeightReward::StandResult>(&SubTileStand);
    _map.Register<RandomBossReward::Result>(std::bind_front(&StepScenarioGenerator::Boss, this));
    _map.Register<SetChanceCardActivityReward::Result>(std::bind_front(&StepScenarioGenerator::ChanceTile, this));
    _map.Register<GrabChanceCardReward::Result>([](const GrabChanceCardReward::Result& grab, Context& context) {
      return context.Generate(grab.ChanceCardGrabAwardResult->AwardResult.get());
    });
  }

  ScenarioPtr Generate(Shared::SharedAwardResult awardResult) override {
    Context context{_map, std::move(awardResult), *_scene.Root(), _views.GetCurrentTileView()};
    const auto sequence = std::make_shared<SequenceScenario>();
    sequence->Enqueue(context.Generate(context.Whole.get()).Scenario);
    return sequence;
  }

  void Dispose() override { _fights->Dispose(); }

 private:
  using Context = StepScenarioContext;

  AwardScenario TileStand(const Shared::TileStandReward::Result& stand, Context& context) const {
    const auto sequence = std::make_shared<SequenceScenario>();
    sequence->Enqueue<ActionScenario>(
        [this, &scene = context.Scene] {
          scene.HidePath();
          _selector.ClearSelection();
        },
        true);
    // A tile that turns into another is stood on as that.
    if (!Shared::Exists<Shared::RandomTileWeightReward::StandResult>(stand.StandAwardResult())) {
      StandOn(stand.Tile, *sequence, context);
    }
    return EndStand(stand, sequence, context);
  }

  static AwardScenario SubTileStand(const Shared::RandomTileWeightReward::StandResult& stand, Context& context) {
    const auto sequence = std::make_shared<SequenceScenario>();
    sequence->Enqueue<ActionScenario>([&scene = context.Scene] { scene.HidePath(); }, true);
    StandOn(stand.Tile, *sequence, context);
    return EndStand(stand, sequence, context);
  }

  static void StandOn(const Shared::TileDescription& look, SequenceScenario& sequence, const Context& context) {
    const TileViewPtr tile = context.CurrentTile;
    tile->TrySetViewState(TileView::State::Default, look.ViewDescription);
    sequence.Enqueue<AwaitTaskScenario>([tile](CancellationToken token) { return tile->PlayStand(token); }, false);
  }

  static AwardScenario EndStand(const Shared::NestedAwardResult& stand, std::shared_ptr<SequenceScenario> sequence,
                                Context& context) {
    sequence->Enqueue(context.Generate(stand.InnerAwardResult.get()).Scenario);
    // Has the game wait for all that comes before it.
    sequence->Enqueue<ActionScenario>(nullptr, true);
    return {std::move(sequence)};
  }

  AwardScenario Boss(const Shared::RandomBossReward::Result& boss, Context& context) const {
    const auto sequence = std::make_shared<SequenceScenario>();
    sequence->Enqueue(context.Generate(&boss.FightAwardResult()).Scenario);
    sequence->Enqueue(_bossScreen.CreateEnterScenario(boss.BossDescription));
    return {sequence};
  }

  AwardScenario ChanceTile(const Shared::SetChanceCardActivityReward::Result& card, Context&) const {
    return {card.State ? _cards.CreateEnterScenario() : nullptr};
  }

  PathSceneProvider& _scene;
  PathViewManager& _views;
  TileSelector& _selector;
  BossFightScreenEntryService& _bossScreen;
  IChanceCardEntry& _cards;
  std::unique_ptr<MakeStepScenarioGenerator> _steps;
  std::unique_ptr<CombatScenarioGenerator> _fights;
  std::unique_ptr<ChestScenarioGenerator> _chests;
  StepScenarioMap _map;
};

namespace {
const Services<StepScenarioGenerator> services;
}  // namespace

}  // namespace Zendrik::Game
