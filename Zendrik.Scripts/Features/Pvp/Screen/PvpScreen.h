#pragma once

#include "Zendrik.Scripts/Features/Pvp/Screen/PvpScreenModels.h"

namespace Zendrik::Game {

// What lies over the arena while the two decide: their faces, the time, the two choices, emotes and a chat. The
// player's bar stays through the duel.
class PvpScreenViewModel : public ViewModel<PvpScreenModel&> {
 public:
  static constexpr std::int64_t SET_DEFAULT_FRIENDLY_SHIFT_MS = 500;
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
  Trigger UpdateViewField;  // once in a frame
  Trigger HeartCalms;       // once the player has been chosen for, or the time is over

  bool MayChat() const;
  void ShowEmote(int animationActionIndex);

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  void OnTimeLeft(std::int64_t timeLeft);

  PvpEnemyEmotesController& _enemyEmotes;
  Shared::IUser& _user;
  Bindings _whileShown;
};

}  // namespace Zendrik::Game
