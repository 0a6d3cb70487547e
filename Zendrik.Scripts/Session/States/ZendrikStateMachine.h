#pragma once

#include <vector>

#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/Session/States/PreferSceneType.h"

// Where features take the player from one game state to another. It knows the rules of each destination and the way
// back; the model makes the switch. What returns nothing only begins its switch. A switch to a state that the session
// does not have does nothing.
//
// Where a state can't be entered, that is logged, the player stays or is taken to the board, and the switch ends as
// cancelled. Only those to a duel, a raid or a heist fail with the error, for their callers have something to call off
// first; and one to the board itself does, for there is nowhere else to go.
namespace Zendrik::Game {

struct ClientData;

// Which base is opened next.
class INextBuilderContext {
 public:
  virtual ~INextBuilderContext() = default;
  // The player has asked for it; no story and no weapon.
  virtual bool IsManual() const = 0;
};

// What the root of the workshop's scene is too.
class IWeaponShowcase {
 public:
  virtual ~IWeaponShowcase() = default;
  virtual Awaiter<> ShowCurrentWeapon() = 0;
};

bool IsTutorialComplete(Shared::IUser& user);

class ZendrikStateMachine final : public Service {
 public:
  // Enters the empty state. When its scope closes, the current state is left while that state's own scope still works.
  ZendrikStateMachine(Engine::Scope& session, GameStateMachineModel& model, EmptyState& emptyState,
                      ClientData& clientData, Shared::IUser& user);

  GameStateMachineModel& StateMachineModel() const { return _model; }
  void LoadStates(const All<IState>& states);
  template <class TState>
  TState* GetState() const {
    return dynamic_cast<TState*>(Find(Engine::KeyOf<TState>()));
  }
  // Where going back leads; null for nowhere.
  IState* PreviousState() const { return _previousStates.empty() ? nullptr : _previousStates.back(); }
  // A state could not be entered. The way to the board has begun, if one was needed.
  Framework::Event<> OnLedBack;

  // These forget the way back.
  void SwitchToPath(bool unloadCurrentState = false);
  Awaiter<> SwitchToPathAsync(bool unloadCurrentScene = false);
  Awaiter<> SwitchToPvp() { return SwitchStateInternal<PvpState>(true); }

  // Leads to the workshop while a weapon waits there, and to the repair of a base that is damaged.
  Awaiter<> SwitchToBuilder();
  Awaiter<> SwitchToEquip();
  Awaiter<> SwitchToFixingBuilder();
  Awaiter<> SwitchToRaid();
  Awaiter<> SwitchToHeist() { return SwitchStateInternal<HeistState>(); }
  Awaiter<> SwitchToGlobalMap();
  // Completes once the scene is loaded and the switch has begun.
  Awaiter<> SwitchToCompletedBuilder();
  void SwitchToCharacterCustomization() { Framework::Forget(SwitchStateInternal<CharacterCustomizationState>()); }
  void SwitchToInventory() { Framework::Forget(SwitchStateInternal<InventoryState>(false, true)); }
  void SwitchToEmpty() { Framework::Forget(SwitchToEmptyAsync()); }
  Awaiter<> SwitchToEmptyAsync(bool clearPrevious = false) { return SwitchStateInternal<EmptyState>(clearPrevious); }

  // Back, or on to where the player belongs next.
  void ExitEquipScene();
  void FinishEquipScene();
  void ExitBuilderState();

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
  Awaiter<> Enter(IState& state, bool preloadNextStateScene);
  // What a switch has to wait for.
  Awaiter<> Prepare(const IState& next, Awaiter<> preparation);
  void OnActivationFailed(const IState& state, const std::exception_ptr& failure);
  [[noreturn]] void LeadBack(const IState& failed, const std::exception_ptr& why);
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
