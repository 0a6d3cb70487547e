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

constexpr int AlertAction = 1, HandshakeAction = 3;  // gestures that UserCharacterMono::PlayAction plays
// In the order of EndPvpType.
constexpr const char* ResultTerms[] = {"pvp_result_peace", "pvp_result_win", "pvp_result_defeat", "pvp_result_draw"};

}  // namespace

// Returns a scenario that takes the player from the board to the arena, to meet another player. `sceneSwitchAction`
// opens the arena, and `notifyWidget` is the panel that announces the encounter.
ScenarioPtr PvpBeginScenarioGenerator::Generate(std::function<Awaiter<>(CancellationToken)> sceneSwitchAction,
                                                BaseWidgetExecutor& notifyWidget) {
  const Ref<PathSceneRoot> board = _board.Root();
  const Ref<CameraScenariosMono> flights = board->CameraSystem->CameraScenarios;
  const Ref<CameraTransitionScenario> transition = flights->Owner().Find<CameraTransitionScenario>();
  const auto sequence = std::make_shared<SequenceScenario>();
  constexpr bool needWait = true;  // the player can't roll until this scenario has ended

  // Until the end of the whole sequence, the player's finger can't move the board's camera.
  sequence->Enqueue<ActionScenario>(
      [=, this, &notifyWidget] {
        board->CameraSwayMono->LockFlag.AddUniqueFlag(_lockFlag);
        _widgets.AddWidget(notifyWidget);
        flights->Play(CameraScenariosMono::ScenarioType::Pvp);
        transition->Play(_camera, *board->CameraSystem);  // lets the camera follow this flight
        board->Character->PlayAction(AlertAction);
      },
      needWait);
  sequence->Enqueue<WaitTimeScenario>(1.0f, needWait);

  // Stop the camera, and make the screen dark. Only then call flights->Stop(), which puts the camera's objects back to
  // where they were before the flight. The player must not see this jump.
  sequence->Enqueue<ActionScenario>([transition] { transition->Stop(); });
  sequence->Enqueue(CreateFadeInitScenario(_fader, Fade::PvpIn));
  sequence->Enqueue(CreateFadeWaitScenario(_fader));
  sequence->Enqueue<ActionScenario>([flights] { flights->Stop(); });

  // Open the arena in the dark, and make the screen bright again.
  sequence->Enqueue<AwaitTaskScenario>(std::move(sceneSwitchAction), needWait);
  sequence->Enqueue(CreateFadeInvertScenario(_fader, Fade::PvpOut));
  sequence->Enqueue(CreateFadeWaitScenario(_fader));
  sequence->Enqueue(CreateFadeHideScenario(_fader));

  // Show the player what they can win and whom they have met, and let them choose.
  sequence->Enqueue<AwaitTaskScenario>(std::bind_front(&PvpBeginScenarioGenerator::ShowArena, this), needWait);

  sequence->Enqueue<ActionScenario>([this, board] { board->CameraSwayMono->LockFlag.RemoveFlag(_lockFlag); }, needWait);
  return sequence;
}

// First, a reel shows which prize is in the arena's crate. Then the camera moves back, until it sees both characters.
Awaiter<> PvpBeginScenarioGenerator::ShowArena(CancellationToken token) {
  const Ref<PvpSceneRoot> arena = _arena.Root();
  if (!arena) co_return;  // the arena could not be loaded
  co_await _roller.RollReward(token);
  token.ThrowIfCancelled();
  if (const Ref<CameraTweener> intro = arena->Data.Chunk->StartCameraTweener) {
    _audio.Play(AudioGroupType::Pvp, _audio.References.PvpAudioDescription.CameraMotionCutsceneSound);
    co_await intro->PlayAsync(*arena->CameraSystem, token);
    token.ThrowIfCancelled();
  }
  co_await _screen.Activate();
}

// Returns how the encounter with another player has ended.
EndPvpType PvpEndScenarioGenerator::GetPvpEndType(const std::optional<Shared::CombatResult>& combat) {
  if (!combat) return EndPvpType::Greet;  // they have greeted each other instead of fighting
  const bool hasPlayerDied = combat->AllyCharacterResults.at(0).IsDied();
  if (!hasPlayerDied) return EndPvpType::Win;
  const bool hasEnemyDied = combat->EnemyCharacterResults.at(0).IsDied();
  return hasEnemyDied ? EndPvpType::Draw : EndPvpType::Lose;
}

// Shows how the encounter ends: with a duel or a greeting, then the reward, which the player has got already, and the
// way back to the board.
void PvpEndScenarioGenerator::Play(std::shared_ptr<const Result> result) {
  const Ref<PvpSceneRoot> arena = _arena.Root();
  const auto sequence = std::make_shared<SequenceScenario>();
  constexpr bool needWait = true;  // the player can't roll until this scenario has ended
  sequence->Enqueue<ActionScenario>([=, this] { ShowEnemyHealth(*arena, *result); });

  if (result->CombatResult) {
    sequence->Enqueue<WaitTimeScenario>(arena->AnimationDelaysConfig.StartCombat, needWait);
    sequence->Enqueue(GenerateCombat(*result));
    sequence->Enqueue<WaitTimeScenario>(arena->AnimationDelaysConfig.CompleteCombat, needWait);
  } else {
    sequence->Enqueue<AwaitTaskScenario>(std::bind_front(&PvpEndScenarioGenerator::Greet, this), needWait);
  }
  sequence->Enqueue<AwaitTaskScenario>(std::bind_front(&PvpEndScenarioGenerator::ShowReward, this, result), needWait);
  AddWayBack(*sequence, result);
  _scenarios.Enqueue(sequence);
}

bool PvpEndScenarioGenerator::TryLeave() {
  if (_scenarios.NeedWait()) return false;
  _connection.SetState(ClientPvpState::Idle);
  const auto sequence = std::make_shared<SequenceScenario>();
  AddWayBack(*sequence, /*result=*/nullptr);
  _scenarios.Enqueue(sequence);
  return true;
}

// The bar over the player's own character is a part of another screen.
void PvpEndScenarioGenerator::ShowEnemyHealth(const PvpSceneRoot& arena, const Result& result) const {
  const Shared::CombatCharacterData& enemy = result.ResultData.GetEnemyData(_user.PublicId().Value()).CharacterData;
  _combatScreen.SetHealth(*arena.CharacterOther, enemy.Health.Value(), enemy.HealthMax.Value());
  _combatScreen.ShowView();
  _combatScreen.EnableBar(*arena.CharacterOther);
}

void PvpEndScenarioGenerator::AddWayBack(SequenceScenario& sequence, std::shared_ptr<const Result> result) {
  sequence.Enqueue(CreateFadeInitScenario(_fader, Fade::PvpCombatEndIn));
  sequence.Enqueue(CreateFadeWaitScenario(_fader));
  sequence.Enqueue<AwaitTaskScenario>(std::bind_front(&PvpEndScenarioGenerator::ReturnToBoard, this, std::move(result)),
                                      /*needWait=*/true);
  sequence.Enqueue(CreateFadeInvertScenario(_fader, Fade::PvpCombatEndOut));
  sequence.Enqueue(CreateFadeWaitScenario(_fader));
  sequence.Enqueue(CreateFadeHideScenario(_fader));
}

// The rules have already played the duel (`CombatResult`).
ScenarioPtr PvpEndScenarioGenerator::GenerateCombat(const Result& result) const {
  const PvpSceneRoot& arena = *_arena.Root();
  const Shared::CombatResult& combat = *result.CombatResult;
  return _factory.CreateCombatScenario(
      {.Center = {},  // isn't needed, because these two don't walk
       .Parameters = *arena.AnimationParameters,
       .FirstTeam = {{.Character = *arena.CharacterSelf,
                      .Result = combat.AllyCharacterResults.at(0),
                      .CharacterType = CharacterType::Player}},
       .SecondTeam = {{.Character = *arena.CharacterOther, .Result = combat.EnemyCharacterResults.at(0)}},
       .Screen = _combatScreen});
}

Awaiter<> PvpEndScenarioGenerator::Greet(CancellationToken token) {
  _audio.Play(AudioGroupType::Pvp, _audio.References.PvpAudioDescription.GreetChoiceSound);
  Bindings onEnded;
  int greetingCount = 0;  // how many characters are still greeting
  for (const auto& character : {_arena.Root()->CharacterSelf, _arena.Root()->CharacterOther}) {
    ++greetingCount;
    // AnimationStateEnded is raised at the end of the greeting. It isn't raised at the end of a gesture that the
    // character may still be playing.
    onEnded.Listen(character->CharacterAnimationMono().CharacterAnimatedEvents->AnimationStateEnded,
                   [&] { --greetingCount; });
    character->PlayAction(HandshakeAction);
  }
  while (greetingCount > 0) co_await Engine::NextFrame(token);
}

Awaiter<> PvpEndScenarioGenerator::ShowReward(std::shared_ptr<const Result> result, CancellationToken token) {
  _connection.SetState(ClientPvpState::Idle);  // the encounter is over

  const auto stash = std::make_shared<PvpRewardStash>();
  co_await stash->InitializeStash(*result->AwardResult, _rewardScreen.IconSettings());
  if (!stash->IsValidAward()) co_return;  // there is nothing to show

  const EndPvpType end = GetPvpEndType(result->CombatResult);
  const auto& enemy = result->ResultData.GetEnemyData(_user.PublicId().Value());
  _rewardScreen.Setup(enemy.UserInfo.UserInfo, end, stash, ResultTerms[static_cast<int>(end)]);

  // If `token` is cancelled, this coroutine ends, but the screen may still call the lambda. So `hasAppeared` has to
  // live as long as the lambda.
  const auto hasAppeared = std::make_shared<bool>(false);
  _rewardScreen.Show([hasAppeared] { *hasAppeared = true; });
  while (!*hasAppeared || _rewardScreen.IsShowed()) co_await Engine::NextFrame(token);
}

Awaiter<> PvpEndScenarioGenerator::ReturnToBoard(std::shared_ptr<const Result> result, CancellationToken token) {
  // Remember the health that is left after the duel, so that the board can show how it recovers. -1 means that there
  // was no duel.
  _clientData.PvpHealth = -1;
  if (result && result->CombatResult) {
    const Shared::CharacterResult& self = result->CombatResult->AllyCharacterResults.at(0);
    const std::int64_t healthMax = self.CharacterData->HealthMax.Value();
    _clientData.PvpHealth = std::clamp<std::int64_t>(healthMax - self.LostHealth, 0, healthMax);
  }

  // The board's camera may still have been on its way back from a fight when the player left.
  CameraRig& camera = *_board.Root()->CameraSystem;
  camera.SetLocalPosition({});
  camera.SetLocalRotation({});
  co_await _states.SwitchToPathAsync(/*unloadCurrentScene=*/true);
  while (!_states.StateMachineModel().State()->IsActivatablesCompleted()) co_await Engine::NextFrame(token);
}

}  // namespace Zendrik::Game
