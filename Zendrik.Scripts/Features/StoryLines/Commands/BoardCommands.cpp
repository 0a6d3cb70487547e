#include <algorithm>

#include "Engine/Interface/ScrollView.h"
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

// These commands of the story lines control the board: the panels around it, the dice, and what the next roll will
// bring.
namespace Zendrik::Game {
namespace {

class TemporaryFlag {
 public:
  TemporaryFlag(bool& flag, bool value) : _flag(flag), _before(std::exchange(flag, value)) {}
  TemporaryFlag(const TemporaryFlag&) = delete;
  ~TemporaryFlag() { _flag = _before; }

 private:
  bool& _flag;
  const bool _before;
};

// While this object exists, a finished base can lead the player to the next one. Usually, it has to wait until the
// story line has ended.
struct LetsPlayerBuild : TemporaryFlag {
  explicit LetsPlayerBuild(StoryResolver& story) : TemporaryFlag(story.WaitsForBoard, true) {}
};

void SetPresenterShown(UIViewPresenterBase& presenter, bool isShown) {
  if (presenter.ViewIsShowed().Value() == isShown) return;
  if (isShown) {
    presenter.ShowView(/*useAnimation=*/false);
  } else {
    presenter.HideView(/*useAnimation=*/false);
  }
}

struct ShowDefaultMainUI : StoryLineCommandScriptable {
  // Lets the board look as usual after a lesson. If the player is somewhere else, the command waits until they are
  // back.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const LetsPlayerBuild meanwhile(story);  // while this command waits, the player can go on building in the base
    const GameStateMachineModel& states = story.Resolve<GameStateMachineModel>();
    co_await WaitUntil([&] { return states.IsIn<PathState>() && !states.IsSwitchingState(); });

    // While the character makes a step on the board, the panels may be hidden, for example to show a fork or the result
    // of a boss fight. Afterwards, the board itself shows them again.
    const PathSceneRoot& board = *story.Resolve<PathSceneProvider>().Root();
    const bool isCharacterBusy = board.IsMakingDecision || board.IsStepPlaying.Value();
    if (!isCharacterBusy) ShowPanels(story);
    story.Resolve<EventsPanelViewModel>().Show();      // the board wouldn't show this panel again
    story.Resolve<CustomizeScreenViewModel>().Hide();  // the choice of a character, if it is still open
    DiceRollButton::CanHold = true;                    // allows auto roll, which a lesson may have forbidden
  }

  static void ShowPanels(const StoryResolver& story) {
    SetPresenterShown(story.Resolve<DungeonScreenUIPresenter>(), true);  // the panel over the board itself
    SetPresenterShown(story.Resolve<BottomPanelUIPresenter>(), true);
    SetPresenterShown(story.Resolve<MapBtnUIPresenter>(), true);  // also shows the line of the chat
    SetPresenterShown(story.Resolve<DiceRollUIPresenter>(), true);
    SetPresenterShown(story.Resolve<TopPanelUIPresenter>(), true);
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
    panel->ShowView(/*useAnimation=*/false);
    panel->View()->Rates->Owner().SetActive(XbetBtnVisible);  // the button for the bet
    map->SetButtonRootState(MapVisible);
  }
};

struct WaitWhileIsStepPlayingCommandScriptable : StoryLineCommandScriptable {
  bool WaitForStepPlaying = false;
  static constexpr Members<&WaitWhileIsStepPlayingCommandScriptable::WaitForStepPlaying> DeclareFields{};

  // Waits until the character stands still on the board. If WaitForStepPlaying is true, first waits until it begins to
  // walk.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Ref<PathSceneRoot> board = co_await WaitRoot<PathSceneProvider>(story);
    // After the game was loaded, the first step needn't wait here: the next one waits for the character anyway,
    // before it begins on the board (TakeBoardCommandScriptable).
    const bool isFirstStepOfStory = story.CompletedSteps == 0;
    if (isFirstStepOfStory) co_return;
    // The counter "step" isn't about the story: it says how many tiles the character still has to walk after the last
    // roll.
    const bool hasTilesToWalk = story.User().GetCounter("step").Amount() != 0;
    if (!hasTilesToWalk) co_return;

    if (WaitForStepPlaying) co_await WaitUntil([&] { return !board || board->IsStepPlaying.Value(); });
    co_await WaitUntil([&] { return !board || !board->IsStepPlaying.Value(); });
  }
};

struct TakeBoardCommandScriptable : StoryLineCommandScriptable {
  std::string UiElementId;  // the element that the lesson explains, if this may disappear
  bool HoldsDice = false;   // forbids rolling until the lesson has begun
  using Self = TakeBoardCommandScriptable;
  static constexpr Members<&Self::UiElementId, &Self::HoldsDice> DeclareFields{};

  // Begins a lesson on the board: waits until nothing else happens there, and locks the screen.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const LetsPlayerBuild meanwhile(story);  // while this command waits, the player can go on building in the base
    std::optional<TemporaryFlag> keepsFromRolling;  // forbids rolling until this function ends
    if (HoldsDice) keepsFromRolling.emplace(DiceRollButton::CanRoll, false);

    const auto& bubble = story.Resolve<StoryLineBubbleViewModel>();
    // TakePlace waits until this function returns true, and then locks the screen.
    co_await TakePlace(story, [&] {
      if (bubble.IsShowed()) return false;  // another lesson is using the speech bubble
      const bool isSubjectThere =
          UiElementId.empty() || UIElementReferencesProvider::TryGetUiReferenceById(UiElementId);
      return isSubjectThere && TryToFreeBoard(story);
    });

    if (UiElementId.empty()) co_return;
    const Ref<Engine::Rectangle> element = UIElementReferencesProvider::TryGetUiReferenceById(UiElementId);
    story.Subject = element;  // if it disappears, StoryLineController begins the lesson again
    // The player may have scrolled it out of sight. What lessons explain stands at the top of its list.
    Engine::ScrollView* const list = element ? element->Owner().FindInParents<Engine::ScrollView>() : nullptr;
    if (list) list->SetNormalizedPosition({0, 1});
  }

  bool EndsWithOtherRuns() const override { return false; }

  // Returns whether the lesson can begin. Called in each frame until then. Switches auto roll off, because one roll
  // would follow the other, and the board would never be free.
  static bool TryToFreeBoard(const StoryResolver& story) {
    IDiceRollProvider* const dice = DiceOnBoard(story);
    if (!dice) return false;

    const bool isAutoRollOn = story.Resolve<ClientData>().IsAutoDiceRoll.Value();
    if (isAutoRollOn) dice->DisableAuto();
    return IsBoardAtRest(story, *dice) && !IsAttackDue(story.User()) &&
           story.User().Metadata().Actions.Get("dice_roll").Requirement->IsMet(story.User());
  }

  static IDiceRollProvider* DiceOnBoard(const StoryResolver& story) {
    const GameStateMachineModel& states = story.Resolve<GameStateMachineModel>();
    const bool isOnBoard =
        states.IsIn<PathState>() && !states.IsSwitchingState() && states.State()->IsActivatablesCompleted();
    return isOnBoard ? story.TryResolve<IDiceRollProvider>() : nullptr;
  }

  static bool IsBoardAtRest(const StoryResolver& story, const IDiceRollProvider& dice) {
    return !dice.IsExecuting() && story.Resolve<BoardRest>().IsFree() &&
           !story.Resolve<ScenariosService>().NeedWait() && ShowsNoScreen(story, PopupTriggerEvent::PathIdle) &&
           story.Resolve<BottomPanelUIPresenter>().ViewIsShowed().Value();
  }

  static bool IsAttackDue(Shared::IUser& user) {
    return user.GetCounter("raid_availability_points").Amount() != 0 ||
           user.GetCounter("heist_availability_points").Amount() != 0;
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

struct NewLocationWidgetCommandScriptable : StoryLineCommandScriptable {
  enum class WidgetState { EnableAutoOpen, DisableAutoOpen };

  WidgetState State = WidgetState::EnableAutoOpen;
  static constexpr Members<&NewLocationWidgetCommandScriptable::State> DeclareFields{};

  // Decides whether the panel that announces a new location opens by itself. If the player isn't on the board, the
  // command waits until they are back.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const LetsPlayerBuild meanwhile(story);  // while this command waits, the player can go on building in the base
    NewLocationWidgetController* widget = nullptr;
    co_await WaitUntil([&] {
      widget = story.TryResolve<NewLocationWidgetController>();
      return widget != nullptr;
    });
    if (State == WidgetState::EnableAutoOpen) {
      widget->EnableAutoOpen();
    } else {
      widget->DisableAutoOpen();
    }
  }
};

// The next four commands decide what the player will meet on the board.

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

  // Makes the next rolls lead only to tiles of the kind TileId, so that the player gets what the lesson is about.
  // ReturnTileWeightsCommandScriptable makes all rolls random again. Some kinds of tiles turn into another kind when
  // the player gets there: SubTileId says into which one, and "none" leaves it to chance.
  void Do(StoryResolver& story) override {
    story.Make("set_default_dice_roll");  // makes sure that a roll gives 1 to 6, as usual
    const int maxSteps = static_cast<int>(story.User().GetCounter("dice_roll_max").Amount());
    const auto tilesAhead = story.User().CurrentPath().GraphData.GetTilesForwardWithDistance(maxSteps);
    const bool isInReach =
        std::ranges::any_of(tilesAhead, [&](const Shared::TileAhead& ahead) { return ahead.Tile->Id() == TileId; });
    if (isInReach) story.Make(Shared::ActionNameWrapper::GetActionIdSetTileWeightOneAndOtherZero(TileId, SubTileId));
  }
};

// Lets rolls lead to all kinds of tiles again.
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
