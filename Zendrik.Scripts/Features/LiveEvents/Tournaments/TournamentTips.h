#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Hud/ClosesForPvp.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

namespace Zendrik::Game {

class TournamentEventModel;
struct TournamentEventView;
class UIManager;

struct TournamentTipsModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, IsCalibrating;
  SingleReactivePropertyAsset ProgressFilling;
  StringReactivePropertyAsset ProgressText, RateMultiplier;
  StringReactivePropertyAsset RaidBlockedReward, RaidSuccessReward, HeistSmallRaidReward, HeistBigRaidReward,
      HeistLargeRaidReward;
  SpriteReactivePropertyAsset ScoreSprite;
  ReferenceProperty<TooltipInstancer> RewardTooltip;
  VoidCommandAsset Close;

  static void DeclareFields(Framework::Fields<TournamentTipsModel> fields);
};

// The window that explains how the player earns points in a tournament.
class TournamentTipsViewModel : public BlurSingletonViewModel<TournamentTipsModel>, public IClosesAtPvpStart {
 public:
  TournamentTipsViewModel(BlurController& blur, Shared::IUser& user, UIManager& hud);

  // For a player who isn't in the leaderboard yet. Also shows how many points they need to get into it.
  Awaiter<> ShowCalibration(const TournamentEventView& view, TournamentEventModel& event);
  // For a player who is already in the leaderboard. The window only explains how to earn points.
  Awaiter<> ShowEvents(const TournamentEventView& view, TournamentEventModel& event);

 private:
  bool ReleaseInstanceOnHide() const override { return true; }
  Awaiter<bool> CommonSetup(const TournamentEventView& view, bool isCalibrating);

  Shared::IUser& _user;
  AssetManagement::AssetLoader<Engine::Sprite> _spriteLoader;
  Subscription _close = Model().Close.Listen(On<&TournamentTipsViewModel::Close>(this));
};

}  // namespace Zendrik::Game
