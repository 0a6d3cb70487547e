#include "Zendrik.Scripts/Features/Pvp/Screen/PvpScreenModels.h"

#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Chat/ChatText.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/Messages/PvpMessages.h"
#include "Orvane.Local.Shared/Names/NicknameValidator.h"
#include "Orvane.Local.Shared/Raids/RevengePlayersSharedData.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Scene/BoardWidgets.h"
#include "Zendrik.Scripts/Features/Pvp/Arena/PvpState.h"
#include "Zendrik.Scripts/Features/Pvp/PvpConnectionController.h"
#include "Zendrik.Scripts/Features/Pvp/PvpExtensions.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"
#include "Zendrik.Scripts/Session/Time/TimeModel.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {
namespace {

const Services<PvpScreenModel, DecisionModel, PvpEnemyEmotesController, EmotesPanelModel, PvpChatModel, StatsModel>
    services;

constexpr std::int64_t SpeedUpMs = 3000;  // how much time is left after both players have decided

void PlayEmote(UserCharacterMono& character, int index, bool isSelf, AudioManager& audio) {
  character.PlayAction(index);
  const PvpAudioDescription& sounds = audio.References.PvpAudioDescription;
  switch (PvpEmoteType(index)) {
    case PvpEmoteType::Greetings:
      return audio.Play(AudioGroupType::Pvp, isSelf ? sounds.SelfGreetingsEmoteSound : sounds.OtherGreetingsEmoteSound);
    case PvpEmoteType::Angry:
      return audio.Play(AudioGroupType::Pvp, isSelf ? sounds.SelfAngryEmoteSound : sounds.OtherAngryEmoteSound);
    case PvpEmoteType::Chicken:
      return audio.Play(AudioGroupType::Pvp, isSelf ? sounds.SelfChickenEmoteSound : sounds.OtherChickenEmoteSound);
  }
  Engine::Logger::LogWarning(
      fmt::format("{} character sound for emote type - `{}` is not supported!", isSelf ? "SELF" : "OTHER", index));
}

bool HasAttackedBefore(const Shared::IUser& user, std::int64_t enemyId) {
  for (const auto& attacker : user.ReadOnly().RevengePlayers) {
    if (attacker.UserInfo.PublicId.Value() == enemyId) return true;
  }
  return false;
}

}  // namespace

void ProfileWidgetModel::Init(std::string nickname, std::string avatarId, bool isRevenge) {
  Nickname.SetValue(std::move(nickname));
  AvatarId.SetValue(std::move(avatarId));
  IsRevenge.SetValue(isRevenge);
}

// In the arena, two players have some seconds to choose between greeting and attacking. The server may tell how many
// even before the arena opens. So `_stateObserver` calls ReadTimer from the start of the session on, whenever the
// server sends something new.
PvpScreenModel::PvpScreenModel(Shared::IUser& user, Shared::ClientEvents& events, PvpConnectionController& connection)
    : _user(user),
      _connection(connection),
      _stateObserver(PvpExtensions::ServerState(user), std::bind_front(&PvpScreenModel::ReadTimer, this),
                     Shared::DataObserverOptions::CallOnCreate) {
  // When the other player has decided, the screen shows that they are ready. It can't show what they have chosen,
  // because the server doesn't tell that yet. Once the time to decide is over (AllowsDecision), this no longer matters.
  Listen(events.PvpOpponentDecided.Handler, [this](const Unit&) {
    if (PvpExtensions::AllowsDecision(_user)) EnemyProfileWidgetModel.IsReady.SetValue(true);
  });
}

// Remembers until when the players can choose between greeting and attacking, because the screen may be shown much
// later.
void PvpScreenModel::ReadTimer() {
  const Shared::PvpStateData& server = PvpExtensions::ServerState(_user);

  // The server's Timer says how much time is left. But when both players have chosen, only SpeedUpMs are left, whatever
  // it says.
  const bool isSpedUp = server.State() == Shared::PvpStateData::PvpState::MakingDecisionSpeedUp;
  const std::int64_t timeLeft = isSpedUp ? SpeedUpMs : server.Timer.Value();

  // While the player decides, the server may send the same again with other news. Then the time doesn't begin anew.
  const std::pair read{server.StateData.Value(), timeLeft};
  const bool isSame = std::exchange(_lastRead, read) == read;
  const bool isDeciding = _connection.State() > ClientPvpState::Ready;
  if (!isSame || !isDeciding) _endTime = _user.Time().Now() + timeLeft;
}

Awaiter<> PvpScreenModel::StateActivateAsync(CancellationToken) {
  PlayerProfileWidgetModel.Init(_user.Name().Value().value_or(""), _user.Avatar().Value().value_or(""),
                                /*isRevenge=*/false);
  const Shared::PvpUserInfo* const info = PvpExtensions::GetEnemyPvpUserInfo(_user);
  if (info) {
    const Shared::UserInfoData& enemy = info->UserInfo;
    const bool isRevenge = HasAttackedBefore(_user, enemy.PublicId.Value());
    EnemyProfileWidgetModel.Init(enemy.Name.Value().value_or(""), enemy.Avatar.Value().value_or(""), isRevenge);
  }
  _connection.SetState(ClientPvpState::MakingDecision);
  _isSettled = false;             // the server hasn't ended this encounter yet
  TimerLeftProgress.SetValue(1);  // a full bar
  co_return;
}

void PvpScreenModel::StateDeactivate() {
  PlayerProfileWidgetModel.IsReady.SetValue(false);
  EnemyProfileWidgetModel.IsReady.SetValue(false);
}

void PvpScreenModel::StateTick() {
  const bool hasEnded = PvpExtensions::ServerState(_user).State() == Shared::PvpStateData::PvpState::None;
  if (hasEnded && !_isSettled) {
    _isSettled = true;  // the server has ended the encounter, so the player can't decide anymore
    _connection.SetState(ClientPvpState::PlayingResult);
  }
  TimeLeft.SetValue(_isSettled ? 0 : _endTime - _user.Time().Now());

  // When the bar was full, _duration was left.
  const float share = static_cast<float>(TimeLeft.Value()) / static_cast<float>(_duration);
  TimerLeftProgress.SetValue(std::clamp(share, 0.0f, 1.0f));
}

// The time that is left now counts as a full bar.
void PvpScreenModel::NormalizeProgress() {
  _duration = std::max<std::int64_t>(_endTime - _user.Time().Now(), 1);
  StateTick();
}

// Any touch hides the explanation of the buttons.
DecisionModel::DecisionModel(Shared::IUser& user, PvpConnectionController& connection, CommandManagerModel& commands,
                             InputService& input, PvpScreenModel& screen)
    : _connection(connection),
      _commands(commands),
      _screen(screen),
      _stateObserver(
          PvpExtensions::ServerState(user), [&] { ButtonsEnabled.SetValue(PvpExtensions::AllowsDecision(user)); },
          Shared::DataObserverOptions::CallOnCreate) {
  Listen(input.FingerTouched(), [this](const Engine::InputAction&) { HideInfo.Call(); });
}

void DecisionModel::SetDecision(const Shared::PvpDecisionDescription& decision) {
  if (!ButtonsEnabled.Value() || DecisionMade.Value() == &decision) return;
  _connection.SetState(ClientPvpState::AwaitingResult);  // remembers how far the encounter has come
  _commands.Send<Shared::PvpDecisionRequest>(decision);
  DecisionMade.SetValue(&decision);
  _screen.PlayerProfileWidgetModel.IsReady.SetValue(true);  // the screen shows that the player has decided
}

void PvpEnemyEmotesController::Activate() {
  Deactivate();
  _emotes = _events.PvpEmote.Handler.Listen(On<&PvpEnemyEmotesController::OnReceiveEmote>(this));
}

void PvpEnemyEmotesController::OnReceiveEmote(const std::int32_t& emoteIndex) {
  if (_scene.Root()) PlayEmote(*_scene.Root()->CharacterOther, emoteIndex, /*isSelf=*/false, _audio);
}

Awaiter<> EmotesPanelModel::StateActivateAsync(CancellationToken) {
  Listen(_scene.Root()->CharacterSelf->CharacterAnimationMono().CharacterAnimatedEvents->AnimationStateExit,
         [this] { EmotesLocked = false; });
  co_return;
}

void EmotesPanelModel::ShowEmote(int animationActionIndex) {
  if (!_scene.Root() || EmotesLocked) return;
  EmotesLocked = true;
  PlayEmote(*_scene.Root()->CharacterSelf, animationActionIndex, /*isSelf=*/true, _audio);
  _commands.Send<Shared::PvpEmoteRequest>(animationActionIndex);
}

PvpChatModel::PvpChatModel(CommandManagerModel& commands, Shared::ClientEvents& events, TimeModel& time)
    : _commands(commands), _antiSpam(time.UserNow()) {
  Listen(events.ReceiveMyPvpChatMessage.Handler, [this](const std::string& line) { PlayerNewMessage.Call(line); });
  Listen(events.ReceiveEnemyPvpChatMessage.Handler, [this](const std::string& line) { EnemyNewMessage.Call(line); });
}

// Returns false if the text has to stay in the text field.
bool PvpChatModel::SendMessage(std::string_view message) {
  std::string line = Shared::NicknameValidator::TrimSpaces(message);
  if (!Shared::ChatText::IsReadable(line)) return true;  // an empty message isn't sent, and is removed from the field
  if (_antiSpam.CheckSpam()) {
    // What players write stays out of the log, which goes to the crash reporter.
    Engine::Logger::LogWarning("Sending spam message: ***");
    return false;
  }
  _antiSpam.CountMessage();
  _commands.Send<Shared::SendPvpChatMessageRequest>(std::move(line));
  return true;
}

Awaiter<> StatsModel::StateActivateAsync(CancellationToken token) {
  // Both characters' bars look the same, so this one uses the settings for the enemy's bar.
  const auto look =
      co_await ViewDescriptionManager::GetViewDescription<PvpHealthBarViewDescription>("enemy_health_bar");
  Bar.Offset = look->Offset;
  Bar.DmgAnimationSpeed = look->DamageAnimationSpeed;
  ViewDescriptionManager::Release(look);
  if (token.IsCancelled()) co_return;

  UserCharacterMono& character = *_scene.Root()->CharacterSelf;
  Bar.FollowTarget = character.GetBoneTransform("Spine");
  Bar.Power.SetValue(_user.GetStat("power").GetAmount());
  Bar.MaxHealth.SetValue(static_cast<float>(_user.GetStat("health").GetAmount()));
  Bar.Health.SetValue(Bar.MaxHealth.Value());
  Bar.SetViewState(/*isVisibleHp=*/true, /*isVisiblePower=*/true);
  Listen(character.DamageReceived,
         [this](std::int64_t, std::int64_t left) { Bar.Health.SetValue(static_cast<float>(left)); });
}

}  // namespace Zendrik::Game
