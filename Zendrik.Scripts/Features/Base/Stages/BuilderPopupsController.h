#pragma once

#include <optional>

#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Interface/Feedback/UnseenPrize.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

namespace Zendrik::Game {

class BuilderScreenUIPresenter;
struct BuilderSceneProvider;
struct ClientData;
class EventRewardScreenViewModel;
class IMineLevelUp;
class IUIStatePopupFilter;
class PopupManager;
class TrophyCongratulationsPopupUIPresenter;

// What a finished stage has brought, one screen after the other: the mine's new level, the prize of a base rush, and
// the stage's own. That is the player's at once, but the panel counts it in when it is shown. A base rush also pays
// between two stages, and its prize then comes alone.
class BuilderPopupsController final : public IScopeStarter<BuilderInstaller>, public IDisposable, Bindings {
 public:
  BuilderPopupsController(Shared::IUser& user, ClientData& clientData, BuilderSceneProvider& scene,
                          BuilderScreenUIPresenter& screen, PopupManager& popups, IUIFeedbackContext& feedback,
                          EventRewardScreenViewModel& rewardScreen, IMineLevelUp& mine,
                          TrophyCongratulationsPopupUIPresenter& trophyPopup, IUIStatePopupFilter& filter);

  // They come when the scene has played what it has queued so far.
  void AddPopupsToSequence();
  // Only the prizes, where a weapon comes before the rest: the work is paid from what the panel says.
  void AddPrizeToSequence();

  Awaiter<> ScopeStartAsync(CancellationToken) override;
  void Dispose() override;

 private:
  using Show = Awaiter<> (BuilderPopupsController::*)();
  void Queue(Show show, PopupTriggerEvent moments);
  Awaiter<> ShowPopups(CancellationToken token);
  Awaiter<> ShowPrize(CancellationToken token);
  Awaiter<> ShowLevelUp();
  Awaiter<> ShowBaseRushReward();
  Awaiter<> ShowBaseRushAlone();
  Awaiter<> ShowCompletionReward();
  Awaiter<> ShowRewardScreen();
  void BringScreenBack(const CancellationToken& token);

  Shared::IUser& _user;
  ClientData& _clientData;
  BuilderSceneProvider& _scene;
  BuilderScreenUIPresenter& _screen;
  PopupManager& _popups;
  IUIFeedbackContext& _feedback;
  EventRewardScreenViewModel& _rewardScreen;
  IMineLevelUp& _mine;
  TrophyCongratulationsPopupUIPresenter& _trophyPopup;
  IUIStatePopupFilter& _filter;
  Shared::SharedAwardResult _baseRushAward;
  std::optional<UnseenPrize> _unseen, _unseenOfBaseRush;
  bool _hasMineRisen = false, _hasHiddenScreen = false;
};

}  // namespace Zendrik::Game
