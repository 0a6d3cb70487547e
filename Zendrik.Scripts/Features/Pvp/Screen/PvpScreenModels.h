#pragma once

#include <optional>

#include "Orvane.Local.Shared/Chat/ChatAntiSpam.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Pvp/PvpDecisions.h"
#include "Zendrik.Scripts/Interface/HealthBars/HealthBars.h"

namespace Zendrik::Shared {
struct ClientEvents;
}

// The data behind the screen on which two players decide whether to greet or to attack.
namespace Zendrik::Game {

class AudioManager;
class CommandManagerModel;
class InputService;
class PvpConnectionController;
struct PvpSceneProvider;
class TimeModel;

// IsReady is true when this player has decided whether to greet or to attack. IsRevenge is true for an opponent who has
// raided or robbed the player lately.
struct ProfileWidgetModel {
  Property<std::string> Nickname, AvatarId;
  Property<bool> IsRevenge, IsReady;

  void Init(std::string nickname, std::string avatarId, bool isRevenge);
};

class PvpScreenModel : public IStateActivatable<PvpState>, public IStateTickable<PvpState>, Bindings {
 public:
  PvpScreenModel(Shared::IUser& user, Shared::ClientEvents& events, PvpConnectionController& connection);

  ProfileWidgetModel PlayerProfileWidgetModel, EnemyProfileWidgetModel;
  Property<std::int64_t> TimeLeft;       // in milliseconds
  Property<float> TimerLeftProgress{1};  // how full the time bar is, from 0 to 1

  void NormalizeProgress();

  Awaiter<> StateActivateAsync(CancellationToken) override;
  void StateDeactivate() override;
  void StateTick() override;

 private:
  void ReadTimer();

  Shared::IUser& _user;
  PvpConnectionController& _connection;
  std::pair<int, std::int64_t> _lastRead;    // the stage and the time left, as the server has last sent them
  std::int64_t _endTime = 0, _duration = 1;  // when the time is over, and how long a full bar lasts; in milliseconds
  bool _isSettled = false;                   // true once the server has ended the encounter
  Shared::SharedDataObserver _stateObserver;
};

class DecisionModel : public IStateActivatable<PvpState>, Bindings {
 public:
  DecisionModel(Shared::IUser& user, PvpConnectionController& connection, CommandManagerModel& commands,
                InputService& input, PvpScreenModel& screen);

  Property<const Shared::PvpDecisionDescription*> DecisionMade;  // null before the player has decided
  Property<bool> ButtonsEnabled;                                 // true while the server accepts a decision
  Trigger HideInfo;                                              // hides the explanation of the two choices

  bool IsSelectedDecisionMade() const { return DecisionMade.Value(); }
  // The player can still change the decision. Does nothing if the server doesn't accept decisions now.
  void SetDecision(const Shared::PvpDecisionDescription& decision);

  Awaiter<> StateActivateAsync(CancellationToken) override { return Framework::ToAsync(); }
  void StateDeactivate() override { DecisionMade.SetValue(nullptr); }

 private:
  PvpConnectionController& _connection;
  CommandManagerModel& _commands;
  PvpScreenModel& _screen;
  Shared::SharedDataObserver _stateObserver;
};

// UserCharacterMono::PlayAction plays a gesture by its number.
enum class PvpEmoteType { Greetings = 4, Angry, Chicken };

class PvpEnemyEmotesController {
 public:
  PvpEnemyEmotesController(Shared::ClientEvents& events, PvpSceneProvider& scene, AudioManager& audio)
      : _events(events), _scene(scene), _audio(audio) {}

  void Activate();
  void Deactivate() { _emotes = {}; }

 private:
  void OnReceiveEmote(const std::int32_t& emoteIndex);

  Shared::ClientEvents& _events;
  PvpSceneProvider& _scene;
  AudioManager& _audio;
  Subscription _emotes;
};

// Plays the player's own gestures, and sends them to the other player.
class EmotesPanelModel : public IStateActivatable<PvpState>, Bindings {
 public:
  EmotesPanelModel(PvpSceneProvider& scene, CommandManagerModel& commands, AudioManager& audio)
      : _scene(scene), _commands(commands), _audio(audio) {}

  bool EmotesLocked = false;  // true while a gesture is played

  void ShowEmote(int animationActionIndex);

  Awaiter<> StateActivateAsync(CancellationToken) override;
  void StateDeactivate() override { ClearBindings(); }

 private:
  PvpSceneProvider& _scene;
  CommandManagerModel& _commands;
  AudioManager& _audio;
};

// The chat. Even the player's own messages are shown only after the server has sent them back.
class PvpChatModel : Bindings {
 public:
  PvpChatModel(CommandManagerModel& commands, Shared::ClientEvents& events, TimeModel& time);

  Trigger1<std::string> PlayerNewMessage, EnemyNewMessage;

  // Returns false if the player has sent too many messages in a short time.
  bool SendMessage(std::string_view message);

 private:
  CommandManagerModel& _commands;
  Shared::ChatAntiSpam _antiSpam;
};

// The bar over the player's own character, which shows its health and power.
class StatsModel : public IStateActivatable<PvpState>, Bindings {
 public:
  StatsModel(Shared::IUser& user, PvpSceneProvider& scene) : _user(user), _scene(scene) {}

  HealthBarViewModel Bar;

  Awaiter<> StateActivateAsync(CancellationToken token) override;
  void StateDeactivate() override { ClearBindings(); }

 private:
  Shared::IUser& _user;
  PvpSceneProvider& _scene;
};

}  // namespace Zendrik::Game
