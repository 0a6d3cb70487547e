#pragma once

#include "Zendrik.Scripts/Features/Pvp/Screen/PvpScreenModels.h"
#include "Zendrik.Scripts/Session/Time/ProgressHelper.h"

namespace Zendrik::Game {

struct ClientData;

// What lies over the arena while the two decide: their faces, the time, the two choices, emotes and a chat. The
// player's bar stays through the duel.
class PvpScreenViewModel : public ViewModel<PvpScreenModel&> {
 public:
  static constexpr std::int64_t SET_DEFAULT_FRIENDLY_SHIFT_MS = 500;
  static constexpr std::int64_t EmotesEndMs = 3000;
  // While the dice roll by themselves, whoever leaves the screen alone attacks so soon, but not in the first duel. The
  // screen then stays for three more seconds, in which they can still change their mind.
  static constexpr float AutoAttackSeconds = ProgressHelper::SecondsToRead - 3;

  PvpScreenViewModel(PvpScreenModel& model, DecisionModel& decision, EmotesPanelModel& emotes,
                     PvpEnemyEmotesController& enemyEmotes, PvpChatModel& chat, StatsModel& stats,
                     PvpSceneProvider& scene, Shared::IUser& user, const ClientData& clientData)
      : ViewModel(model),
        Decision(decision),
        Emotes(emotes),
        Chat(chat),
        Stats(stats),
        Scene(scene),
        _enemyEmotes(enemyEmotes),
        _user(user),
        _clientData(clientData) {}

  DecisionModel& Decision;
  EmotesPanelModel& Emotes;
  PvpChatModel& Chat;
  StatsModel& Stats;
  PvpSceneProvider& Scene;

  Property<bool> AreEmotesHidden, IsTimeOut;
  Trigger UpdateViewField;  // once in a frame

  bool MayChat() const;
  void ShowEmote(int animationActionIndex);

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  void OnTimeLeft(std::int64_t timeLeft);

  PvpEnemyEmotesController& _enemyEmotes;
  Shared::IUser& _user;
  const ClientData& _clientData;
  Bindings _whileShown;
  Framework::CancellationSource _autoAttack;
};

}  // namespace Zendrik::Game
