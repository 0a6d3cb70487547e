#include <algorithm>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Actions/ActionNames.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Consts.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathGraphData.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/PlayerHealthBar.h"
#include "Zendrik.Scripts/Features/Board/Locations/NewLocationWidgetController.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/DungeonScreen.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/MainPanel.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/RollBet.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Board/Steps/PopupTriggers.h"
#include "Zendrik.Scripts/Features/FirstLaunch/CustomizeScreen.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/MapButton.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollButton.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollUIPresenter.h"
#include "Zendrik.Scripts/Features/Hud/TopPanel/TopPanel.h"
#include "Zendrik.Scripts/Features/LiveEvents/Panel/EventsPanel.h"
#include "Zendrik.Scripts/Features/StoryLines/Bubble.h"
#include "Zendrik.Scripts/Features/StoryLines/Commands/Awaiters.h"
#include "Zendrik.Scripts/Interface/UiBlock/UIElementReferences.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

// The board: its HUD, its dice and its cards.
namespace Zendrik::Game {
namespace {

// Gives a flag another value for as long as it lives.
class Hold {
 public:
  Hold(bool& flag, bool value) : _flag(flag), _before(std::exchange(flag, value)) {}
  Hold(const Hold&) = delete;
  ~Hold() { _flag = _before; }

 private:
  bool& _flag;
  const bool _before;
};

void SetPresenterShown(UIViewPresenterBase& presenter, bool isShown) {
  if (presenter.ViewIsShowed().Value() != isShown) isShown ? presenter.ShowView(false) : presenter.HideView(false);
}

// Over another scene the board's buttons would be dead, so this waits for a player who has just gone there.
struct ShowDefaultMainUI : StoryLineCommandScriptable {
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Hold waits(story.WaitsForBoard, true);
    const GameStateMachineModel& states = story.Resolve<GameStateMachineModel>();
    co_await WaitUntil([&] { return states.IsIn<PathState>() && !states.IsSwitchingState(); });
    // A fork, and a boss's result, which counts as a step, have cleared the board, and bring its panels back.
    const PathSceneRoot& board = *story.Resolve<PathSceneProvider>().Root();
    if (!board.IsMakingDecision && !board.IsStepPlaying.Value()) {
      SetPresenterShown(story.Resolve<DungeonScreenUIPresenter>(), true);
      SetPresenterShown(story.Resolve<BottomPanelUIPresenter>(), true);
      // The chat's line comes with this one.
      SetPresenterShown(story.Resolve<MapBtnUIPresenter>(), true);
      SetPresenterShown(story.Resolve<DiceRollUIPresenter>(), true);
      SetPresenterShown(story.Resolve<TopPanelUIPresenter>(), true);
    }
    story.Resolve<EventsPanelViewModel>().Show();
    story.Resolve<CustomizeScreenViewModel>().Hide();
    DiceRollButton::CanHold = true;
  }
};

struct ClearMainUICommandScriptable : InstantStoryCommand {
  void Do(StoryResolver& story) override {
    story.Resolve<EventsPanelViewModel>().Hide();
    DiceRollButton::CanHold = false;
  }
};

struct TopPanelUICommandScriptable : InstantStoryCommand {
  bool TopPanelVisible = false;
  static constexpr Members<&TopPanelUICommandScriptable::TopPanelVisible> DeclareFields{};

  void Do(StoryResolver& story) override { SetPresenterShown(story.Resolve<TopPanelUIPresenter>(), TopPanelVisible); }
};

struct LockPlayerHealthBarCommandScriptable : InstantStoryCommand {
  bool Lock = false, ForceHide = false;
  using Self = LockPlayerHealthBarCommandScriptable;
  static constexpr Members<&Self::Lock, &Self::ForceHide> DeclareFields{};

  void Do(StoryResolver& story) override {
    auto& bar = story.Resolve<PlayerHealthBarViewModel>();
    bar.IsHideLockedByTutorial.SetValue(Lock);
    if (ForceHide) bar.Hide();
  }
};

struct BetButtonCommandScriptable : StoryLineCommandScriptable {
  bool XbetBtnVisible = false, MapVisible = false;
  using Self = BetButtonCommandScriptable;
  static constexpr Members<&Self::XbetBtnVisible, &Self::MapVisible> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    auto* const map = co_await WaitForPresenterWithViewInstance<MapBtnUIPresenter>(story);
    auto* const panel = co_await WaitForPresenterWithViewInstance<MainPanelUIPresenter>(story);
    panel->ShowView(false);
    panel->View()->Rates->Owner().SetActive(XbetBtnVisible);
    map->SetButtonRootState(MapVisible);
  }
};

struct WaitWhileIsStepPlayingCommandScriptable : StoryLineCommandScriptable {
  bool WaitForStepPlaying = false;
  static constexpr Members<&WaitWhileIsStepPlayingCommandScriptable::WaitForStepPlaying> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Ref<PathSceneRoot> board = co_await WaitRoot<PathSceneProvider>(story);
    if (story.CompletedSteps == 0 || story.User().GetCounter("step").Amount() == 0) co_return;
    if (WaitForStepPlaying) co_await WaitUntil([&] { return !board || board->IsStepPlaying.Value(); });
    co_await WaitUntil([&] { return !board || !board->IsStepPlaying.Value(); });
  }
};

struct TakeBoardCommandScriptable : StoryLineCommandScriptable {
  std::string UiElementId;  // what it is about, if that is not always there
  bool HoldsDice = false;   // nobody rolls before it has said where to
  using Self = TakeBoardCommandScriptable;
  static constexpr Members<&Self::UiElementId, &Self::HoldsDice> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Hold waits(story.WaitsForBoard, true);
    std::optional<Hold> dice;
    if (HoldsDice) dice.emplace(DiceRollButton::CanRoll, false);
    // Lessons share the guide's bubble, and the one that speaks last puts it away.
    const auto& bubble = story.Resolve<StoryLineBubbleViewModel>();
    co_await TakePlace(story, [&] {
      return !bubble.IsShowed() &&
             (UiElementId.empty() || UIElementReferencesProvider::TryGetUiReferenceById(UiElementId)) && IsFree(story);
    });
    if (!UiElementId.empty()) story.Subject = UIElementReferencesProvider::TryGetUiReferenceById(UiElementId);
  }

  bool EndsWithOtherRuns() const override { return false; }

  static bool IsFree(const StoryResolver& story) {
    const GameStateMachineModel& states = story.Resolve<GameStateMachineModel>();
    if (!states.IsIn<PathState>() || states.IsSwitchingState() || !states.State()->IsActivatablesCompleted())
      return false;
    auto* const dice = story.TryResolve<IDiceRollProvider>();
    if (!dice) return false;
    // Between automatic rolls there is no time for a lesson.
    if (story.Resolve<ClientData>().IsAutoDiceRoll.Value()) dice->DisableAuto();
    Shared::IUser& user = story.User();
    return !dice->IsExecuting() && story.Resolve<BoardRest>().IsFree() &&
           !story.Resolve<ScenariosService>().NeedWait() && ShowsNoScreen(story, PopupTriggerEvent::PathIdle) &&
           story.Resolve<BottomPanelUIPresenter>().ViewIsShowed().Value() &&
           user.GetCounter("raid_availability_points").Amount() == 0 &&
           user.GetCounter("heist_availability_points").Amount() == 0 &&
           user.Metadata().Actions.Get("dice_roll").Requirement->IsMet(user);
  }
};

struct WaitBattleCommandScriptable : StoryLineCommandScriptable {
  enum class BattleState { Run, End };

  BattleState WaitFor = BattleState::Run;
  static constexpr Members<&WaitBattleCommandScriptable::WaitFor> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const ClientData& client = story.Resolve<ClientData>();
    co_await WaitUntil([&] { return client.IsInCombat.Value() == (WaitFor == BattleState::Run); });
  }
};

// The widget is the board's own, so it waits for a player who has gone elsewhere.
struct NewLocationWidgetCommandScriptable : StoryLineCommandScriptable {
  enum class WidgetState { EnableAutoOpen, DisableAutoOpen };

  WidgetState State = WidgetState::EnableAutoOpen;
  static constexpr Members<&NewLocationWidgetCommandScriptable::State> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Hold waits(story.WaitsForBoard, true);
    NewLocationWidgetController* widget = nullptr;
    co_await WaitUntil([&] { return (widget = story.TryResolve<NewLocationWidgetController>()) != nullptr; });
    State == WidgetState::EnableAutoOpen ? widget->EnableAutoOpen() : widget->DisableAutoOpen();
  }
};

// These four stage the board by actions, so that the server stages it alike.

struct ChanceCardOverrideCommandScriptable : InstantStoryCommand {
  std::string ChanceCard;
  static constexpr Members<&ChanceCardOverrideCommandScriptable::ChanceCard> DeclareFields{};

  void Do(StoryResolver& story) override {
    story.Make(Shared::ActionNameWrapper::GetActionIdOverrideChanceCard(ChanceCard));
  }
};

struct ChanceCardOverrideResetCommandScriptable : InstantStoryCommand {
  void Do(StoryResolver& story) override {
    story.Make(Shared::ActionNameWrapper::GetActionIdResetOverrideChanceCard());
  }
};

struct SetNextTileCommandScriptable : InstantStoryCommand {
  std::string TileId, SubTileId = "none";
  using Self = SetNextTileCommandScriptable;
  static constexpr Members<&Self::TileId, &Self::SubTileId> DeclareFields{};

  void Do(StoryResolver& story) override {
    story.Make("set_default_dice_roll");
    const int reach = static_cast<int>(story.User().GetCounter("dice_roll_max").Amount());
    if (std::ranges::any_of(story.User().CurrentPath().GraphData.GetTilesForwardWithDistance(reach),
                            [&](const Shared::TileAhead& ahead) { return ahead.Tile->Id() == TileId; })) {
      story.Make(Shared::ActionNameWrapper::GetActionIdSetTileWeightOneAndOtherZero(TileId, SubTileId));
    }
  }
};

struct ReturnTileWeightsCommandScriptable : InstantStoryCommand {
  void Do(StoryResolver& story) override { story.Make(Shared::Consts::Actions::RETURN_TUTORIAL_TILE_WEIGHTS); }
};

const Register<
    ShowDefaultMainUI, ClearMainUICommandScriptable, TopPanelUICommandScriptable, LockPlayerHealthBarCommandScriptable,
    BetButtonCommandScriptable, WaitWhileIsStepPlayingCommandScriptable, TakeBoardCommandScriptable,
    WaitBattleCommandScriptable, NewLocationWidgetCommandScriptable, ChanceCardOverrideCommandScriptable,
    ChanceCardOverrideResetCommandScriptable, SetNextTileCommandScriptable, ReturnTileWeightsCommandScriptable>
    classes;

}  // namespace
}  // namespace Zendrik::Game
