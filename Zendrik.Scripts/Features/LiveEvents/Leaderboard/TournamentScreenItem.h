#pragma once

#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"

namespace Zendrik::Game {

struct IRewardUIData;
struct TournamentCounterItemViewModel;

// How a place is shown in the leaderboard: each of the first three places has a design of its own.
enum class TournamentPlace { Other, First, Second, Third };

namespace TournamentShared {

inline constexpr int TOURNAMENT_SPECIAL_PLACES = 3;
// Places are counted from 1.
constexpr TournamentPlace GetPlaceState(int place) {
  return place > 0 && place <= TOURNAMENT_SPECIAL_PLACES ? static_cast<TournamentPlace>(place) : TournamentPlace::Other;
}
// The tournament lists prizes for the first few places. Everybody behind them gets the last prize of that list.
const Shared::Reward& GetReward(const Shared::TournamentDescription& tournament, int place);

}  // namespace TournamentShared

// A participant of a tournament, copied from what the server has sent.
struct TournamentStanding {
  std::int64_t PublicId = 0;
  std::string Name, Avatar;
  std::int64_t Points = 0;
  int Place = 0;  // from 1
};

struct TournamentScreenItemModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  RectTransformReactivePropertyAsset Content;  // the parent for the icons of the place's prize
  SpriteReactivePropertyAsset ScoreIcon;
  StringReactivePropertyAsset Name, AvatarId, Place, Score;
  Int32ReactivePropertyAsset PlaceState;
  Int32ReactivePropertyAsset Ground;  // 1 for the copy of the player's own row that is always in sight, otherwise 0
  AnimationReactivePropertyAsset Animation;
  VoidCommandAsset AppearNextEvent;

  static void DeclareFields(Framework::Fields<TournamentScreenItemModel> fields);
};

// A row of a tournament's leaderboard.
class TournamentScreenItemViewModel : public MultipleViewModel<TournamentScreenItemModel> {
 public:
  TournamentScreenItemViewModel(const ViewParent& parent, Shared::IUser& user);
  ~TournamentScreenItemViewModel() override;

  // `isPinned` is true for the copy of the player's own row that is always in sight.
  Awaiter<> Setup(const Shared::TournamentDescription& tournament, TournamentStanding standing,
                  Ref<Engine::Sprite> scoreIcon, bool isPinned);
  const TournamentStanding& Standing() const { return _standing; }
  // Setup doesn't load the avatar, because most rows are never scrolled into view.
  void LoadAvatar();

  // Makes the row invisible until PlayShowAnimation is called. The row keeps its place in the list.
  void AwaitShowAnimation();
  // The clip raises AppearNextEvent when the next row should follow.
  void PlayShowAnimation();

 private:
  void ShowStanding(Ref<Engine::Sprite> scoreIcon, bool isPinned);
  void ShowPrize(const std::vector<std::shared_ptr<IRewardUIData>>& prize);

  Shared::IUser& _user;
  TournamentStanding _standing;
  std::vector<std::unique_ptr<TournamentCounterItemViewModel>> _rewardViewModels;
};

}  // namespace Zendrik::Game
