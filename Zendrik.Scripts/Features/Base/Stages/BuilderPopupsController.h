#pragma once

#include <cstdint>

#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

namespace Zendrik::Game {

class BuilderSceneCardsModel;
struct BuilderSceneProvider;
class BuilderScreenUIPresenter;
struct ClientData;
class EventRewardScreenViewModel;
class IMineLevelUp;
class IUIStatePopupFilter;
class PopupManager;
class TrophyCongratulationsPopupUIPresenter;

// Shows what the player gets for a finished stage, one screen after the other: the new level of the mine, the prize of
// the live event "base rush", and the reward of the stage itself.
class BuilderPopupsController final : public IScopeStarter<BuilderInstaller>, public IDisposable, Bindings {
 public:
  BuilderPopupsController(Shared::IUser& user, ClientData& clientData, BuilderSceneProvider& scene,
                          BuilderSceneCardsModel& cards, BuilderScreenUIPresenter& screen, PopupManager& popups,
                          EventRewardScreenViewModel& rewardScreen, IMineLevelUp& mine,
                          TrophyCongratulationsPopupUIPresenter& trophyPopup, IUIStatePopupFilter& filter);

  // Shows what the player gets for a finished stage, as soon as the scene's earlier animations are over.
  void AddPopupsToSequence();

  Awaiter<> ScopeStartAsync(CancellationToken) override;
  void Dispose() override;

 private:
  Awaiter<> ShowPopups(CancellationToken token);
  void ShowScreenAgain();
  void AddPopup(Awaiter<> (BuilderPopupsController::*show)());
  Awaiter<> ShowLevelUp();
  Awaiter<> ShowBaseRushReward();
  Awaiter<> ShowCompletionReward();
  Awaiter<> ShowRewardScreen();

  Shared::IUser& _user;
  ClientData& _clientData;
  BuilderSceneProvider& _scene;
  BuilderSceneCardsModel& _cards;
  BuilderScreenUIPresenter& _screen;
  PopupManager& _popups;
  EventRewardScreenViewModel& _rewardScreen;
  IMineLevelUp& _mine;
  TrophyCongratulationsPopupUIPresenter& _trophyPopup;
  IUIStatePopupFilter& _filter;
  std::int64_t _shownLevel = 0;  // the last level of the mine that the player has been told about
  Shared::SharedAwardResult _baseRushAward;
  bool _hasHiddenScreen = false;  // whether the base's screen was hidden, and has to be shown again
};

}  // namespace Zendrik::Game
