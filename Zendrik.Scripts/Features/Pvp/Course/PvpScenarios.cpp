#include "Zendrik.Scripts/Features/Pvp/Course/PvpScenarios.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Board/Camera/CameraSway.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/PvpCombatScreen.h"
#include "Zendrik.Scripts/Features/Board/Fights/CombatScenario.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Pvp/Arena/AirdropRoller.h"
#include "Zendrik.Scripts/Features/Pvp/Arena/PvpState.h"
#include "Zendrik.Scripts/Features/Pvp/PvpConnectionController.h"
#include "Zendrik.Scripts/Features/Pvp/Screen/PvpScreen.h"
#include "Zendrik.Scripts/Interface/Widgets/WidgetsManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Cameras/CameraEvents.h"
#include "Zendrik.Scripts/World/Cameras/CameraRigs.h"
#include "Zendrik.Scripts/World/Cameras/CameraTweener.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Scenarios/FadeScenarios.h"

namespace Zendrik::Game {
namespace {

using namespace FadeScenarios;
using Fade = ScreenFaderUI::FadeType;

const Services<PvpBeginScenarioGenerator, PvpEndScenarioGenerator> services;

constexpr int AlertAction = 1, HandshakeAction = 3;
// By EndPvpType.
constexpr const char* ResultTerms[] = {"pvp_result_peace", "pvp_result_win", "pvp_result_defeat", "pvp_result_draw"};

}  // namespace

ScenarioPtr PvpBeginScenarioGenerator::Generate(std::function<Awaiter<>(CancellationToken)> sceneSwitchAction,
                                                BaseWidgetExecutor& notifyWidget) {
  const Ref<PathSceneRoot> board = _board.Root();
  const Ref<CameraScenariosMono> flights = board->CameraSystem->CameraScenarios;
  const Ref<CameraTransitionScenario> transition = flights->Owner().Find<CameraTransitionScenario>();
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue<ActionScenario>(
      [=, this, &notifyWidget] {
        board->CameraSwayMono->LockFlag.AddUniqueFlag(_lockFlag);
        _widgets.AddWidget(notifyWidget);
        flights->Play(CameraScenariosMono::ScenarioType::Pvp);
        transition->Play(_camera, *board->CameraSystem);
        board->Character->PlayAction(AlertAction);
      },
      true);
  sequence->Enqueue<WaitTimeScenario>(1.0f, true);
  // Stopped first, the flight would snap back in plain sight.
  sequence->Enqueue<ActionScenario>([transition] { transition->Stop(); });
  sequence->Enqueue(CreateFadeInitScenario(_fader, Fade::PvpIn));
  sequence->Enqueue(CreateFadeWaitScenario(_fader));
  sequence->Enqueue<ActionScenario>([flights] { flights->Stop(); });
  sequence->Enqueue<AwaitTaskScenario>(std::move(sceneSwitchAction), true);
  sequence->Enqueue(CreateFadeInvertScenario(_fader, Fade::PvpOut));
  sequence->Enqueue(CreateFadeWaitScenario(_fader));
  sequence->Enqueue(CreateFadeHideScenario(_fader));
  sequence->Enqueue<AwaitTaskScenario>(std::bind_front(&PvpBeginScenarioGenerator::ShowArena, this), true);
  sequence->Enqueue<ActionScenario>([this, board] { board->CameraSwayMono->LockFlag.RemoveFlag(_lockFlag); }, true);
  return sequence;
}

Awaiter<> PvpBeginScenarioGenerator::ShowArena(CancellationToken token) {
  const Ref<PvpSceneRoot> arena = _arena.Root();
  if (!arena) co_return;
  co_await _roller.RollReward(token);
  token.ThrowIfCancelled();
  if (const Ref<CameraTweener> intro = arena->Data.Chunk->StartCameraTweener) {
    _audio.Play(AudioGroupType::Pvp, _audio.References.PvpAudioDescription.CameraMotionCutsceneSound);
    co_await intro->PlayAsync(*arena->CameraSystem, token);
    token.ThrowIfCancelled();
  }
  co_await _screen.Activate();
}

EndPvpType PvpEndScenarioGenerator::GetPvpEndType(const std::optional<Shared::CombatResult>& combat) {
  if (!combat) return EndPvpType::Greet;
  if (!combat->AllyCharacterResults.at(0).IsDied()) return EndPvpType::Win;
  return combat->EnemyCharacterResults.at(0).IsDied() ? EndPvpType::Draw : EndPvpType::Lose;
}

void PvpEndScenarioGenerator::Play(std::shared_ptr<const Result> result) {
  const Ref<PvpSceneRoot> arena = _arena.Root();
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue<ActionScenario>([=, this] {
    const Shared::CombatCharacterData& enemy = result->ResultData.GetEnemyData(_user.PublicId().Value()).CharacterData;
    _combatScreen.SetHealth(*arena->CharacterOther, enemy.Health.Value(), enemy.HealthMax.Value());
    _combatScreen.ShowView();
    _combatScreen.EnableBar(*arena->CharacterOther);
  });
  if (result->CombatResult) {
    sequence->Enqueue<WaitTimeScenario>(arena->AnimationDelaysConfig.StartCombat, true);
    sequence->Enqueue(GenerateCombat(*result));
    sequence->Enqueue<WaitTimeScenario>(arena->AnimationDelaysConfig.CompleteCombat, true);
  } else {
    sequence->Enqueue<AwaitTaskScenario>(std::bind_front(&PvpEndScenarioGenerator::Greet, this), true);
  }
  sequence->Enqueue<AwaitTaskScenario>(std::bind_front(&PvpEndScenarioGenerator::ShowReward, this, result), true);
  sequence->Enqueue(CreateFadeInitScenario(_fader, Fade::PvpCombatEndIn));
  sequence->Enqueue(CreateFadeWaitScenario(_fader));
  sequence->Enqueue<AwaitTaskScenario>(std::bind_front(&PvpEndScenarioGenerator::ReturnToBoard, this, result), true);
  sequence->Enqueue(CreateFadeInvertScenario(_fader, Fade::PvpCombatEndOut));
  sequence->Enqueue(CreateFadeWaitScenario(_fader));
  sequence->Enqueue(CreateFadeHideScenario(_fader));
  _scenarios.Enqueue(sequence);
}

ScenarioPtr PvpEndScenarioGenerator::GenerateCombat(const Result& result) const {
  const PvpSceneRoot& arena = *_arena.Root();
  const Shared::CombatResult& combat = *result.CombatResult;
  return _factory.CreateCombatScenario(
      {.Center = {},
       .Parameters = *arena.AnimationParameters,
       .FirstTeam = {{.Character = *arena.CharacterSelf,
                      .Result = combat.AllyCharacterResults.at(0),
                      .CharacterType = CharacterType::Player}},
       .SecondTeam = {{.Character = *arena.CharacterOther, .Result = combat.EnemyCharacterResults.at(0)}},
       .Screen = _combatScreen});
}

Awaiter<> PvpEndScenarioGenerator::Greet(CancellationToken token) {
  _audio.Play(AudioGroupType::Pvp, _audio.References.PvpAudioDescription.GreetChoiceSound);
  Bindings ends;
  int waiting = 0;
  for (const auto& character : {_arena.Root()->CharacterSelf, _arena.Root()->CharacterOther}) {
    ++waiting;
    // An emote that still plays reports no such end.
    ends.Listen(character->CharacterAnimationMono().CharacterAnimatedEvents->AnimationStateEnded, [&] { --waiting; });
    character->PlayAction(HandshakeAction);
  }
  while (waiting > 0) co_await Engine::NextFrame(token);
}

Awaiter<> PvpEndScenarioGenerator::ShowReward(std::shared_ptr<const Result> result, CancellationToken token) {
  _connection.SetState(ClientPvpState::Idle);
  const auto stash = std::make_shared<PvpRewardStash>();
  co_await stash->InitializeStash(*result->AwardResult, _rewardScreen.IconSettings());
  if (!stash->IsValidAward()) co_return;
  const EndPvpType end = GetPvpEndType(result->CombatResult);
  _rewardScreen.Setup(result->ResultData.GetEnemyData(_user.PublicId().Value()).UserInfo.UserInfo, end, stash,
                      ResultTerms[static_cast<int>(end)]);
  const auto hasShown = std::make_shared<bool>(false);
  _rewardScreen.Show([hasShown] { *hasShown = true; });
  while (!*hasShown || _rewardScreen.IsShowed()) co_await Engine::NextFrame(token);
}

Awaiter<> PvpEndScenarioGenerator::ReturnToBoard(std::shared_ptr<const Result> result, CancellationToken token) {
  _clientData.PvpHealth = -1;
  if (result->CombatResult) {
    const Shared::CharacterResult& own = result->CombatResult->AllyCharacterResults.at(0);
    const std::int64_t most = own.CharacterData->HealthMax.Value();
    _clientData.PvpHealth = std::clamp<std::int64_t>(most - own.LostHealth, 0, most);
  }
  CameraRig& camera = *_board.Root()->CameraSystem;
  camera.SetLocalPosition({});
  camera.SetLocalRotation({});
  co_await _states.SwitchToPathAsync(true);
  while (!_states.StateMachineModel().State()->IsActivatablesCompleted()) co_await Engine::NextFrame(token);
}

}  // namespace Zendrik::Game
