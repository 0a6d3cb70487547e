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

    // These two kinds of awards only contain another award, so show the other one.
    _map.Forward<TilePassReward::Result, RandomTileWeightReward::PassResult>();
    _map.Register<TileStandReward::Result>(std::bind_front(&StepScenarioGenerator::TileStand, this));
    _map.Register<RandomTileWeightReward::StandResult>(&ShowStandOnOtherKind);
    _map.Register<RandomBossReward::Result>(std::bind_front(&StepScenarioGenerator::ShowBoss, this));
    _map.Register<SetChanceCardActivityReward::Result>(std::bind_front(&StepScenarioGenerator::ShowChanceCard, this));
    _map.Register<GrabChanceCardReward::Result>([](const GrabChanceCardReward::Result& grab, Context& context) {
      return context.Generate(grab.ChanceCardGrabAwardResult->AwardResult.get());
    });
  }

  // Returns a scenario that shows what a step or a chance card has awarded.
  ScenarioPtr Generate(Shared::SharedAwardResult awardResult) override {
    Context context{.Map = _map,  // contains a function for each kind of award, which makes the scenario for it
                    .Whole = std::move(awardResult),  // the whole award, which may consist of several parts
                    .Scene = *_scene.Root(),
                    .CurrentTile = _views.GetCurrentTileView()};

    // context.Generate calls the function that _map has for this kind of award. If there is nothing to show, its
    // Scenario is null, and the sequence stays empty, because this function must not return null.
    const auto sequence = std::make_shared<SequenceScenario>();
    sequence->Enqueue(context.Generate(context.Whole.get()).Scenario);
    return sequence;
  }

  void Dispose() override { _fights->Dispose(); }

 private:
  using Context = StepScenarioContext;

  // Returns a scenario that shows that the character has stopped on its tile, and what the tile gives.
  AwardScenario TileStand(const Shared::TileStandReward::Result& stand, Context& context) const {
    const auto sequence = std::make_shared<SequenceScenario>();
    sequence->Enqueue<ActionScenario>(
        [this, &scene = context.Scene] {
          scene.HidePath();            // the dice numbers on the tiles ahead
          _selector.ClearSelection();  // the mark on the tile to which the roll has led
        },
        /*needWait=*/true);

    // Some tiles turn into another kind of tile, such as a chest, when the player stops there. For the award of such a
    // tile, EnqueueAwardOfTile calls ShowStandOnOtherKind, which plays the animation of the new kind.
    const bool turnsIntoOtherKind =
        Shared::Exists<Shared::RandomTileWeightReward::StandResult>(stand.StandAwardResult());
    if (!turnsIntoOtherKind) EnqueueStandAnimation(*sequence, stand.Tile, context);
    return EnqueueAwardOfTile(stand, sequence, context);
  }

  // Some tiles turn into another kind of tile when the player stops there. Returns a scenario that shows this, and then
  // what the new kind (`stand.Tile`) gives.
  static AwardScenario ShowStandOnOtherKind(const Shared::RandomTileWeightReward::StandResult& stand,
                                            Context& context) {
    const auto sequence = std::make_shared<SequenceScenario>();
    // HidePath hides the dice numbers on the tiles ahead, which are still counted from where the roll began.
    sequence->Enqueue<ActionScenario>([&scene = context.Scene] { scene.HidePath(); }, /*needWait=*/true);
    EnqueueStandAnimation(*sequence, stand.Tile, context);
    return EnqueueAwardOfTile(stand, sequence, context);
  }

  // The tile shows that the character has stopped there: its icon grows for a moment, and then loses its colours.
  static void EnqueueStandAnimation(SequenceScenario& sequence, const Shared::TileDescription& kind,
                                    const Context& context) {
    const TileViewPtr tile = context.CurrentTile;
    tile->TrySetViewState(TileView::State::Default, kind.ViewDescription);
    // The next step waits for this animation even without needWait, because a later scenario of the same sequence has
    // it (EnqueueAwardOfTile).
    sequence.Enqueue<AwaitTaskScenario>([tile](CancellationToken token) { return tile->PlayStand(token); },
                                        /*needWait=*/false);
  }

  static AwardScenario EnqueueAwardOfTile(const Shared::NestedAwardResult& award,
                                          std::shared_ptr<SequenceScenario> sequence, Context& context) {
    sequence->Enqueue(context.Generate(award.InnerAwardResult.get()).Scenario);
    LetNextStepWaitFor(*sequence);
    return {std::move(sequence)};
  }

  // The next step only waits for scenarios with needWait.
  static void LetNextStepWaitFor(SequenceScenario& sequence) {
    sequence.Enqueue<ActionScenario>(/*action=*/nullptr, /*needWait=*/true);
  }

  AwardScenario ShowBoss(const Shared::RandomBossReward::Result& boss, Context& context) const {
    const auto sequence = std::make_shared<SequenceScenario>();
    sequence->Enqueue(context.Generate(&boss.FightAwardResult()).Scenario);
    sequence->Enqueue(_bossScreen.CreateEnterScenario(boss.BossDescription));
    return {sequence};
  }

  AwardScenario ShowChanceCard(const Shared::SetChanceCardActivityReward::Result& card, Context&) const {
    if (!card.State) return {};  // the card was closed
    return {_cards.CreateEnterScenario()};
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
