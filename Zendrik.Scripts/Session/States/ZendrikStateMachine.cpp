#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Equipment/WeaponQueries.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineRequirements.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"
#include "Zendrik.Scripts/Session/States/FixingBuilderFader.h"

namespace Zendrik::Game {

bool IsTutorialComplete(Shared::IUser& user) {
  return Shared::TutorialCompleteRequirement().IsMet(user);
}

ZendrikStateMachine::ZendrikStateMachine(Engine::Scope& session, GameStateMachineModel& model, EmptyState& emptyState,
                                         ClientData& clientData, Shared::IUser& user)
    : _session(session),
      _model(model),
      _emptyState(emptyState),
      _clientData(clientData),
      _user(user),
      _activationFailed(model.OnActivationFailed.Listen(Framework::On<&ZendrikStateMachine::OnActivationFailed>(this))),
      _closing(session.Closing.Listen(Framework::On<&ZendrikStateMachine::OnClosing>(this))) {
  Framework::Forget(model.SwitchState(emptyState));
}

// From now on, all switches are refused.
void ZendrikStateMachine::OnClosing() {
  _isClosed = true;
  _previousStates.clear();
  _model.EndSession(_emptyState);
}

void ZendrikStateMachine::LoadStates(const All<IState>& states) {
  _states.clear();
  for (IState& state : states) {
    if (Find(typeid(state).name())) throw Framework::DuplicateKeyError();
    _states.push_back(&state);
  }
}

IState* ZendrikStateMachine::Find(Engine::ServiceKey type) const {
  const auto found = std::ranges::find_if(_states, [&](const IState* state) { return state->Is(type); });
  return found == _states.end() ? nullptr : *found;
}

// `type` is the class of the next state. Without `clearPrevious`, the player can go back to the current one later.
Awaiter<> ZendrikStateMachine::Switch(Engine::ServiceKey type, bool clearPrevious, bool preloadNextStateScene) {
  if (_isClosed) throw Framework::CancelledError();
  IState* const state = Find(type);
  if (!state) {
    Engine::Logger::LogDebug("State " + Engine::ServiceName(type) + " not found");
    co_return;
  }

  // States through which the player only passes, such as the EmptyState, are left out of the way back.
  IState* const current = _model.State();
  const bool canComeBack = current && !current->IsTransitioning();
  if (clearPrevious) {
    _previousStates.clear();
  } else if (canComeBack) {
    _previousStates.push_back(current);
  }
  co_await Enter(*state, preloadNextStateScene);
}

Awaiter<> ZendrikStateMachine::SwitchBack(Engine::ServiceKey defaultType, bool preloadNextStateScene) {
  if (_isClosed) throw Framework::CancelledError();
  ForgetFailedSwitches();  // a switch that failed has added the current state to the way back

  IState* const previous = PreviousState();
  IState* const next = previous ? previous : Find(defaultType);
  if (!next) {
    Engine::Logger::LogDebug("Previous stack is empty and default state " + Engine::ServiceName(defaultType) +
                             " not found");
    co_return;
  }

  if (previous) _previousStates.pop_back();  // the next way back leads to the state before this one
  co_await Enter(*next, preloadNextStateScene);
}

// After a failed switch, the way back (`_previousStates`) ends with the current state, which the player has never left.
void ZendrikStateMachine::ForgetFailedSwitches() {
  while (PreviousState() && PreviousState() == _model.State()) _previousStates.pop_back();
}

namespace {

// A duel, a raid or a heist has to be cancelled if it can't be entered. If the board can't be entered, there is no
// other state for the player.
bool LeavesFailuresToCaller(const IState& state) {
  return state.Is<PathState>() || state.Is<PvpState>() || state.Is<RaidState>() || state.Is<HeistState>();
}

// Returns the error by which `work` has failed, or null. If it was called off, throws the CancelledError: that is no
// failure.
Awaiter<std::exception_ptr> FailureOf(Awaiter<> work) {
  try {
    co_await work;
    co_return nullptr;
  } catch (const Framework::CancelledError&) {
    throw;
  } catch (...) {
    co_return std::current_exception();
  }
}

}  // namespace

// If the switch fails, LeadBack makes sure that the player can go on, unless the caller has to do so.
Awaiter<> ZendrikStateMachine::Enter(IState& state, bool preloadNextStateScene) {
  const IState* const previous = _model.State();
  const auto failure = co_await FailureOf(_model.SwitchState(state, _session.Token(), preloadNextStateScene));
  if (!failure) co_return;
  // The caller has to call off the duel, for example, or there is nowhere to go on, so that the error stops the game.
  if (LeavesFailuresToCaller(state) || !CanLeadBack(previous, state)) std::rethrow_exception(failure);
  co_await LeadBack(state, failure);  // always throws, which tells the caller that the player isn't there
}

// Returns whether the player can go on playing, although the switch from `previous` to `next` has failed.
bool ZendrikStateMachine::CanLeadBack(const IState* previous, const IState& next) const {
  const IState* const current = _model.State();

  // If the player is still in the previous state, they can go on there, but only if all of its services still work.
  if (current == previous) return previous && previous->IsActivatablesCompleted();

  // If they have already come to `next`, they can go on too: LeadBack takes them from there to the board.
  return current == &next;
}

// Makes sure that the player can go on, and throws a CancelledError to whoever waits for the switch.
Awaiter<> ZendrikStateMachine::LeadBack(const IState& failed, std::exception_ptr why) {
  Engine::Logger::LogError(failed.Name() + " can't be entered: " + Framework::Describe(why), {}, why);
  // Most services are activated within the switch to their state, and until this has ended, no other switch can begin.
  while (_model.IsSwitchingState()) co_await Engine::NextFrame();

  // Usually, the player is still in the previous state, and stays there. But if the new state was entered halfway, or
  // if there was only the EmptyState before, the player is taken to the board (PathState).
  const bool isNowhere = _model.State() == &failed || _model.State() == &_emptyState;
  if (isNowhere) SwitchToPath();
  OnLedBack.Raise();  // the lessons listen to this: one that has locked the screen for the failed state begins again
  throw Framework::CancelledError();
}

// Called when the player has come to a state, but one of its services has thrown an error.
void ZendrikStateMachine::OnActivationFailed(const IState& state, const std::exception_ptr& failure) {
  if (LeavesFailuresToCaller(state)) std::rethrow_exception(failure);
  Framework::Forget(LeadBack(state, failure));
}

// Waits for something that must be ready before the switch to `next`, such as its scene. If this fails, LeadBack makes
// sure that the player can go on: in the current state, or on the board.
Awaiter<> ZendrikStateMachine::Prepare(const IState& next, Awaiter<> preparation) {
  const auto failure = co_await FailureOf(std::move(preparation));
  if (failure) co_await LeadBack(next, failure);  // always throws, so that there will be no switch
}

// Lessons name the game state that they need by a PreferSceneType. Returns the class of this state, or null for any
// state.
Engine::ServiceKey GetSceneType(PreferSceneType scene) {
  using Engine::KeyOf;
  // In the order of PreferSceneType.
  static const Engine::ServiceKey states[] = {nullptr,  // Default
                                              KeyOf<BuilderState>(),
                                              KeyOf<PathState>(),
                                              KeyOf<GlobalMapState>(),
                                              KeyOf<EquipState>(),
                                              KeyOf<CharacterCustomizationState>(),
                                              KeyOf<PvpState>(),
                                              KeyOf<HeistState>(),
                                              KeyOf<RaidState>(),
                                              KeyOf<CompletedBuilderState>(),
                                              KeyOf<InventoryState>()};
  const auto index = static_cast<std::size_t>(scene);
  return index < std::size(states) ? states[index] : nullptr;
}

Awaiter<> ZendrikStateMachine::SwitchStateInternal(PreferSceneType scene) {
  const Engine::ServiceKey type = GetSceneType(scene);
  return type ? Switch(type, false, false) : Framework::ToAsync();
}

void ZendrikStateMachine::SwitchToPath(bool unloadCurrentState) {
  ISceneProvider* const left = _model.State() ? _model.State()->AnySceneProvider() : nullptr;
  Framework::Forget(SwitchStateInternal<PathState>(true));
  if (unloadCurrentState && left) Framework::Forget(left->Unload());
}

Awaiter<> ZendrikStateMachine::SwitchToPathAsync(bool unloadCurrentScene) {
  ISceneProvider* const left = _model.State() ? _model.State()->AnySceneProvider() : nullptr;
  co_await SwitchStateInternal<PathState>(true);
  if (unloadCurrentScene && left) Framework::Forget(left->Unload());
}

Awaiter<> ZendrikStateMachine::SwitchToBuilder() {
  const bool canBuildWeapon = Shared::TryGetEquipData(_user) != nullptr;
  if (canBuildWeapon) return SwitchToEquip();

  return HasToRepairBase() ? SwitchToFixingBuilder() : SwitchStateInternal<BuilderState>();
}

// A lesson takes the player to the damaged base without a repair.
bool ZendrikStateMachine::HasToRepairBase() const {
  const auto* context = _session.TryResolve<INextBuilderContext>();
  const bool hasPlayerAsked = context && context->IsManual();
  return hasPlayerAsked && Shared::HasBrokeBuilding(_user);
}

// Equip is the workshop. Its scene must show the weapon that the player can build now.
Awaiter<> ZendrikStateMachine::SwitchToEquip() {
  if (!Shared::TryGetEquipData(_user)) {
    Engine::Logger::LogError("Cannot get user current equip data. Nothing to show in Equip scene!");
    co_return;
  }

  // There is no EquipState before LoadStates was called. Then SwitchStateInternal does nothing.
  const IState* const state = Find(Engine::KeyOf<EquipState>());
  if (state) {
    auto* showcase = dynamic_cast<IWeaponShowcase*>(state->AnySceneProvider()->AnyRoot());
    if (!showcase) throw Framework::InvalidOperationError("The scene of Equip is not loaded.");
    co_await Prepare(*state, showcase->ShowCurrentWeapon());  // if this fails, it throws, and there is no switch
  }
  co_await SwitchStateInternal<EquipState>();
}

Awaiter<> ZendrikStateMachine::SwitchToFixingBuilder() {
  auto* const fader = _session.TryResolve<IFixingBuilderFader>();
  if (fader) co_await fader->FadeIn();

  // Even if the switch fails, the screen has to be uncovered before the error is passed on.
  std::exception_ptr failure;
  try {
    co_await SwitchStateInternal<FixingBuilderState>();
  } catch (...) {
    failure = std::current_exception();
  }
  // If the session has been closed meanwhile, the next one uncovers the screen.
  if (fader && !_isClosed) co_await fader->FadeOut();
  if (failure) std::rethrow_exception(failure);
}

// Leaves the current state first, because the player may already be in a raid and change the opponent.
Awaiter<> ZendrikStateMachine::SwitchToRaid() {
  co_await SwitchStateInternal<EmptyState>();
  co_await SwitchStateInternal<RaidState>();
}

Awaiter<> ZendrikStateMachine::SwitchToGlobalMap() {
  _clientData.InitialGlobalMapFocus = _model.IsIn<BuilderState>() ? GlobalMapFocus::Builder : GlobalMapFocus::Character;
  return SwitchStateInternal<GlobalMapState>();
}

// Takes the player from the map to a base that they have finished. The map blocks all buttons until this function ends,
// so it only waits until the scene is loaded, and not until the player is there.
Awaiter<> ZendrikStateMachine::SwitchToCompletedBuilder() {
  const IState* state = Find(Engine::KeyOf<CompletedBuilderState>());
  if (state && !state->AnySceneProvider()->IsSceneLoaded().Value()) {
    co_await Prepare(*state, state->AnySceneProvider()->Load());
  }
  Framework::Forget(SwitchStateInternal<CompletedBuilderState>());
}

// Returns false during the tutorial, and if the map was only shown for the way from one base to the next.
bool ZendrikStateMachine::MayGoBack() const {
  return _clientData.InitialGlobalMapFocus != GlobalMapFocus::Builder && IsTutorialComplete(_user);
}

// Called when the player leaves the workshop before the weapon is finished.
void ZendrikStateMachine::ExitEquipScene() {
  if (CameFrom<GlobalMapState>() && MayGoBack()) {
    Framework::Forget(SwitchBack</*TDefaultState=*/GlobalMapState>());
  } else {
    // During the tutorial, for example, MayGoBack returns false, and the player goes on to the board. So does a player
    // who came from the base, because the way to the base leads to the workshop until the weapon is finished.
    Framework::Forget(SwitchStateInternal<PathState>(/*clearPrevious=*/true));
  }
}

// Called when a weapon is finished in the workshop. Both branches take the player to the base.
void ZendrikStateMachine::FinishEquipScene() {
  if (CameFrom<BuilderState>()) {
    // A player who came from the base goes one step back. When they leave it later, they return to where they were
    // before it, such as the map.
    Framework::Forget(SwitchBack</*TDefaultState=*/PathState>());  // to the base; the default isn't needed
  } else {
    // With a way back, a player who leaves the base later would return to the workshop.
    Framework::Forget(SwitchStateInternal<BuilderState>(/*clearPrevious=*/true));
  }
}

void ZendrikStateMachine::ExitBuilderState() {
  if (MayGoBack()) {
    Framework::Forget(SwitchBack</*TDefaultState=*/PathState>());  // to where the player came from
  } else {
    // During the tutorial, for example, the player always goes on to the board.
    Framework::Forget(SwitchStateInternal<PathState>(/*clearPrevious=*/true));
  }
}

// Tells the ZendrikStateMachine which game states there are, and ends the loading screen when the first of them is
// ready.
class GameStateMachineSwitchStateController final : public IStartable, public IDisposable {
 public:
  GameStateMachineSwitchStateController(ZendrikStateMachine& machine, ILoadingScreen* loadingScreen, All<IState> states)
      : _machine(machine), _loadingScreen(loadingScreen), _states(std::move(states)) {}

  void Start() override {
    _changed = _machine.StateMachineModel().OnGameStateChange.Listen(
        Framework::On<&GameStateMachineSwitchStateController::OnGameStateChange>(this));
    _machine.LoadStates(_states);
  }
  void Dispose() override {
    _changed = {};
    _wait.Cancel();
  }

 private:
  // The loading screen waits for the new state, and no longer for the previous one.
  void OnGameStateChange(IState*, IState& next) {
    std::exchange(_wait, {}).Cancel();
    Framework::Forget(CompleteLoading(next, _wait.Token()));
  }

  Awaiter<> CompleteLoading(const IState& state, CancellationToken token) {
    while (!state.IsActivatablesCompleted()) co_await Engine::NextFrame(token);
    _changed = {};  // this object has nothing left to do
    if (_loadingScreen) _loadingScreen->CompleteProgress();
  }

  ZendrikStateMachine& _machine;
  ILoadingScreen* _loadingScreen;
  const All<IState> _states;
  Framework::CancellationSource _wait;
  Framework::Subscription _changed;
};

class ActivateGlobalMapController final {
 public:
  ActivateGlobalMapController(const GameStateMachineModel& model, const SceneStage& stage)
      : _stage(stage),
        _changed(model.OnGameStateChange.Listen(Framework::On<&ActivateGlobalMapController::OnGameStateChange>(this))) {
  }

 private:
  void OnGameStateChange(IState*, IState& next) {
    if (!next.Is<GlobalMapState>()) return;
    ISceneRoot* const root = next.AnySceneProvider()->AnyRoot();
    if (root) root->Activate(_stage);
  }

  const SceneStage& _stage;
  Framework::Subscription _changed;
};

const Services<ZendrikStateMachine, GameStateMachineSwitchStateController, ActivateGlobalMapController> services;

}  // namespace Zendrik::Game
