/*
 * Fills and runs a window with a tournament's leaderboard, milestone progress and remaining time.
 * ShowTournament loads the sprites and creates the view before it writes to the model, then keeps
 * the event and its view data for the ticks and the info button. Each tick renews the timer or
 * hides the window, and the list controller goes when the view is released.
 */
#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/Hud/ClosesForPvp.h"
#include "Zendrik.Scripts/Features/LiveEvents/Leaderboard/TournamentUsersList.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"
#include "Zendrik.Scripts/Interface/Values/TimerView.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

struct MilestoneSegment;
class TournamentEventModel;
struct TournamentEventView;
class TournamentTipsViewModel;
class UIManager;

struct TournamentScreenModel : TournamentListModel {
  BooleanReactivePropertyAsset IsActive;
  SingleReactivePropertyAsset ProgressFilling;
  StringReactivePropertyAsset ProgressText, Header;
  TimeSpanReactivePropertyAsset Timer;
  SpriteReactivePropertyAsset MilestoneSprite, ScoreSprite, Banner;
  ReferenceProperty<TooltipInstancer> MilestoneTooltip, BigRewardTooltip;
  VoidCommandAsset Close, Info;

  static void DeclareFields(Framework::Fields<TournamentScreenModel> fields);
};

// The screen closes by itself when the tournament ends, or when the player leaves the board.
class TournamentScreenViewModel : public BlurSingletonViewModel<TournamentScreenModel>,
                                  public IStateTickable<PathState>,
                                  public IClosesAtPvpStart,
                                  public IStateDeActivatePopUpUIHandler<PathState> {
 public:
  TournamentScreenViewModel(BlurController& blur, Shared::IUser& user, TournamentTipsViewModel& tips, UIManager& hud);

  // Does nothing if the player isn't in the leaderboard.
  Awaiter<> ShowTournament(const TournamentEventView& view, TournamentEventModel& event);

  // Does nothing until a screen is showing. Hides it when the event is inactive, or when its round
  // is missing or finished.
  void StateTick() override;
  void OnDeactivate() override { Hide(); }

 private:
  bool ReleaseInstanceOnHide() const override { return true; }
  // The controller works on this model and one round's data, so ShowTournament makes a new one for
  // each opening.
  void HandleInstanceRelease() override { _usersListController = nullptr; }
  // Runs as the callback of Show, which also comes if the window is closed early. Hence it checks
  // IsShowed before opening the tooltip, but marks the event as seen either way.
  void IntroduceIfNew();
  void ShowMilestones(const TournamentEventModel& event);
  void SetUpNextPrizeTooltip(const MilestoneSegment& segment);
  void OnInfoClick();

  Shared::IUser& _user;
  TournamentTipsViewModel& _tips;
  // Not owned, and null until ShowTournament first gets past its checks. Hiding doesn't reset it,
  // so the event must outlive its use here.
  TournamentEventModel* _event = nullptr;
  const TournamentEventView* _view = nullptr;
  AssetManagement::AssetLoader<Engine::Sprite> _spriteLoader;
  std::unique_ptr<TournamentScreenPinnedUsersListController> _usersListController;
  Subscription _close = Model().Close.Listen(On<&TournamentScreenViewModel::Close>(this));
  Subscription _info = Model().Info.Listen(On<&TournamentScreenViewModel::OnInfoClick>(this));
};

}  // namespace Zendrik::Game
