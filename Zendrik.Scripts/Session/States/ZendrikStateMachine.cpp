#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Equipment/WeaponQueries.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineRequirements.h"
#include "Orvane.Local.Shared/Users/IUser.h"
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

Awaiter<> ZendrikStateMachine::Switch(Engine::ServiceKey type, bool clearPrevious, bool preloadNextStateScene) {
  if (_isClosed) throw Framework::CancelledError();
  IState* const state = Find(type);
  if (!state) {
    Engine::Logger::LogDebug("State " + Engine::ServiceName(type) + " not found");
    co_return;
  }
  if (clearPrevious) {
    _previousStates.clear();
  } else if (IState* current = _model.State(); current && !current->IsTransitioning()) {
    _previousStates.push_back(current);
  }
  co_await Enter(*state, preloadNextStateScene);
}

Awaiter<> ZendrikStateMachine::SwitchBack(Engine::ServiceKey defaultType, bool preloadNextStateScene) {
  if (_isClosed) throw Framework::CancelledError();
  // A request that was dropped has left its state there.
  while (PreviousState() && PreviousState() == _model.State()) _previousStates.pop_back();
  IState* const state = PreviousState() ? PreviousState() : Find(defaultType);
  if (!state) {
    Engine::Logger::LogDebug("Previous stack is empty and default state " + Engine::ServiceName(defaultType) +
                             " not found");
    co_return;
  }
  if (!_previousStates.empty()) _previousStates.pop_back();
  co_await Enter(*state, preloadNextStateScene);
}

namespace {

// An attack and a duel have something to call off before they lead back themselves, and the board has nowhere to lead.
bool LeavesFailuresToCaller(const IState& state) {
  return state.Is<PathState>() || state.Is<PvpState>() || state.Is<RaidState>() || state.Is<HeistState>();
}

}  // namespace

Awaiter<> ZendrikStateMachine::Enter(IState& state, bool preloadNextStateScene) {
  const IState* const previous = _model.State();
  std::exception_ptr failure;
  try {
    co_return co_await _model.SwitchState(state, _session.Token(), preloadNextStateScene);
  } catch (const Framework::CancelledError&) {
    throw;
  } catch (...) {
    const bool hasLeft = _model.State() == &state && previous != &state;
    const bool isUntouched = _model.State() == previous && previous && previous->IsActivatablesCompleted();
    if (LeavesFailuresToCaller(state) || (!hasLeft && !isUntouched)) throw;
    failure = std::current_exception();
  }
  LeadBack(state, failure);
}

void ZendrikStateMachine::LeadBack(const IState& failed, const std::exception_ptr& why) {
  Engine::Logger::LogError(failed.Name() + " can't be entered: " + Framework::Describe(why), {}, why);
  if (_model.State() == &failed || _model.State() == &_emptyState) SwitchToPath();
  OnLedBack.Raise();
  throw Framework::CancelledError();
}

void ZendrikStateMachine::OnActivationFailed(const IState& state, const std::exception_ptr& failure) {
  if (LeavesFailuresToCaller(state)) std::rethrow_exception(failure);
  LeadBack(state, failure);
}

Awaiter<> ZendrikStateMachine::Prepare(const IState& next, Awaiter<> preparation) {
  std::exception_ptr failure;
  try {
    co_return co_await preparation;
  } catch (const Framework::CancelledError&) {
    throw;
  } catch (...) {
    failure = std::current_exception();
  }
  LeadBack(next, failure);
}

Engine::ServiceKey GetSceneType(PreferSceneType scene) {
  using Engine::KeyOf;
  static const Engine::ServiceKey states[] = {KeyOf<BuilderState>(),
                                              KeyOf<PathState>(),
                                              KeyOf<GlobalMapState>(),
                                              KeyOf<EquipState>(),
                                              KeyOf<CharacterCustomizationState>(),
                                              KeyOf<PvpState>(),
                                              KeyOf<HeistState>(),
                                              KeyOf<RaidState>(),
                                              KeyOf<CompletedBuilderState>(),
                                              KeyOf<InventoryState>()};
  const auto index = static_cast<std::size_t>(scene) - static_cast<std::size_t>(PreferSceneType::Builder);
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

// The context and the fader are asked for late, for they may need this machine themselves.
Awaiter<> ZendrikStateMachine::SwitchToBuilder() {
  if (Shared::TryGetEquipData(_user)) return SwitchToEquip();
  const auto* context = _session.TryResolve<INextBuilderContext>();
  const bool hasToRepair = context && context->IsManual() && Shared::HasBrokeBuilding(_user);
  return hasToRepair ? SwitchToFixingBuilder() : SwitchStateInternal<BuilderState>();
}

Awaiter<> ZendrikStateMachine::SwitchToEquip() {
  if (!Shared::TryGetEquipData(_user)) {
    Engine::Logger::LogError("Cannot get user current equip data. Nothing to show in Equip scene!");
    co_return;
  }
  if (const IState* state = Find(Engine::KeyOf<EquipState>())) {
    auto* showcase = dynamic_cast<IWeaponShowcase*>(state->AnySceneProvider()->AnyRoot());
    if (!showcase) throw Framework::InvalidOperationError("The scene of Equip is not loaded.");
    co_await Prepare(*state, showcase->ShowCurrentWeapon());
  }
  co_await SwitchStateInternal<EquipState>();
}

Awaiter<> ZendrikStateMachine::SwitchToFixingBuilder() {
  auto* const fader = _session.TryResolve<IFixingBuilderFader>();
  if (fader) co_await fader->FadeIn();
  std::exception_ptr failure;
  try {
    co_await SwitchStateInternal<FixingBuilderState>();
  } catch (...) {
    failure = std::current_exception();
  }
  if (fader && !_isClosed) co_await fader->FadeOut();
  if (failure) std::rethrow_exception(failure);
}

Awaiter<> ZendrikStateMachine::SwitchToRaid() {
  co_await SwitchStateInternal<EmptyState>();
  co_await SwitchStateInternal<RaidState>();
}

Awaiter<> ZendrikStateMachine::SwitchToGlobalMap() {
  _clientData.InitialGlobalMapFocus = _model.IsIn<BuilderState>() ? GlobalMapFocus::Builder : GlobalMapFocus::Character;
  return SwitchStateInternal<GlobalMapState>();
}

Awaiter<> ZendrikStateMachine::SwitchToCompletedBuilder() {
  const IState* state = Find(Engine::KeyOf<CompletedBuilderState>());
  if (state && !state->AnySceneProvider()->IsSceneLoaded().Value()) {
    co_await Prepare(*state, state->AnySceneProvider()->Load());
  }
  Framework::Forget(SwitchStateInternal<CompletedBuilderState>());
}

// A map that has led the player to the base has no screen of its own.
bool ZendrikStateMachine::MayGoBack() const {
  return _clientData.InitialGlobalMapFocus != GlobalMapFocus::Builder && IsTutorialComplete(_user);
}

void ZendrikStateMachine::ExitEquipScene() {
  Framework::Forget(CameFrom<GlobalMapState>() && MayGoBack() ? SwitchBack<GlobalMapState>()
                                                              : SwitchStateInternal<PathState>(true));
}

void ZendrikStateMachine::FinishEquipScene() {
  Framework::Forget(CameFrom<BuilderState>() ? SwitchBack<PathState>() : SwitchStateInternal<BuilderState>(true));
}

void ZendrikStateMachine::ExitBuilderState() {
  Framework::Forget(MayGoBack() ? SwitchBack<PathState>() : SwitchStateInternal<PathState>(true));
}

// Gives the machine its states, and ends the loading screen when the first of them is ready.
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
  void OnGameStateChange(IState*, IState& next) {
    std::exchange(_wait, {}).Cancel();
    Framework::Forget(CompleteLoading(next, _wait.Token()));
  }
  Awaiter<> CompleteLoading(const IState& state, CancellationToken token) {
    while (!state.IsActivatablesCompleted()) co_await Engine::NextFrame(token);
    _changed = {};
    if (_loadingScreen) _loadingScreen->CompleteProgress();
  }

  ZendrikStateMachine& _machine;
  ILoadingScreen* _loadingScreen;
  const All<IState> _states;
  Framework::CancellationSource _wait;
  Framework::Subscription _changed;
};

// Activates the map's root once more after its state has been entered.
class ActivateGlobalMapController final {
 public:
  ActivateGlobalMapController(const GameStateMachineModel& model, const SceneStage& stage)
      : _stage(stage),
        _changed(model.OnGameStateChange.Listen(Framework::On<&ActivateGlobalMapController::OnGameStateChange>(this))) {
  }

 private:
  void OnGameStateChange(IState*, IState& next) {
    if (!next.Is<GlobalMapState>()) return;
    if (ISceneRoot* root = next.AnySceneProvider()->AnyRoot()) root->Activate(_stage);
  }

  const SceneStage& _stage;
  Framework::Subscription _changed;
};

const Services<ZendrikStateMachine, GameStateMachineSwitchStateController, ActivateGlobalMapController> services;

}  // namespace Zendrik::Game
