#pragma once

#include "Zendrik.Scripts/Features/Pvp/Screen/PvpScreenModels.h"

namespace Zendrik::Game {

// The screen over the arena, while the two players decide whether to greet or to attack. The bar with the player's own
// health stays during the duel.
class PvpScreenViewModel : public ViewModel<PvpScreenModel&> {
 public:
  // If the player hasn't decided half a second before the time is over, the client greets for them.
  static constexpr std::int64_t SET_DEFAULT_FRIENDLY_SHIFT_MS = 500;
  // When only 3 seconds are left to decide, the buttons for gestures disappear, unless a gesture is being played.
  static constexpr std::int64_t EmotesEndMs = 3000;

  PvpScreenViewModel(PvpScreenModel& model, DecisionModel& decision, EmotesPanelModel& emotes,
                     PvpEnemyEmotesController& enemyEmotes, PvpChatModel& chat, StatsModel& stats,
                     PvpSceneProvider& scene, Shared::IUser& user)
      : ViewModel(model),
        Decision(decision),
        Emotes(emotes),
        Chat(chat),
        Stats(stats),
        Scene(scene),
        _enemyEmotes(enemyEmotes),
        _user(user) {}

  DecisionModel& Decision;
  EmotesPanelModel& Emotes;
  PvpChatModel& Chat;
  StatsModel& Stats;
  PvpSceneProvider& Scene;

  Property<bool> AreEmotesHidden, IsTimeOut;
  Trigger UpdateViewField;  // is called in each frame
  Trigger StopHeartbeat;    // while the player decides, the phone vibrates like a heartbeat; this ends it

  bool MayChat() const;
  void ShowEmote(int animationActionIndex);

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  void OnTimeLeft(std::int64_t timeLeft);
  void GreetIfUndecided();
  void EndEmotes();

  PvpEnemyEmotesController& _enemyEmotes;
  Shared::IUser& _user;
  Bindings _whileShown;
};

}  // namespace Zendrik::Game
