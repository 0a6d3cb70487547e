#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUI.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Shared {
struct UserInfoData;
}

namespace Zendrik::Game {

class CardChanceEntryService;
class ISceneProvider;
class ScreenFaderUIPresenter;
class ZendrikStateMachine;
struct CommandModel;
struct PathSceneProvider;
struct TargetModel;

// Takes the player from the board into another player's base, and back. The controllers of raids and heists derive from
// this class. An attack begins by itself when IsDue returns true and nothing else happens on the board.
class OutgoingAttackController : public IStateTickable<PathState>, public IDisposable {
 public:
  void StateTick() override;
  void Dispose() override;

 protected:
  OutgoingAttackController(Engine::Scope& scope, ISceneProvider& scene);

  virtual bool IsDue() const = 0;
  // Starts the attack: shows how the player leaves the board, then covers the screen and calls Enter.
  virtual void Begin();
  // Loads the target's base and starts the attack, while the screen is covered. Returns whether the player is in a base
  // now. If Enter returns false or throws, the attack is called off and the player returns to the board.
  virtual Awaiter<bool> Enter() = 0;
  // Ends an attack that can't be carried out, so that IsDue returns false afterwards. If the player has already won a
  // reward, they still get it.
  virtual void CallOff() = 0;
  // Called while the screen is covered, before the base is unloaded.
  virtual void OnLeave() = 0;

  // Loads the target's base, and makes the intruder look like the player's character.
  Awaiter<> LoadScene();
  // Covers the screen and calls Enter again, to move the player from one target's base to another's.
  void Swap();
  void Leave();

  // Returns whether the server has accepted the command. The server writes its decision into the player's state, which
  // the client gets after the answer. So this also waits until `isDecided`, but no longer than `seconds`.
  Awaiter<bool> AskServer(std::function<CommandModel()> send, std::function<bool()> isDecided, float seconds = 10);

  TargetModel DescribeTarget(const Shared::UserInfoData& target) const;

  Shared::IUser& User;
  ZendrikStateMachine& Machine;
  OwnScenarios Scenarios;

 private:
  void SetBoardBlocked(bool isBlocked);
  void ShowDeparture();
  void ResetDeparture();
  ScenarioPtr WhileCovered(ScreenFaderUI::FadeType cover, ScreenFaderUI::FadeType uncover,
                           std::function<Awaiter<>()> work);
  Awaiter<> EnterOrGiveUp();
  Awaiter<> ComeBack();

  Engine::Scope& _scope;
  ISceneProvider& _scene;
  PathSceneProvider& _board;
  CardChanceEntryService& _cards;
  ScreenFaderUIPresenter& _fader;
  // During an attack, _blockFlag blocks the board's buttons, _popupBlockFlag keeps popups from opening by themselves,
  // and _swayLockFlag keeps the player from swinging the camera with a finger. _blockFlag is false, because a button
  // can only be pressed while all of its flags are true.
  Shared::ConstFlag _blockFlag{false}, _popupBlockFlag{true}, _swayLockFlag{true};
  bool _isBoardBlocked = false;
  bool _isAway = false;  // from the departure until the player is back on the board
};

}  // namespace Zendrik::Game
