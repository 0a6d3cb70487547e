#pragma once

#include <vector>

#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/Session/States/PreferSceneType.h"

// Takes the player from one game state (see State.h) to another, such as from the board to the base. Features call this
// class. It prepares what the next state needs, and remembers the way back. The switch itself is made by the
// GameStateMachineModel. Functions that return void only begin the switch, and don't wait for it. If the session
// doesn't have the wanted state, nothing happens.
//
// If a state can't be entered, the player stays where they are or is taken to the board, and the switch throws a
// CancelledError. Switches to a duel, a raid, a heist or the board throw the error that has really happened.
namespace Zendrik::Game {

struct ClientData;

class INextBuilderContext {
 public:
  virtual ~INextBuilderContext() = default;
  // Returns true if the player has asked to go to the base, and false if a lesson or a finished weapon leads there.
  virtual bool IsManual() const = 0;
};

// Shows the weapon that the player can build now when they are taken to the workshop.
class IWeaponShowcase {
 public:
  virtual ~IWeaponShowcase() = default;
  virtual Awaiter<> ShowCurrentWeapon() = 0;
};

bool IsTutorialComplete(Shared::IUser& user);

class ZendrikStateMachine final : public Service {
 public:
  // Enters the EmptyState, in which the player is nowhere yet.
  ZendrikStateMachine(Engine::Scope& session, GameStateMachineModel& model, EmptyState& emptyState,
                      ClientData& clientData, Shared::IUser& user);

  GameStateMachineModel& StateMachineModel() const { return _model; }
  // Throws a DuplicateKeyError if two states are of the same class.
  void LoadStates(const All<IState>& states);
  // Null if the session doesn't have this state.
  template <class TState>
  TState* GetState() const {
    return dynamic_cast<TState*>(Find(Engine::KeyOf<TState>()));
  }
  IState* PreviousState() const { return _previousStates.empty() ? nullptr : _previousStates.back(); }
  // Raised when a state couldn't be entered, and the player stays or is on the way to the board.
  Framework::Event<> OnLedBack;

  // From the next three, the player can't go back to the states before.
  void SwitchToPath(bool unloadCurrentState = false);
  Awaiter<> SwitchToPathAsync(bool unloadCurrentScene = false);
  Awaiter<> SwitchToPvp() { return SwitchStateInternal<PvpState>(true); }

  // Takes the player to the workshop if they can build a weapon there, to the repair if they have asked to go to a
  // damaged base, and otherwise to the base.
  Awaiter<> SwitchToBuilder();
  Awaiter<> SwitchToEquip();
  Awaiter<> SwitchToFixingBuilder();
  Awaiter<> SwitchToRaid();
  Awaiter<> SwitchToHeist() { return SwitchStateInternal<HeistState>(); }
  Awaiter<> SwitchToGlobalMap();
  // Waits until the scene of the completed base is loaded, but not until the switch has ended.
  Awaiter<> SwitchToCompletedBuilder();
  void SwitchToCharacterCustomization() { Framework::Forget(SwitchStateInternal<CharacterCustomizationState>()); }
  void SwitchToInventory() { Framework::Forget(SwitchStateInternal<InventoryState>(false, true)); }
  void SwitchToEmpty() { Framework::Forget(SwitchToEmptyAsync()); }
  Awaiter<> SwitchToEmptyAsync(bool clearPrevious = false) { return SwitchStateInternal<EmptyState>(clearPrevious); }

  // FinishEquipScene leads to the base, and the other two to the board or back to where the player came from.
  void ExitEquipScene();
  void FinishEquipScene();
  void ExitBuilderState();

  // With `clearPrevious`, the player can't go back.
  Awaiter<> SwitchStateInternal(PreferSceneType scene);
  template <class TState>
  Awaiter<> SwitchStateInternal(bool clearPrevious = false, bool preloadNextStateScene = false) {
    return Switch(Engine::KeyOf<TState>(), clearPrevious, preloadNextStateScene);
  }
  template <class TDefaultState>
  Awaiter<> SwitchBack(bool preloadNextStateScene = false) {
    return SwitchBack(Engine::KeyOf<TDefaultState>(), preloadNextStateScene);
  }

 private:
  IState* Find(Engine::ServiceKey type) const;
  Awaiter<> Switch(Engine::ServiceKey type, bool clearPrevious, bool preloadNextStateScene);
  Awaiter<> SwitchBack(Engine::ServiceKey defaultType, bool preloadNextStateScene);
  void ForgetFailedSwitches();
  Awaiter<> Enter(IState& state, bool preloadNextStateScene);
  Awaiter<> Prepare(const IState& next, Awaiter<> preparation);
  bool CanLeadBack(const IState* previous, const IState& next) const;
  void OnActivationFailed(const IState& state, const std::exception_ptr& failure);
  Awaiter<> LeadBack(const IState& failed, std::exception_ptr why);
  bool HasToRepairBase() const;
  bool MayGoBack() const;
  template <class TState>
  bool CameFrom() const {
    return PreviousState() && PreviousState()->Is<TState>();
  }
  void OnClosing();

  Engine::Scope& _session;
  GameStateMachineModel& _model;
  EmptyState& _emptyState;
  ClientData& _clientData;
  Shared::IUser& _user;
  std::vector<IState*> _states;
  std::vector<IState*> _previousStates;
  Framework::Subscription _activationFailed, _closing;
  bool _isClosed = false;
};

}  // namespace Zendrik::Game
