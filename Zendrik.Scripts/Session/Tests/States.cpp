/*
 * Tests how the game moves between its states, with toy scenes and services that note in a shared
 * diary what is done to them. A switch goes through the state machine, which has scenes loaded,
 * scopes opened and the hooks of the old and the new state called; the tests compare the diary's
 * lines with the expected order. Time passes only through Step, so each wait ends at a known
 * frame. Further tests cover scope ticking under pauses, countdowns, debug labels, timed values,
 * delayed actions and the making of addresses.
 */
#include <gmock/gmock.h>

#include "Engine/Application/Application.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Image.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Zendrik.Scripts/Session/Application/GameConfig.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Commands/ExecuteActionAfterDelayController.h"
#include "Zendrik.Scripts/Session/Development/DebugMessageLog.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/Session/States/SceneState.h"
#include "Zendrik.Scripts/Session/States/StateController.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/Session/Time/ProgressHelper.h"
#include "Zendrik.Scripts/Session/Time/TimedValues.h"

namespace Zendrik::Game {

using Engine::ScopeBuilder;
using testing::ElementsAre;
using testing::IsEmpty;

// Serves as the loading screen too, so the end of loading stands in the same sequence as the
// hooks. Take empties it, so each check sees just the lines since the last one.
struct Diary : ILoadingScreen {
  bool IsOnScreen() const override { return false; }
  std::vector<std::string> Lines;
  void Say(std::string line) { Lines.push_back(std::move(line)); }
  std::vector<std::string> Take() { return std::exchange(Lines, {}); }
  void CompleteProgress() override { Say("loaded"); }
};

struct ToyRoot : SceneRoot {
  ICameraPositionContext* AttachedCameraSystem() const override { return nullptr; }
};

template <char Name>
struct ToyLoader : IStateSceneLoader<ToyRoot> {
  explicit ToyLoader(SceneManager& scenes) : Scenes(scenes) {}
  Awaiter<ToyRoot*> Load(CancellationToken token, LoadProgress) override {
    // Counted at the start, so loads that fail or are called off are included.
    ++Loads;
    const SceneContainer opened = co_await Scenes.OpenScene({"Toy", std::string(1, Name)});
    while (IsSlow) co_await Engine::NextFrame();
    // The exchange makes a failure happen once: the next load succeeds unless the test sets the
    // flag again.
    if (std::exchange(Fails, false)) throw Framework::Error("no scene");
    // Called off while the scene was opening: the scene is closed again, otherwise it would stay
    // loaded with nobody to own it.
    if (token.IsCancelled()) {
      Scenes.CloseSceneAndForget(opened);
      co_return nullptr;
    }
    Engine::Object& top = opened.SceneInstance->Add("Top");
    ToyRoot& root = top.Add<ToyRoot>();
    root.RootObjects = {opened.SceneInstance->Add("Seen")};
    // Handed over inactive; showing the scene is left to the state.
    root.Deactivate();
    co_return &root;
  }
  Awaiter<> Unload() override { return Scenes.CloseSceneByIdAsync(std::string(1, Name)); }

  SceneManager& Scenes;
  int Loads = 0;
  bool Fails = false, IsSlow = false;
};
template <char Name>
using ToyProvider = SceneProvider<ToyLoader<Name>, ToyRoot>;

template <char Name, class Strategy>
struct ToyState : SceneState<ToyProvider<Name>> {
  ToyState(ToyProvider<Name>& scene, SceneRootController<ToyProvider<Name>>& root, Strategy& strategy)
      : SceneState<ToyProvider<Name>>(scene, root, strategy, Scope) {}
  bool IsShown() const {
    // The root is null while no scene is loaded, so it is checked before its objects are used.
    return this->SceneProvider().Root() && this->SceneProvider().Root()->RootObjects[0]->IsActiveInScene();
  }

  // The scene's letter is also the name of the state's scope, so it has to match the names given
  // to CreateScopeModel: "P", "M", "R" and "C".
  static constexpr char Scope[] = {Name, 0};
};
// These four are outside the unnamed namespace, so that they are the classes of Zendrik::Game
// which the state machine switches to by type.
class PathState : public ToyState<'P', DefaultStateStrategy> {
 public:
  using ToyState::ToyState;
};
// With this strategy the scope is loaded on the way in and dropped on the way out, whereas the
// scope of PathState is loaded beforehand by the fixture.
class GlobalMapState : public ToyState<'M', SelfScopeManagerStateStrategy> {
 public:
  using ToyState::ToyState;
};
class CompletedBuilderState : public ToyState<'C', DefaultStateStrategy> {
 public:
  using ToyState::ToyState;
};
class RaidState : public ToyState<'R', ReversSelfScopeManagerStateStrategy> {
 public:
  using ToyState::ToyState;
};

namespace {

// A hook of one state that writes its letter with a plus on activation and a minus on
// deactivation. The plus comes before the wait and the failure, so it shows that activation began,
// not that it succeeded.
template <class TState, char Name>
struct Actor : IStateActivatable<TState>, IStateTickable<TState> {
  explicit Actor(Diary& diary) : Book(diary) {}
  Awaiter<> StateActivateAsync(CancellationToken) override {
    Book.Say({Name, '+'});
    while (IsSlow) co_await Engine::NextFrame();
    if (std::exchange(Fails, false)) throw Framework::Error("no hook");
  }
  void StateDeactivate() override { Book.Say({Name, '-'}); }
  void StateTick() override { ++Ticks; }

  Diary& Book;
  bool IsSlow = false;
  int Ticks = 0;
  // Static, because a test has to set it before the scope that creates the actor exists. Like the
  // other failures it is used up by the first activation that reaches it.
  static inline bool Fails = false;
};

struct Popup : IStateActivatePopUpUIHandler<GlobalMapState>, IStateDeActivatePopUpUIHandler<GlobalMapState> {
  explicit Popup(Diary& diary) : Book(diary) {}
  void OnActivateState(CancellationToken) override { Book.Say("open"); }
  void OnDeactivate() override { Book.Say("close"); }
  Diary& Book;
};
struct Filter : IUIStatePopupFilter {
  // Turns away only Popup, and only while Refuses is set.
  bool CanHandle(const std::type_info& type) const override { return !Refuses || type != typeid(Popup); }
  bool Refuses = false;
};

struct Running : testing::Test {
  // Writes the empty scene that the loaders open. It is static and called in the initializer of
  // Application, since the content has to be there before the application starts.
  static std::filesystem::path ContentIn(const std::filesystem::path& folder) {
    Engine::Files(folder / "Content").Write("Toy.json", "[]");
    return folder / "Content";
  }
  // A frame is 100 ms, so ten of them make a second.
  void Step(int frames = 1) {
    while (frames-- > 0) Application.Frames().Step(std::chrono::milliseconds(100));
  }

  Engine::TemporaryFolder Folder;
  Engine::Application Application{{Folder, ContentIn(Folder)}};
  Diary Book;
  Shared::TestPlayer Player{"{}"};
  Engine::Scope Root{
      "Root", [this](ScopeBuilder& builder) {
        builder.AddInstance(Book);
        builder.AddInstance(Player.User);
        builder.Add<GamePauseStateProvider>();
        builder.Add<GameStateMachineModel>();
        builder.Add<SceneManager>();
        builder.Add<Filter>();
        // Errors that reach the root's handler become lines of the diary, where a second report of
        // the same one would be seen.
        builder.OnException([this](const std::exception_ptr& error) { Book.Say(Framework::Describe(error)); });
      }};
};

struct ScopeLife : Running {
  // Loading ends when the test completes Done or puts an exception into it.
  struct Loader : IScopeLoader<ChatInstaller> {
    Awaiter<> ScopeLoadAsync(CancellationToken) override { return Done.GetAwaiter(); }
    Framework::Deferred<> Done;
  };
  struct Pausable : IScopeStarter<ChatInstaller>, IScopeTickable<ChatInstaller>, IScopeLateTickable<ChatInstaller> {
    explicit Pausable(Diary& diary) : Book(diary) {}
    Awaiter<> ScopeStartAsync(CancellationToken) override { co_return Book.Say("start"); }
    void ScopeTick() override { Book.Say("tick"); }
    void ScopeLateTick() override { Book.Say("late"); }
    Diary& Book;
  };
  struct Unpausable : IScopeTickableUnpausable<ChatInstaller> {
    explicit Unpausable(Diary& diary) : Book(diary) {}
    void ScopeTick() override { Book.Say("always"); }
    Diary& Book;
  };

  ScopeModel Model{Root, "Chat", [](ScopeBuilder& builder) {
                     builder.Add<ScopeInitializer<ChatInstaller>>();
                     builder.Add<Pausable>();
                     builder.Add<Unpausable>();
                     builder.Add<Loader>();
                   }};
  // Only to be used while the model has a scope, that is between Load and Destroy.
  Framework::Deferred<>& Loaded() { return Model.LifetimeScope()->Resolve<Loader>().Done; }
};

TEST_F(ScopeLife, TicksWaitForTheStartAndObeyTheDeepestPause) {
  const Awaiter<> load = Model.Load();
  Step();
  // Until the loader is done only the late tick runs; the start and both other ticks wait.
  EXPECT_THAT(Book.Take(), ElementsAre("late"));
  EXPECT_FALSE(load.IsCompleted());
  Loaded().Complete();
  // Completing the loader completes Load at once, without another frame, while the start itself
  // comes with the next one.
  EXPECT_TRUE(load.IsCompleted());
  Step();
  EXPECT_THAT(Book.Take(), ElementsAre("start", "always", "tick", "late"));

  auto& pause = Root.Resolve<GamePauseStateProvider>();
  // The held pause is the deeper one and wins over the state set after it, so even the unpausable
  // tick stops. When the hold is released the Unscaled state shows, in which only the unpausable
  // tick runs.
  auto dialog = pause.Hold(PauseState::Full);
  pause.SetPauseState(PauseState::Unscaled);
  Step();
  EXPECT_THAT(Book.Take(), IsEmpty());
  dialog.reset();
  Step();
  EXPECT_THAT(Book.Take(), ElementsAre("always"));
}

TEST_F(ScopeLife, AFailedLoaderIsReportedOnceAndTheOpenerWaitsUntilTheScopeGoes) {
  const Awaiter<> load = Model.Load();
  Step();
  Loaded().ThrowException(std::make_exception_ptr(Framework::Error("broken")));
  Step();
  // The error is reported once, the late tick goes on, and neither the start nor the other ticks
  // come.
  EXPECT_THAT(Book.Take(), ElementsAre("late", "broken", "late"));
  EXPECT_FALSE(load.IsCompleted());
  // Destroying the scope releases the waiting opener with a cancellation, and the model can then
  // be loaded again.
  Model.Destroy();
  EXPECT_THROW(load.GetResult(), Framework::CancelledError);

  const Awaiter<> again = Model.Load();
  Loaded().Complete();
  Step();
  EXPECT_NO_THROW(again.GetResult());
}

struct GameStates : Running {
  template <char Name, class TState>
  static void AddState(ScopeBuilder& builder) {
    builder.Add<ToyLoader<Name>>();
    builder.Add<ToyProvider<Name>>();
    builder.Add<SceneRootController<ToyProvider<Name>>>();
    builder.Add<TState>();
  }
  template <class TScope, class TState, char... Actors>
  static void InstallState(ScopeBuilder& builder) {
    builder.Add<ScopeInitializer<TScope>>();
    // Actors are added in the order of their letters, and their hooks are called in that order, so
    // 'a' comes before 'b' in the diary.
    builder.Add<StateController<TScope, TState>>();
    (builder.Add<Actor<TState, Actors>>(), ...);
    builder.Add<StateUIPopupActivator<TState>>();
  }

  // Also called by a test in the middle, to open a second session on the same root after the first
  // was disposed.
  void SetUp() override {
    using enum Engine::As;
    Session = Root.CreateChild("Session", [](ScopeBuilder& builder) {
      const Engine::ServiceRow table[] = {{"ClientData"},
                                          {"SceneStage"},
                                          {"ScopesManager"},
                                          {"EmptyState"},
                                          {"DefaultStateStrategy", Itself},
                                          {"SelfScopeManagerStateStrategy", Itself},
                                          {"ReversSelfScopeManagerStateStrategy", Itself},
                                          {"ZendrikStateMachine"},
                                          {"GameStateMachineSwitchStateController"}};
      builder.Add(table);
      builder.Add<Popup>();
      AddState<'P', PathState>(builder);
      AddState<'M', GlobalMapState>(builder);
      AddState<'R', RaidState>(builder);
      AddState<'C', CompletedBuilderState>(builder);
    });
    // The scopes of the map and the raid are only described here, while that of the path is loaded
    // at once and exists before the first switch.
    Scopes().CreateScopeModel("M", InstallState<GlobalMapInstaller, GlobalMapState, 'm'>);
    Scopes().CreateScopeModel("R", InstallState<RaidInstaller, RaidState, 'r'>);
    Framework::Forget(Scopes().CreateScopeModel("P", InstallState<PathInstaller, PathState, 'a', 'b'>).Load());
    Step();
  }
  ScopesManager& Scopes() { return Session->Resolve<ScopesManager>(); }
  ZendrikStateMachine& Machine() { return Session->Resolve<ZendrikStateMachine>(); }
  template <char Name>
  auto& OnBoard() {
    return Scopes().Get("P").LifetimeScope()->Resolve<Actor<PathState, Name>>();
  }
  // Runs six frames and then takes the result, so an error of the operation is thrown here, where
  // EXPECT_THROW can see it.
  void Finish(const Awaiter<>& operation) {
    Step(6);
    operation.GetResult();
  }

  // Lives in the root, so it stays valid when the session is disposed.
  GameStateMachineModel& Model = Root.Resolve<GameStateMachineModel>();
  Engine::Ref<Engine::Scope> Session;
};

TEST_F(GameStates, HooksScenesAndScopesFollowTheSwitches) {
  Finish(Machine().SwitchToPathAsync());
  EXPECT_THAT(Book.Take(), ElementsAre("a+", "b+", "loaded"));
  EXPECT_TRUE(Machine().GetState<PathState>()->IsShown());
  EXPECT_GT(OnBoard<'a'>().Ticks, 0);
  // Asking for the state one is already in is an error.
  EXPECT_THROW(Finish(Machine().SwitchToPathAsync()), Framework::InvalidOperationError);

  const Awaiter<> toMap = Machine().SwitchToGlobalMap();
  // The path stops ticking as soon as the switch begins; the count is compared again after it.
  const int ticks = OnBoard<'a'>().Ticks;
  EXPECT_TRUE(Model.Flag.Value());
  // A switch is under way, so this request is dropped: its awaiter ends without error and the raid
  // is not entered.
  EXPECT_NO_THROW(Model.SwitchState(*Machine().GetState<RaidState>()).GetResult()) << "is dropped";
  Finish(toMap);
  EXPECT_THAT(Book.Take(), ElementsAre("a-", "b-", "m+", "open"));
  EXPECT_FALSE(Model.Flag.Value());
  EXPECT_FALSE(Machine().GetState<PathState>()->IsShown());
  EXPECT_EQ(OnBoard<'a'>().Ticks, ticks);

  // From here on the popup is filtered out, so neither "open" nor "close" appears, though it was
  // opened before.
  Root.Resolve<Filter>().Refuses = true;
  Finish(Machine().SwitchToRaid());
  EXPECT_THAT(Book.Take(), ElementsAre("m-", "r+"));
  EXPECT_EQ(Scopes().Get("M").LifetimeScope(), nullptr);

  Finish(Machine().SwitchBack<PathState>());
  EXPECT_THAT(Book.Take(), ElementsAre("r-", "m+")) << "the empty state between is passed over";
  // With true the way back is forgotten: there is no previous state, and the map's scene has been
  // unloaded. The path's scene was kept all along, hence a single load.
  Finish(Machine().SwitchToPathAsync(true));
  EXPECT_EQ(Machine().PreviousState(), nullptr);
  EXPECT_EQ(Session->Resolve<ToyLoader<'P'>>().Loads, 1);
  EXPECT_EQ(Machine().GetState<GlobalMapState>()->SceneProvider().Root(), nullptr);
}

// The first hook hangs, the state is left, and only then does the hook go on, once normally and
// once with an error. The second hook never begins but is still told to deactivate.
TEST_F(GameStates, AnActivationThatIsCalledOffGoesNoFurtherAndFailsNobody) {
  int failures = 0;
  const Framework::Listener heard(Model.OnActivationFailed, [&](const auto&...) { ++failures; });
  std::string logged;
  const Framework::Listener log(Engine::Log::Written(), [&](const auto& entry) { logged += entry.Text; });
  for (const bool fails : {false, true}) {
    OnBoard<'a'>().IsSlow = true;
    // The switch ends although the hook still hangs, so activation goes on behind it.
    Finish(Machine().SwitchToPathAsync());
    Finish(Machine().SwitchToEmptyAsync());
    OnBoard<'a'>().Fails = fails;
    OnBoard<'a'>().IsSlow = false;
    Step(2);
    EXPECT_THAT(Book.Take(), ElementsAre("a+", "a-", "b-"));
    // The flag is used up, so the hook did run on to its end after the state was left.
    EXPECT_FALSE(OnBoard<'a'>().Fails);
    // The error is logged but raises no OnActivationFailed. The text is never cleared, so the
    // round without an error has to come first.
    EXPECT_EQ(logged.find("no hook") != std::string::npos, fails);
  }
  EXPECT_EQ(failures, 0);
  EXPECT_EQ(OnBoard<'a'>().Ticks, 0);
  EXPECT_FALSE(Machine().GetState<PathState>()->IsActivatablesCompleted());
}

TEST_F(GameStates, NeitherAnErrorNorAReloadInASwitchBlocksTheNext) {
  Finish(Machine().SwitchToPathAsync());
  Session->Resolve<ToyLoader<'R'>>().Fails = true;
  // The switch passes on the scene's own error, and the next switch starts as usual.
  EXPECT_THAT([&] { Finish(Machine().SwitchToRaid()); }, testing::ThrowsMessage<Framework::Error>("no scene"));
  Finish(Machine().SwitchToPathAsync());
  ASSERT_TRUE(Model.IsIn<PathState>());

  const Awaiter<> cutShort = Machine().SwitchToRaid();
  ASSERT_TRUE(Model.IsSwitchingState());
  // Disposing of the session in the middle of a switch cancels the switch for the one who waits
  // for it.
  Session->Dispose();
  EXPECT_THROW(cutShort.GetResult(), Framework::CancelledError);
  Step(3);
  Book.Take();

  SetUp();
  Finish(Machine().SwitchToPathAsync());
  Session->Dispose();
  // Disposing also deactivates the current state, within the call and without another frame.
  EXPECT_THAT(Book.Take(), ElementsAre("a+", "b+", "loaded", "a-", "b-"));
}

TEST_F(GameStates, WhereNobodyGetsInTheBoardComesBack) {
  int ledBack = 0;
  const Framework::Listener heard(Machine().OnLedBack, [&] { ++ledBack; });
  const auto isOnBoard = [&] { return Model.IsIn<PathState>() && Model.State()->IsActivatablesCompleted(); };
  Finish(Machine().SwitchToPathAsync());
  Book.Take();

  Session->Resolve<ToyLoader<'M'>>().Fails = true;
  // The caller sees a cancellation and not the scene's error, because the failed switch has been
  // replaced by the way back to the path, whose hooks run again.
  EXPECT_THROW(Finish(Machine().SwitchToGlobalMap()), Framework::CancelledError);
  EXPECT_TRUE(isOnBoard());
  EXPECT_THAT(Book.Take(), ElementsAre("a-", "b-", "a+", "b+"));

  // Loaded in advance, it is never left.
  Session->Resolve<ToyLoader<'M'>>().Fails = true;
  EXPECT_THROW(Finish(Machine().SwitchStateInternal<GlobalMapState>(false, true)), Framework::CancelledError);
  EXPECT_TRUE(isOnBoard());
  EXPECT_THAT(Book.Take(), IsEmpty());

  Actor<GlobalMapState, 'm'>::Fails = true;
  // Here the scene and scope are there and only the hook fails, so the switch itself throws
  // nothing. The map is left again and the popup told to close, though it was never opened.
  Finish(Machine().SwitchToGlobalMap());
  EXPECT_TRUE(isOnBoard());
  EXPECT_THAT(Book.Take(), ElementsAre("a-", "b-", "m+", "m-", "close", "a+", "b+"));
  // One for each of the three failures so far, including the one that never left the path.
  EXPECT_EQ(ledBack, 3);

  // Nor does anybody stay between two states.
  Finish(Machine().SwitchToEmptyAsync());
  Session->Resolve<ToyLoader<'C'>>().Fails = true;
  // The start is the empty state, and still the player ends up on the path.
  EXPECT_THROW(Finish(Machine().SwitchToCompletedBuilder()), Framework::CancelledError);
  EXPECT_TRUE(isOnBoard());

  // Services that exist before the switch already fail within it.
  using Installer = CompletedBuilderInstaller;
  // Loaded before the switch, unlike the map's scope, so the failing hook is already there when
  // the switch begins.
  Framework::Forget(Scopes().CreateScopeModel("C", InstallState<Installer, CompletedBuilderState, 'c'>).Load());
  Step();
  Actor<CompletedBuilderState, 'c'>::Fails = true;
  Finish(Machine().SwitchToCompletedBuilder());
  EXPECT_TRUE(isOnBoard());
}

TEST_F(GameStates, ADroppedRequestLeadsNobodyBackToWhereTheyAre) {
  Finish(Machine().SwitchToPathAsync());
  const Awaiter<> toMap = Machine().SwitchToGlobalMap();
  // Dropped, since the switch to the map still runs.
  Finish(Machine().SwitchStateInternal<RaidState>());
  Finish(toMap);
  ASSERT_TRUE(Model.IsIn<GlobalMapState>());
  // The dropped request has left the current state as the previous one. Going back there would
  // lead nowhere, so SwitchBack has to take its template argument, the path.
  ASSERT_EQ(Machine().PreviousState(), Model.State());
  Finish(Machine().SwitchBack<PathState>());
  EXPECT_TRUE(Model.IsIn<PathState>());
}

TEST_F(GameStates, NobodyWaitsForASceneForEver) {
  auto& provider = Session->Resolve<ToyProvider<'P'>>();
  auto& loader = Session->Resolve<ToyLoader<'P'>>();
  // The second call joins the load under way, and Unload calls both off. The load after it is a
  // new one, which makes two in all.
  const Awaiter<> calledOff = provider.Load(), joined = provider.Load();
  Framework::Forget(provider.Unload());
  const Awaiter<> last = provider.Load();
  // Those who were called off are released without an error too.
  Finish(calledOff), Finish(joined), Finish(last);
  EXPECT_EQ(loader.Loads, 2);
  EXPECT_NE(provider.Root(), nullptr);
  // One scene for two loads: the one called off has closed its own.
  EXPECT_EQ(Root.Resolve<SceneManager>().LoadedScenes().size(), 1u);

  Finish(provider.Unload());
  loader.Fails = true;
  // Both share one load, so one failure reaches both.
  const Awaiter<> failing = provider.Load(), sharing = provider.Load();
  EXPECT_THROW(Finish(failing), Framework::Error);
  EXPECT_TRUE(sharing.IsFailed());
  Finish(provider.Load());
  EXPECT_TRUE(provider.IsSceneLoaded().Value());
}

TEST_F(Running, ANewCountdownEndsTheOneBeforeWithoutCollecting) {
  auto& image = Application.World().FirstScene().Add("Bar").Add<Engine::Image>();
  ProgressHelper::AutoCollect(image, [&] { Book.Say("first"); }, 1, {}, true);
  Step(3);
  // The last argument makes the bar run down: after 0.3 of 1 second it stands at 0.7.
  EXPECT_NEAR(image.FillAmount(), 0.7, 0.01);
  ProgressHelper::AutoCollect([](float) {}, [&] { Book.Say("second"); }, 0.45f);
  // The new countdown ends the old one: its bar jumps to its end, which is 0 when running down,
  // and "first" is never written.
  EXPECT_EQ(image.FillAmount(), 0);
  // Now 0.4 of 0.45 seconds have passed, so nothing is collected yet.
  Step(4);
  EXPECT_THAT(Book.Take(), IsEmpty());
  Step(10);
  EXPECT_THAT(Book.Take(), ElementsAre("second"));

  Framework::CancellationSource calledOff;
  ProgressHelper::AutoCollect(image, [&] { Book.Say("third"); }, 0.45f, calledOff.Token());
  calledOff.Cancel();
  Step(10);
  // Cancelling by token also puts the bar at its end, here 1 as this one fills up, and doesn't
  // collect.
  EXPECT_EQ(image.FillAmount(), 1);
  EXPECT_THAT(Book.Take(), IsEmpty());
}

TEST_F(Running, ADebugLabelFollowsItsObjectUntilItMayBeDisposed) {
  Engine::Scene& scene = Application.World().FirstScene();
  Engine::Object& pattern = scene.Add("Label");
  pattern.Add<DebugMessageLogWorld>();
  Pool pool(pattern, scene.Add("Pool"));
  Engine::Object& tile = scene.Add("Tile");
  tile.SetPosition({1, 0, 0});
  bool isDone = false;
  DebugMessageLogManager labels(pool);
  const auto label = labels.Rent(ObjectDebugData({tile, {0, 2, 0}, {}, {}, {}, [&] { return isDone; }})).Instance;

  // The label is hidden with its object and comes back with it.
  for (const bool isShown : {true, false, true}) {
    tile.SetActive(isShown);
    labels.Refresh(true);
    EXPECT_EQ(label->IsActiveInScene(), isShown);
  }
  // The tile's position (1, 0, 0) plus the offset (0, 2, 0).
  EXPECT_EQ(label->Position(), (Engine::Vector3{1, 2, 0}));
  isDone = true;
  labels.Refresh(true);
  // The first refresh after the object is done still shows the label; the second returns it to the
  // pool, which then lends out the same instance.
  EXPECT_TRUE(label->IsActiveInScene());
  labels.Refresh(true);
  EXPECT_EQ(pool.Rent(false).Instance, label);
}

TEST(TimedValues, ForgetOldSamplesAndFollowAtTheirPace) {
  Framework::SetNow now;
  PeriodAverageValue window(now, 1000);
  // At 1600 a window of 1000 ms begins at 600, so the sample from time 0 is gone and 4 and 6
  // remain, with an average of 5.
  for (const auto& [time, value] : {std::pair(0, 2), {700, 4}, {1600, 6}})
    now.Set(time), window.Set(value), window.Update();
  EXPECT_EQ(std::tuple(window.Average(), window.Min(), window.Max()), std::tuple(5.0f, 4, 6));
  now.Set(5000);
  // Both samples are too old by now, but the last value is kept, so the window isn't empty.
  EXPECT_EQ(window.Min(), 6);

  SmoothChangeValue smooth(now, 0, 10, 100);
  smooth.Update();
  smooth.SetTargetValue(25);
  // The pace is 10 per 100 ms, and nothing moves until more than 100 ms have passed. At 5150 that
  // gives 150 * 10 / 100 = 15; the next 200 ms would add 20, but the value stops at the target of
  // 25.
  for (const auto& [time, value] : {std::pair(5100, 0), {5150, 15}, {5350, 25}}) {
    now.Set(time), smooth.Update();
    EXPECT_EQ(smooth.Value(), value);
  }
}

TEST(ActionsAfterDelay, AreRepeatedOnceASecondIfTheyStayAllowed) {
  struct Again : ExecuteActionAfterDelayController {
    explicit Again(Shared::IUser& user) : ExecuteActionAfterDelayController(user, "again") {}
    // No delay before the first action, so the first tick makes it.
    float GetOffset() override { return 0; }
  };
  Shared::TestPlayer player(
      R"({"counters": {"made": "default"}, "actions": {"again": {"reward": {"counter": ["made", 1]}}}})");
  const Engine::TemporaryFolder folder;
  Engine::Application application({folder, {}});
  Again again(player.User);
  Framework::Forget(again.ScopeStartAsync({}));
  // The first tick acts at once and the later ones repeat it a second apart, which makes three
  // actions within these frames.
  for (int i = 0; i < 150; ++i) {
    application.Frames().Run(1);
    again.ScopeTick();
    if (i == 0) EXPECT_EQ(player.Counter("made"), 1);
  }
  EXPECT_EQ(player.Counter("made"), 3);
}

TEST(GameConfig, MakesAUrlOfEachAddress) {
  ClientConfig entry;
  // A bare host gets the scheme http and a closing slash. A full address keeps its scheme and
  // path, but the entry's port replaces its own, 443 instead of 1. The port is written even where
  // it is the scheme's default, and IPv6 brackets are kept.
  entry.ServerAddresses = {{"127.0.0.1", 8080}, {"https://a.test:1/qv", 443}, {"[::1]", 80}};
  const GameConfig config(entry);
  EXPECT_THAT(config.ConnectionUrls(),
              ElementsAre("http://127.0.0.1:8080/", "https://a.test:443/qv", "http://[::1]:80/"));
}

}  // namespace
}  // namespace Zendrik::Game
