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

// What a finished stage has brought, one screen after the other: the mine's new level, the prize of a base rush, and
// the stage's own reward.
class BuilderPopupsController final : public IScopeStarter<BuilderInstaller>, public IDisposable, Bindings {
 public:
  BuilderPopupsController(Shared::IUser& user, ClientData& clientData, BuilderSceneProvider& scene,
                          BuilderSceneCardsModel& cards, BuilderScreenUIPresenter& screen, PopupManager& popups,
                          EventRewardScreenViewModel& rewardScreen, IMineLevelUp& mine,
                          TrophyCongratulationsPopupUIPresenter& trophyPopup, IUIStatePopupFilter& filter);

  // They come when the scene has played what it has queued so far.
  void AddPopupsToSequence();

  Awaiter<> ScopeStartAsync(CancellationToken) override;
  void Dispose() override;

 private:
  Awaiter<> ShowPopups(CancellationToken token);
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
  std::int64_t _shownLevel = 0;
  Shared::SharedAwardResult _baseRushAward;
  bool _hasHiddenScreen = false;
};

}  // namespace Zendrik::Game
