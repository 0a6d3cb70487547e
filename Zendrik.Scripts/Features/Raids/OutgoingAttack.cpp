#include "Zendrik.Scripts/Features/Raids/OutgoingAttack.h"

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

constexpr int SetOutAction = 3;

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
  if (_isAway) return;
  const bool isDue = IsDue();
  if (std::exchange(_blocksBoard, isDue) != isDue) BlockBoard(isDue);
  if (isDue && !Scenarios.NeedWait() && !_cards.IsActive()) Begin();
}

void OutgoingAttackController::Dispose() {
  Scenarios.ForceDestroy();
}

void OutgoingAttackController::BlockBoard(bool isBlocked) {
  UICommander& commander = _scope.Resolve<UICommander>();
  isBlocked ? commander.AddInteractableFlagToPathUIButtons(_blockFlag, ButtonGroup::All)
            : commander.RemoveInteractableFlagFromPathUIButtons(_blockFlag, ButtonGroup::All);
  Shared::OrFlag& blocksPopups = ScreenContext::Current().Popups.ManualBlockFlag;
  isBlocked ? blocksPopups.AddUniqueFlag(_popupBlockFlag) : blocksPopups.RemoveFlag(_popupBlockFlag);
}

void OutgoingAttackController::Begin() {
  _isAway = true;
  const Ref<PathSceneRoot> board = _board.Root();
  const Ref<CameraScenariosMono> flights = board->CameraSystem->CameraScenarios;
  const Ref<CameraTransitionScenario> transition = flights->Owner().Find<CameraTransitionScenario>();
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue<ActionScenario>(
      [=, this] {
        board->CameraSwayMono->LockFlag.AddUniqueFlag(_swayLockFlag);
        _scope.Resolve<PlayerHealthBarViewModel>().Hide();
        flights->Play(CameraScenariosMono::ScenarioType::Raid);
        transition->Play(_scope.Resolve<CameraObject>(), *board->CameraSystem);
        board->Character->PlayAction(SetOutAction);
      },
      true);
  sequence->Enqueue<WaitTimeScenario>(1.0f, true);
  // The flight is rewound in the dark.
  sequence->Enqueue(InTheDark(Fade::RaidIn, Fade::RaidOut, [=, this] {
    transition->Stop();
    flights->Stop();
    board->CameraSwayMono->LockFlag.RemoveFlag(_swayLockFlag);
    return EnterOrGiveUp();
  }));
  Scenarios.Enqueue(sequence);
}

Awaiter<> OutgoingAttackController::LoadScene() {
  co_await _scene.Load();
  co_await _scope.Resolve<ClientData>().SelfCustomizationBuilder->FullRebuildCharacter();
}

void OutgoingAttackController::Swap() {
  Scenarios.Enqueue(InTheDark(Fade::RaidSwitchBaseIn, Fade::RaidSwitchBaseOut, [this] { return EnterOrGiveUp(); }));
}

void OutgoingAttackController::Leave() {
  Scenarios.Enqueue(InTheDark(Fade::RaidEndIn, Fade::RaidEndOut, [this] { return ComeBack(); }));
}

ScenarioPtr OutgoingAttackController::InTheDark(Fade in, Fade out, std::function<Awaiter<>()> work) {
  using namespace FadeScenarios;
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue(CreateFadeInitScenario(_fader, in));
  sequence->Enqueue(CreateFadeWaitScenario(_fader));
  sequence->Enqueue<AwaitTaskScenario>([work](CancellationToken) { return work(); }, true);
  sequence->Enqueue(CreateFadeInvertScenario(_fader, out));
  sequence->Enqueue(CreateFadeWaitScenario(_fader));
  sequence->Enqueue(CreateFadeHideScenario(_fader));
  return sequence;
}

Awaiter<> OutgoingAttackController::EnterOrGiveUp() {
  try {
    if (co_await Enter()) co_return;
  } catch (const Framework::CancelledError&) {
    throw;
  } catch (...) {
    Engine::Logger::LogError("The other base can't be entered: " + Framework::Describe(std::current_exception()));
  }
  CallOff();
  co_await ComeBack();
}

Awaiter<> OutgoingAttackController::ComeBack() {
  OnLeave();
  if (!Machine.StateMachineModel().IsIn<PathState>()) co_await Machine.SwitchToPathAsync(false);
  // One that was called off before the board was left has kept the flight's field of view.
  CameraObject& camera = _scope.Resolve<CameraObject>();
  camera.Camera().FieldOfView = _board.Root()->CameraSettings->FieldOfView;
  camera.ResetCameraPosition();
  co_await _scene.Unload();
  if (std::exchange(_blocksBoard, false)) BlockBoard(false);
  _isAway = false;
}

Awaiter<bool> OutgoingAttackController::Ask(std::function<CommandModel()> send) {
  while (true) {
    const Framework::Reply reply = co_await send();
    if (!Replies::IsDuplicate(reply)) co_return reply.IsRight();
  }
}

bool OutgoingAttackController::IsRevengeTarget(std::int64_t publicId) const {
  for (const Shared::RevengePlayerStateData& entry : User.ReadOnly().RevengePlayers) {
    if (entry.UserInfo.PublicId.Value() == publicId) return true;
  }
  return false;
}

std::pair<std::int64_t, bool> OutgoingAttackController::Bet() const {
  const std::int64_t rate = User.GetCounter("roll_rate").Amount();
  return {rate, rate >= _scope.Resolve<RollBetService>().GetPossibleMaxRate().Value};
}

}  // namespace Zendrik::Game
