/*
 * Tests the queues that decide what appears over the game: popups, the HUD's views, the screens
 * and buttons that follow the game state, and widgets. The fixtures build on each other, from a
 * test player through the HUD's manager to the widget queue. Popups and panels write a letter to a
 * shared Log when they show, so a string such as "cbe" proves both the order and that nothing came
 * twice. Time passes only through Step and Run, so a test must let frames go by before it looks at
 * the result.
 */
#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Hud/ButtonsInteractableController.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/Interface/Hud/UIStateMachine.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Popups/StatePopupFilter.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Interface/Screens/Tests/ScreenTest.h"
#include "Zendrik.Scripts/Interface/Widgets/GenericWidget.h"
#include "Zendrik.Scripts/Interface/Widgets/WidgetsManager.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game::QueueTests {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using enum PopupTriggerEvent;

struct NoteModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  static constexpr Members<&NoteModel::IsActive> DeclareFields{};
};
struct NoteViewModel : BlurSingletonViewModel<NoteModel> {
  using BlurSingletonViewModel::BlurSingletonViewModel;
};
struct MissingNoteViewModel : NoteViewModel {
  using NoteViewModel::NoteViewModel;
};
struct StripViewModel : SingletonViewModel<NoteModel> {};
struct NoteUIPresenter : SingletonUIPresenter<UIView> {};

const Engine::Register<NoteModel> noteClasses;

class Queues : public ScreenTest {
 protected:
  // Each row pairs a screen class with its asset. MissingNoteViewModel is given "None", for which
  // there is no content, so that loading it fails.
  Queues()
      : ScreenTest({{"Screens/NoteScreens.json", R"({ "ScreenRows": { "Rows": [["NoteViewModel", "Note"],
                      ["StripViewModel", "Note"], ["NoteUIPresenter", "Note"], ["MissingNoteViewModel", "None"]] } })"},
                    {"Note.json", R"({ "UIBindingBrain": {}, "UIView": {} })"}}) {}

  Shared::TestPlayer Player{R"({"counters": {"energy": "default", "rate": "default"}, "actions": {"empty": {}},
      "story_line": {"tutorial": {"complete_step_action": "empty"}},
      "story_line_steps": {"first": {"story_line_step": {"story_line": "tutorial"}}}})"};
  std::string Log;
};

class Popups : public Queues {
 protected:
  // It writes its letter, and shows until that is closed.
  std::unique_ptr<IPopupExecutor> Popup(char name, int sortIndex = 0, PopupTriggerEvent mask = Any,
                                        bool overLocked = false) {
    // The entry in Open is made only when the popup is shown.
    const auto show = [this, name](PopupTriggerEvent) {
      Log += name;
      return Open[name].GetAwaiter();
    };
    return std::make_unique<SimpleTaskExecutor>(show, sortIndex, mask, overLocked);
  }
  // Works only for a popup that has been shown; for others `at` throws. The frames afterwards let
  // the manager notice the end and start the next popup.
  void Close(char name) {
    Open.at(name).Complete();
    Step(3);
  }

  // Declared before the manager and so destroyed after it. Popups that are still open at the end
  // of a test keep their Deferred until the manager is gone.
  std::map<char, Framework::Deferred<>> Open;
  PopupManager Manager;
};

TEST_F(Popups, ATriggerRunsThoseThatMatchInTheirOrder) {
  Manager.AddRootPopup(Popup('a', 20, PathIdle));
  Manager.AddRootPopup(Popup('b', 10, AnyPath));
  Manager.AddRootPopup(Popup('c', 10));
  Manager.AddRootPopup(Popup('d', 0, GlobalMapIdle));
  EXPECT_TRUE(Manager.HasAwaitingPopups({PathIdle}));

  const Awaiter<> run = Manager.TryExecute(AnyPath);
  // A run is already under way, so this call returns at once and starts nothing. That is why d is
  // still waiting at the end.
  EXPECT_TRUE(Manager.TryExecute(GlobalMapIdle).IsCompleted());
  Step();
  // b and c have the same sort index, and the one added later goes first. e is added during the
  // run and still takes part in it.
  EXPECT_EQ(Log, "c");
  Manager.AddRootPopup(Popup('e', 99));
  for (const char name : {'c', 'b', 'e'}) Close(name);
  EXPECT_EQ(Log, "cbe");
  EXPECT_TRUE(run.IsCompleted());
  EXPECT_FALSE(Manager.IsExecutingPopups());
  EXPECT_FALSE(Manager.HasAwaitingPopups({TileActivityEnd, BuilderIdle}));
  // The second number is the place in the queue, not the sort index: a was added with 20 and is
  // listed with 1.
  EXPECT_THAT(Manager.GetAwaitingPopUps(),
              ElementsAre("SimpleTaskExecutor(0:0:GlobalMapIdle)", "SimpleTaskExecutor(0:1:PathIdle)"));
}

TEST_F(Popups, OneComesOverAnotherUnlessThatIsLocked) {
  Manager.AddOverPopup(Popup('a'));
  Forget(Manager.TryExecute(PathIdle));
  Manager.AddRootPopup(Popup('d'));
  Manager.AddOverPopup(Popup('b', 0, Any, true));
  Step();
  Manager.AddOverPopup(Popup('c'));
  Close('a');
  // b came up over a, but is locked itself, so c has to wait until b closes. d is a root popup and
  // waits until nothing lies over the root any more.
  EXPECT_EQ(Log, "ab");
  // The place of a stays in the list, empty, as long as b is open above it.
  EXPECT_EQ(Manager.CurrentPopups()[0], nullptr);
  for (const char name : {'b', 'c', 'd'}) Close(name);
  EXPECT_EQ(Log, "abcd");
  EXPECT_EQ(Manager.CurrentPopups().Count(), 0u);
}

TEST_F(Popups, OneThatGoesWrongHoldsNothingUp) {
  std::optional<NoteViewModel> note;
  MissingNoteViewModel missing(Blur());
  NoteUIPresenter presenter;
  const auto of = [](BindingViewModel& screen) {
    return std::make_unique<SimpleViewModelPopupExecutor>(screen, nullptr, 0, Any, false);
  };
  const struct {
    const char* What;
    std::function<std::unique_ptr<IPopupExecutor>()> Make;
    std::function<void()> AfterStart;
    bool LogsError, Fails;
  } cases[] = {
      {"throws",
       [] {
         return std::make_unique<SimpleTaskExecutor>([](auto) -> Awaiter<> { throw Framework::Error("Torn"); }, 0, Any,
                                                     false);
       },
       [] {}, true, true},
      {"is abandoned", [&] { return Popup('x'); }, [&] { Open.erase('x'); }, false, false},
      {"can't be loaded", [&] { return of(missing); }, [] {}, true, false},
      {"is hidden before it shows", [&] { return of(*note); }, [&] { note->Hide(); }, false, false},
      {"is destroyed", [&] { return of(*note); }, [&] { Step(), note.reset(); }, false, false},
      {"is a presenter hidden before it shows",
       [&] { return std::make_unique<SimplePresenterPopupExecutor>(presenter, true, nullptr, nullptr, 0, Any, false); },
       [&] { presenter.HideView(); }, false, false},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.What);
    note.emplace(Blur());
    std::unique_ptr<IPopupExecutor> popup = test.Make();
    // Taken before the popup moves to the manager, because the pointer is empty afterwards.
    const Awaiter<> completion = popup->WaitCompletion();
    Manager.AddRootPopup(std::move(popup));
    const Awaiter<> run = Manager.TryExecute(PathIdle);
    // Even a popup that throws ends the run only in a later frame, which leaves AfterStart time to
    // act in between.
    ASSERT_FALSE(run.IsCompleted());
    test.AfterStart();
    Step();
    EXPECT_TRUE(run.IsCompleted() && completion.IsCompleted());
    EXPECT_EQ(completion.IsFailed(), test.Fails);
    // TakeErrors also empties the log, so each case sees only its own errors.
    EXPECT_EQ(TakeErrors().empty(), !test.LogsError);
  }
}

TEST_F(Popups, EnergyIsOfferedOnlyWhileItIsShort) {
  NoteViewModel note(Blur());
  Player.SetCounter("rate", 5);
  // The rate is 5. With 5 energy there is enough and nothing is offered; with 4 the popup comes up
  // and its callback writes the single '!'.
  for (const int energy : {5, 4}) {
    Player.SetCounter("energy", energy);
    Manager.AddRootPopup(
        std::make_unique<EnergySituationalPackPopupExecutor>(Player.User, note, [&] { Log += '!'; }, 0, Any, false));
    Forget(Manager.TryExecute(PathIdle));
    Step();
    EXPECT_EQ(Manager.IsExecutingPopups(), energy == 4);
  }
  EXPECT_EQ(Log, "!");
}

class Hud : public Queues {
 protected:
  UIManager Manager{Player.User};
};

TEST_F(Hud, BringsBackWhatItHasHidden) {
  NoteUIPresenter top, bottom, chat;
  StripViewModel health, tips;
  ViewModel<> offers;
  auto map = std::make_unique<NoteUIPresenter>();
  Manager.Add(Views::TopPanel, top, [&] { Log += 'T'; });
  Manager.Add(Views::BottomPanel, bottom);
  Manager.Add(Views::ChatPreview, chat);
  Manager.Add(Views::MapButton, *map);
  Manager.Add(Views::PlayerHealthBar, health);
  Manager.Add(Views::TournamentTips, tips);
  Manager.Add(Views::OffersHUDPanel, offers);
  const auto shown = [&] {
    Step();
    std::string flags;
    for (const AnyScreen& screen : {AnyScreen(top), {bottom}, {chat}, {health}, {tips}, {offers}}) {
      flags += screen.IsShown() ? '1' : '0';
    }
    return flags;
  };
  for (const AnyScreen& screen : {AnyScreen(top), {bottom}, {*map}, {health}, {tips}, {offers}}) screen.SetShown(true);

  Manager.HideViews(Views::BossFight);
  // A second call that hides nothing must not make the manager forget what the first one hid.
  Manager.HideViews(Views::None);
  // The map button is destroyed while hidden, so ShowHidden has to cope with a view that no longer
  // exists.
  map.reset();
  EXPECT_EQ(shown(), "010000");
  Manager.ShowHidden();
  // The chat stays away because it wasn't shown before the hiding. The tips were shown, but are
  // not brought back.
  EXPECT_EQ(shown(), "110101");

  // Hidden by other code this time, so the manager has nothing to bring back.
  top.HideView();
  Manager.ShowHidden();
  EXPECT_EQ(shown(), "010101");
  EXPECT_EQ(Log, "T");

  Player.User.GetStoryLine("tutorial").SetStep(Player.User.GetStoryLineStep("first").Description);
  Manager.HideViews(Views::All);
  // With a tutorial step set, hiding all views leaves the offers shown.
  EXPECT_EQ(shown(), "000001");
}

// A state built with false. Entering it hides the screens of the Empty group, which return with
// the next EmptyState.
struct UngroupedState : IState {
  UngroupedState() : IState(false) {}
  Awaiter<> OnEnter(CancellationToken) override { return Framework::ToAsync(); }
  void OnExit(IState&) override {}
};

TEST_F(Hud, ScreensFollowTheirStateAndButtonsTheirGroups) {
  GameStateMachineModel states;
  UICommander commander;
  ButtonsInteractableController buttons(commander);
  CompositeSceneStateDependenceFilter filter;
  Engine::Scope& session = Scope->CreateChild("Session", [](Engine::ScopeBuilder&) {});
  UIStateMachine machine(session, states, commander, buttons, filter);
  machine.SwitchState(UIStateID::Default);

  EmptyState home;
  UngroupedState away;
  StripViewModel staying, leaving, closed, disposed;
  NoteUIPresenter presenter;
  for (auto* screen : {&staying, &leaving, &closed, &disposed}) {
    commander.AddViewToActivityManagementGroup(*screen, ViewModelGroup::Empty);
    if (screen != &closed) screen->Show();
  }
  commander.AddViewToActivityManagementGroup(presenter, ViewModelGroup::Empty);
  presenter.ShowView();
  Step();
  states.OnGameStateChange.Raise(&home, away);
  EXPECT_FALSE(staying.IsShowed() || leaving.IsShowed() || presenter.ViewIsShowed().Value());
  // Both changes happen while the screens are hidden. A screen that has left the group or been
  // disposed must not return, and neither must `closed`, which was never shown.
  commander.RemoveViewToActivityManagementGroup(leaving, ViewModelGroup::Empty);
  disposed.Dispose();
  states.OnGameStateChange.Raise(&away, home);
  Step();
  EXPECT_TRUE(staying.IsShowed() && presenter.ViewIsShowed().Value());
  EXPECT_FALSE(leaving.IsShowed() || closed.IsShowed() || disposed.IsShowed());

  Shared::AndFlag go(true), bet(true), top(true);
  Shared::ConstFlag step(false);
  buttons.Add(ButtonGroup::GoButton, go);
  buttons.Add(ButtonGroup::PathMainPanel, bet);
  commander.AddInteractableFlagToPathUIButtons(step, ButtonGroup(47));
  buttons.Add(ButtonGroup::PathTopPanel, top);
  // The top panel was added after the flag and is still disabled by it: a new button takes on the
  // flags already set for its group.
  EXPECT_TRUE(go.Value() && bet.Value() && !top.Value());
  {
    Shared::ConstFlag raid(false);
    commander.AddInteractableFlagToPathUIButtons(raid, ButtonGroup::All);
    // Removing with All takes the flag away although it was added for a narrower group. From here
    // on only `raid` disables the three, until the block ends and destroys it.
    commander.RemoveInteractableFlagFromPathUIButtons(step, ButtonGroup::All);
    EXPECT_FALSE(go.Value() || bet.Value() || top.Value());
  }
  EXPECT_TRUE(go.Value() && bet.Value() && top.Value());

  // Disposing the scope ends the state machine's listening, so the next change of state hides
  // nothing.
  session.Dispose();
  states.OnGameStateChange.Raise(&home, away);
  EXPECT_TRUE(staying.IsShowed());
}

// It writes its letter whenever it is shown.
struct Panel : WidgetViewModel<> {
  // Marked as attached from the start, since no real view is loaded for it.
  Panel(char name, std::string& log) : Name(name), Log(log) { IsAttached.SetValue(true); }
  Awaiter<> Activate() override {
    Log += Name;
    if (Throws) throw Framework::Error("Torn");
    return WidgetViewModel::Activate();
  }

  char Name;
  std::string& Log;
  bool Throws = false;
};

template <WidgetPriority Urgency>
struct Widget : BaseWidgetExecutor {
  Widget(IUIFeedbackContext& feedback, Panel& panel)
      : BaseWidgetExecutor(Urgency, std::make_unique<WidgetGenericExecutorStrategy<Panel>>(feedback, panel)) {}
};

class Widgets : public Hud {
 protected:
  // The queue is ticked before each frame. The default of 8 frames is enough for one panel to go
  // and the next to come up.
  void Run(int frames = 8) {
    while (frames-- > 0) Queue.Tick(), Step(1);
  }
  void Close(Panel& panel) {
    // A failed ASSERT leaves only this helper, and the test itself goes on.
    ASSERT_TRUE(panel.IsShown().Value()) << panel.Name;
    panel.Close();
    Run();
  }

  // Members are destroyed from the last to the first: the queue goes before the widgets, and these
  // go before the panels they refer to.
  Panel Pvp{'p', Log}, Raid{'r', Log}, Biome{'b', Log};
  Widget<WidgetPriority::PvpNotify> PvpWidget{Feedback(), Pvp};
  Widget<WidgetPriority::RaidHeist> RaidWidget{Feedback(), Raid};
  Widget<WidgetPriority::BiomePanel> BiomeWidget{Feedback(), Biome};
  WidgetsManager Queue{Manager, Feedback()};
};

TEST_F(Widgets, TheMostUrgentRunsFirstAndInterrupts) {
  Shared::SetFlag screen(true);
  // A flag that is true holds the whole queue back, so nothing is logged until it turns false.
  Feedback().GlobalWidgetsFlag.AddFlag(screen);
  Queue.AddWidget(BiomeWidget);
  Queue.AddWidget(RaidWidget);
  Run();
  EXPECT_EQ(Log, "");
  screen.SetValue(false);
  Run();
  // Added again while it is shown, the widget is queued for a second turn, so it has to be closed
  // twice before the biome panel comes.
  Queue.AddWidget(RaidWidget);
  Run();
  EXPECT_EQ(Log, "r");
  Close(Raid);
  Close(Raid);
  Queue.AddWidget(PvpWidget);
  Run();
  // The more urgent widget has interrupted the biome panel, which returns once that closes. This
  // gives the last "pb" in the log.
  EXPECT_FALSE(Biome.IsShown().Value());
  Close(Pvp);
  EXPECT_TRUE(Feedback().WidgetsQueueIsActive);
  // One whose hide is almost over makes way, and does not come again.
  Biome.HideAlmostEnded();
  Run();
  EXPECT_EQ(BiomeWidget.ExecutingState().Value(), WidgetExecutingState::AlmostEnded);
  Close(Biome);
  EXPECT_EQ(BiomeWidget.ExecutingState().Value(), WidgetExecutingState::None);
  EXPECT_EQ(Log, "rrbpb");
  EXPECT_FALSE(Feedback().WidgetsQueueIsActive);
}

TEST_F(Widgets, HidingTheHudPutsOneOffAndNeverStartsTwo) {
  for (const int framesHidden : {0, 1, 20}) {
    SCOPED_TRACE(framesHidden);
    Log.clear();
    Queue.AddWidget(RaidWidget);
    Run();
    Manager.HideViews(Views::All);
    Run(framesHidden);
    // Checked only after 20 frames, as a shorter pause may end before the panel has gone.
    if (framesHidden == 20) EXPECT_FALSE(Raid.IsShown().Value());
    Manager.ShowHidden();
    Manager.ShowHidden();
    Queue.AddWidget(BiomeWidget);
    Run();
    // The raid panel comes back exactly once, even after two calls of ShowHidden, and keeps its
    // turn before the biome panel.
    EXPECT_EQ(Log, "rr");
    Close(Raid);
    Close(Biome);
    EXPECT_EQ(Log, "rrb");
  }
}

TEST_F(Widgets, OneThatGoesWrongHoldsNothingUp) {
  std::optional<Widget<WidgetPriority::RaidHeist>> widget;
  const struct {
    const char* What;
    std::function<void()> Strike;
    int Frames = 8;
  } cases[] = {
      {"is hidden at once", [&] { Queue.Tick(), Raid.Close(); }},
      {"is removed", [&] { Queue.AddWidget(*widget), Run(), Queue.RemoveAllWidgetsByType(*widget); }},
      {"is destroyed", [&] { Run(), widget.reset(); }},
      {"has no view", [&] { Raid.IsAttached.SetValue(false); }, 170},
      {"throws", [&] { Raid.Throws = true; }},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.What);
    Log.clear();
    Queue.AddWidget(widget.emplace(Feedback(), Raid));
    Queue.AddWidget(BiomeWidget);
    test.Strike();
    Run(test.Frames);
    Close(Biome);
    EXPECT_EQ(Log, "rb");
    EXPECT_FALSE(Feedback().WidgetsQueueIsActive);
  }
  // Taken once for all cases, so this also proves that the other four log no error.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Torn")));
}

}  // namespace
}  // namespace Zendrik::Game::QueueTests
