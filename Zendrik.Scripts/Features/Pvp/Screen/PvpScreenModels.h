#pragma once

#include <optional>

#include "Orvane.Local.Shared/Chat/ChatAntiSpam.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Pvp/PvpDecisions.h"
#include "Zendrik.Scripts/Interface/HealthBars/HealthBars.h"

namespace Zendrik::Shared {
struct ClientEvents;
}

// What the screen of an encounter shows and sends. All are services of the session, and begin anew with each encounter.
namespace Zendrik::Game {

class AudioManager;
class CommandManagerModel;
class InputService;
class PvpConnectionController;
struct PvpSceneProvider;
class TimeModel;

struct ProfileWidgetModel {
  Property<std::string> Nickname, AvatarId;
  Property<bool> IsRevenge, IsReady;

  void Init(std::string nickname, std::string avatarId, bool isRevenge);
};

// The two who meet, and the time that they have to decide.
class PvpScreenModel : public IStateActivatable<PvpState>, public IStateTickable<PvpState>, Bindings {
 public:
  PvpScreenModel(Shared::IUser& user, Shared::ClientEvents& events, PvpConnectionController& connection);

  ProfileWidgetModel PlayerProfileWidgetModel, EnemyProfileWidgetModel;
  Property<std::int64_t> TimeLeft;  // in milliseconds
  Property<float> TimerLeftProgress{1};

  // What is left now is the whole bar.
  void NormalizeProgress();

  Awaiter<> StateActivateAsync(CancellationToken) override;
  void StateDeactivate() override;
  void StateTick() override;

 private:
  void ReadTimer();

  Shared::IUser& _user;
  PvpConnectionController& _connection;
  std::int64_t _endTime = 0, _duration = 1;
  bool _isSettled = false;
  Shared::SharedDataObserver _state;
};

class DecisionModel : public IStateActivatable<PvpState>, Bindings {
 public:
  DecisionModel(Shared::IUser& user, PvpConnectionController& connection, CommandManagerModel& commands,
                InputService& input, PvpScreenModel& screen);

  Property<const Shared::PvpDecisionDescription*> DecisionMade;
  Property<bool> ButtonsEnabled;
  Trigger HideInfo;

  bool IsSelectedDecisionMade() const { return DecisionMade.Value(); }
  // Nothing happens unless the server takes decisions now.
  void SetDecision(const Shared::PvpDecisionDescription& decision);

  Awaiter<> StateActivateAsync(CancellationToken) override { return Framework::ToAsync(); }
  void StateDeactivate() override { DecisionMade.SetValue(nullptr); }

 private:
  PvpConnectionController& _connection;
  CommandManagerModel& _commands;
  PvpScreenModel& _screen;
  Shared::SharedDataObserver _state;
};

// Also the actions of the characters that show them.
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

// One emote plays at a time.
class EmotesPanelModel : public IStateActivatable<PvpState>, Bindings {
 public:
  EmotesPanelModel(PvpSceneProvider& scene, CommandManagerModel& commands, AudioManager& audio)
      : _scene(scene), _commands(commands), _audio(audio) {}

  bool EmotesLocked = false;

  void ShowEmote(int animationActionIndex);

  Awaiter<> StateActivateAsync(CancellationToken) override;
  void StateDeactivate() override { ClearBindings(); }

 private:
  PvpSceneProvider& _scene;
  CommandManagerModel& _commands;
  AudioManager& _audio;
};

// A line shows only when the server sends it, the player's own too.
class PvpChatModel : Bindings {
 public:
  PvpChatModel(CommandManagerModel& commands, Shared::ClientEvents& events, TimeModel& time);

  Trigger1<std::string> PlayerNewMessage, EnemyNewMessage;

  // False where it has to wait.
  bool SendMessage(std::string_view message);

 private:
  CommandManagerModel& _commands;
  Shared::ChatAntiSpam _antiSpam;
};

// The player's own bar, over their character.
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
