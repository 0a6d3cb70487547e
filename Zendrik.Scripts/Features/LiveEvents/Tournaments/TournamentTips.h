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

// How points are earned.
class TournamentTipsViewModel : public BlurSingletonViewModel<TournamentTipsModel>, public IClosesAtPvpStart {
 public:
  TournamentTipsViewModel(BlurController& blur, Shared::IUser& user, UIManager& hud);

  // With the way into the leaderboard, and the last milestone's prize ...
  Awaiter<> ShowCalibration(const TournamentEventView& view, TournamentEventModel& event);
  // ... or without.
  Awaiter<> ShowEvents(const TournamentEventView& view, TournamentEventModel& event);

 private:
  bool ReleaseInstanceOnHide() const override { return true; }
  Awaiter<bool> CommonSetup(const TournamentEventView& view, bool isCalibrating);

  Shared::IUser& _user;
  AssetManagement::AssetLoader<Engine::Sprite> _spriteLoader;
  Subscription _close = Model().Close.Listen(On<&TournamentTipsViewModel::Close>(this));
};

}  // namespace Zendrik::Game
