#include "Zendrik.Scripts/Features/Raids/OutgoingAttack.h"

#include "Engine/Frames/Time.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Raids/RevengePlayersSharedData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Features/Board/Camera/CameraSway.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/PlayerHealthBar.h"
#include "Zendrik.Scripts/Features/Board/Rolls/RollBets.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/ChanceCards/Entry/CardChanceEntryService.h"
#include "Zendrik.Scripts/Features/Raids/TargetPanel.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Commands/CommandChannel.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Cameras/CameraEvents.h"
#include "Zendrik.Scripts/World/Cameras/CameraRigs.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizeBuilderFacade.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Scenarios/FadeScenarios.h"

namespace Zendrik::Game {
namespace {

using Fade = ScreenFaderUI::FadeType;

constexpr int CheerAction = 3;  // an ActionIndex of the character's animator
constexpr float DepartureSeconds = 1;

bool IsRevenge(Shared::IUser& user, std::int64_t targetId) {
  for (const Shared::RevengePlayerStateData& attacker : user.ReadOnly().RevengePlayers) {
    if (attacker.UserInfo.PublicId.Value() == targetId) return true;
  }
  return false;
}

}  // namespace

OutgoingAttackController::OutgoingAttackController(Engine::Scope& scope, ISceneProvider& scene)
    : User(scope.Resolve<Shared::IUser>()),
      Machine(scope.Resolve<ZendrikStateMachine>()),
      Scenarios(scope.Resolve<ScenariosService>()),
      _scope(scope),
      _scene(scene),
      _board(scope.Resolve<PathSceneProvider>()),
      _cards(scope.Resolve<CardChanceEntryService>()),
      _fader(scope.Resolve<ScreenFaderUIPresenter>()) {}

void OutgoingAttackController::StateTick() {
  if (_isAway) return;  // Begin has already started an attack, and ComeBack hasn't ended it yet

  // As soon as an attack is due, the player can't start anything else on the board. But the attack begins only when
  // everything that was started before has ended.
  const bool isDue = IsDue();
  SetBoardBlocked(isDue);
  const bool isBoardBusy = Scenarios.NeedWait() || _cards.IsActive();  // for example, a chance card is being shown
  if (isDue && !isBoardBusy) Begin();
}

void OutgoingAttackController::Dispose() {
  Scenarios.ForceDestroy();
}

// Other parts of the game may block the same buttons and popups, so this only adds and removes flags of its own.
void OutgoingAttackController::SetBoardBlocked(bool isBlocked) {
  if (isBlocked == _isBoardBlocked) return;
  _isBoardBlocked = isBlocked;

  UICommander& commander = _scope.Resolve<UICommander>();
  Shared::OrFlag& popupBlocks = ScreenContext::Current().Popups.ManualBlockFlag;
  if (isBlocked) {
    commander.AddInteractableFlagToPathUIButtons(_blockFlag, ButtonGroup::All);
    popupBlocks.AddUniqueFlag(_popupBlockFlag);
  } else {
    commander.RemoveInteractableFlagFromPathUIButtons(_blockFlag, ButtonGroup::All);
    popupBlocks.RemoveFlag(_popupBlockFlag);
  }
}

// Begins a raid or a heist. Until the player is in the other base, nothing else begins on the board (needWait).
void OutgoingAttackController::Begin() {
  _isAway = true;
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue<ActionScenario>([this] { ShowDeparture(); }, /*needWait=*/true);
  sequence->Enqueue<WaitTimeScenario>(DepartureSeconds, /*needWait=*/true);
  sequence->Enqueue(WhileCovered(Fade::RaidIn, Fade::RaidOut, [this] {
    ResetDeparture();  // puts the board's camera back to its place
    return EnterOrGiveUp();
  }));
  Scenarios.Enqueue(sequence);
}

void OutgoingAttackController::ShowDeparture() {
  PathSceneRoot& board = *_board.Root();
  board.CameraSwayMono->LockFlag.AddUniqueFlag(_swayLockFlag);  // the player can't swing the camera with a finger now
  _scope.Resolve<PlayerHealthBarViewModel>().Hide();

  // An animation clip moves a part of the board's camera system, and CameraTransitionScenario makes the camera follow
  // this part.
  CameraScenariosMono& flight = *board.CameraSystem->CameraScenarios;
  flight.Play(CameraScenariosMono::ScenarioType::Raid);
  flight.Owner().Find<CameraTransitionScenario>()->Play(_scope.Resolve<CameraObject>(), *board.CameraSystem);

  board.Character->PlayAction(CheerAction);
}

// Call this only while the screen is covered, because the camera jumps.
void OutgoingAttackController::ResetDeparture() {
  PathSceneRoot& board = *_board.Root();
  CameraScenariosMono& flight = *board.CameraSystem->CameraScenarios;
  flight.Owner().Find<CameraTransitionScenario>()->Stop();
  flight.Stop();                                             // puts the camera back to its place
  board.CameraSwayMono->LockFlag.RemoveFlag(_swayLockFlag);  // the player can swing the camera with a finger again
}

Awaiter<> OutgoingAttackController::LoadScene() {
  co_await _scene.Load();
  co_await _scope.Resolve<ClientData>().SelfCustomizationBuilder->FullRebuildCharacter();  // dresses the intruder
}

void OutgoingAttackController::Swap() {
  Scenarios.Enqueue(WhileCovered(Fade::RaidSwitchBaseIn, Fade::RaidSwitchBaseOut, [this] { return EnterOrGiveUp(); }));
}

void OutgoingAttackController::Leave() {
  Scenarios.Enqueue(WhileCovered(Fade::RaidEndIn, Fade::RaidEndOut, [this] { return ComeBack(); }));
}

ScenarioPtr OutgoingAttackController::WhileCovered(Fade cover, Fade uncover, std::function<Awaiter<>()> work) {
  using namespace FadeScenarios;
  const auto sequence = std::make_shared<SequenceScenario>();

  // Cover the screen.
  sequence->Enqueue(CreateFadeInitScenario(_fader, cover));
  sequence->Enqueue(CreateFadeWaitScenario(_fader));

  sequence->Enqueue<AwaitTaskScenario>([work](CancellationToken) { return work(); }, /*needWait=*/true);

  // Uncover the screen.
  sequence->Enqueue(CreateFadeInvertScenario(_fader, uncover));
  sequence->Enqueue(CreateFadeWaitScenario(_fader));
  sequence->Enqueue(CreateFadeHideScenario(_fader));
  return sequence;
}

Awaiter<> OutgoingAttackController::EnterOrGiveUp() {
  bool hasEntered = false;
  try {
    hasEntered = co_await Enter();
  } catch (const Framework::CancelledError&) {
    throw;  // The session is ending, so there is no board to return to.
  } catch (...) {
    Engine::Logger::LogError("The other base can't be entered: " + Framework::Describe(std::current_exception()));
  }
  if (hasEntered) co_return;

  CallOff();
  co_await ComeBack();
}

Awaiter<> OutgoingAttackController::ComeBack() {
  OnLeave();  // the derived class cleans up after its raid or heist

  const bool isOnBoard = Machine.StateMachineModel().IsIn<PathState>();
  if (!isOnBoard) co_await Machine.SwitchToPathAsync();

  // SwitchToPathAsync resets the camera too, but isn't called if the player never got into the base.
  CameraObject& camera = _scope.Resolve<CameraObject>();
  camera.Camera().FieldOfView = _board.Root()->CameraSettings->FieldOfView;
  camera.ResetCameraPosition();

  co_await _scene.Unload();
  SetBoardBlocked(false);
  _isAway = false;  // from now on, StateTick looks for the next attack
}

// Asks the server whom the player attacks, or whether there is a trap in the chest that a raider has chosen. `send`
// sends a new command at each call.
Awaiter<bool> OutgoingAttackController::AskServer(std::function<CommandModel()> send, std::function<bool()> isDecided,
                                                  float seconds) {
  Framework::Reply reply = co_await send();
  // "Duplicate" means that the server has run this command before, but that its answer never arrived. So ask again.
  // This does no harm: the server chooses the target again, or keeps its decision about the chest.
  while (Replies::IsDuplicate(reply)) reply = co_await send();
  if (reply.IsLeft()) co_return false;

  const ICommandChannel& channel = _scope.Resolve<ICommandChannel>();
  while (!isDecided() && seconds > 0) {
    co_await Engine::NextFrame();
    // Without a connection, nothing can arrive. A frame may be very long, for example after the machine has slept.
    if (channel.IsConnected()) seconds -= std::min(Engine::Time::UnscaledDelta(), 1.0f);
  }
  co_return true;
}

TargetModel OutgoingAttackController::DescribeTarget(const Shared::UserInfoData& target) const {
  // "roll_rate" is the bet of the last roll, which has led to this attack. It multiplies the reward, even if the player
  // has chosen another bet since then.
  const std::int64_t bet = User.GetCounter("roll_rate").Amount();
  const std::int64_t highestBet = _scope.Resolve<RollBetService>().GetPossibleMaxRate().Value;
  return {.Username = target.Name.Value().value_or(""),
          .Avatar = target.Avatar.Value().value_or(""),
          .IsRevenge = IsRevenge(User, target.PublicId.Value()),
          .Rate = bet,
          .IsMaxRate = bet >= highestBet};
}

}  // namespace Zendrik::Game
