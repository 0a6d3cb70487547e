#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUI.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

class CardChanceEntryService;
class ISceneProvider;
class ScreenFaderUIPresenter;
class ZendrikStateMachine;
struct CommandModel;
struct PathSceneProvider;

// The way from the board into another player's base and back, which raids and heists share. It begins by itself once
// the attack is due and nothing else goes on. A service of the board's scope.
class OutgoingAttackController : public IStateTickable<PathState>, public IDisposable {
 public:
  void StateTick() override;
  void Dispose() override;

 protected:
  OutgoingAttackController(Engine::Scope& scope, ISceneProvider& scene);

  virtual bool IsDue() const = 0;
  // The player sets out from the board.
  virtual void Begin();
  // In the dark. Where it gives false or fails, the attack is called off and the player is back on the board.
  virtual Awaiter<bool> Enter() = 0;
  virtual void CallOff() = 0;
  // In the dark, while the scene is still there.
  virtual void OnLeave() = 0;

  // With the player's looks on the intruder.
  Awaiter<> LoadScene();
  // Enters from within another base.
  void Swap();
  void Leave();

  // Whether the server has done it. Where a lost line has taken the answer, and perhaps the image, it is asked again.
  Awaiter<bool> Ask(std::function<CommandModel()> send);

  bool IsRevengeTarget(std::int64_t publicId) const;
  // That of the roll which has led here, and whether no higher one can be had.
  std::pair<std::int64_t, bool> Bet() const;

  Shared::IUser& User;
  ZendrikStateMachine& Machine;
  OwnScenarios Scenarios;

 private:
  // While the attack is due or under way: its buttons, and what would come up by itself.
  void BlockBoard(bool isBlocked);
  ScenarioPtr InTheDark(ScreenFaderUI::FadeType in, ScreenFaderUI::FadeType out, std::function<Awaiter<>()> work);
  Awaiter<> EnterOrGiveUp();
  Awaiter<> ComeBack();

  Engine::Scope& _scope;
  ISceneProvider& _scene;
  PathSceneProvider& _board;
  CardChanceEntryService& _cards;
  ScreenFaderUIPresenter& _fader;
  Shared::ConstFlag _blockFlag{false}, _popupBlockFlag{true}, _swayLockFlag{true};
  bool _blocksBoard = false, _isAway = false;
};

}  // namespace Zendrik::Game
