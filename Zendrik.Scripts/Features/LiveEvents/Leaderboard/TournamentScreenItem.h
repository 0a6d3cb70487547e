#pragma once

#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"

namespace Zendrik::Game {

struct TournamentCounterItemViewModel;

enum class TournamentPlace { Other, First, Second, Third };

namespace TournamentShared {

inline constexpr int TOURNAMENT_SPECIAL_PLACES = 3;
// Of a place from 1.
constexpr TournamentPlace GetPlaceState(int place) {
  return place > 0 && place <= TOURNAMENT_SPECIAL_PLACES ? static_cast<TournamentPlace>(place) : TournamentPlace::Other;
}
// The last placement is also for all behind it.
const Shared::Reward& GetReward(const Shared::TournamentDescription& tournament, int place);

}  // namespace TournamentShared

// A copy of what the server has written of one participant.
struct TournamentStanding {
  std::int64_t PublicId = 0;
  std::string Name, Avatar;
  std::int64_t Points = 0;
  int Place = 0;  // from 1
};

struct TournamentScreenItemModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  RectTransformReactivePropertyAsset Content;  // of the place's rewards
  SpriteReactivePropertyAsset ScoreIcon;
  StringReactivePropertyAsset Name, AvatarId, Place, Score;
  Int32ReactivePropertyAsset PlaceState;
  Int32ReactivePropertyAsset Ground;  // 1 for the player's own, pinned row
  AnimationReactivePropertyAsset Animation;
  VoidCommandAsset AppearNextEvent;

  static void DeclareFields(Framework::Fields<TournamentScreenItemModel> fields);
};

class TournamentScreenItemViewModel : public MultipleViewModel<TournamentScreenItemModel> {
 public:
  TournamentScreenItemViewModel(const ViewParent& parent, Shared::IUser& user);
  ~TournamentScreenItemViewModel() override;

  // Makes its view, with the rewards of the place, and shows it.
  Awaiter<> Setup(const Shared::TournamentDescription& tournament, TournamentStanding standing,
                  Ref<Engine::Sprite> scoreIcon, bool isPinned);
  const TournamentStanding& Standing() const { return _standing; }
  void LoadAvatar();

  // It keeps its room, unseen, until it is played.
  void AwaitShowAnimation();
  // The clip raises the model's AppearNextEvent.
  void PlayShowAnimation();

 private:
  Shared::IUser& _user;
  TournamentStanding _standing;
  std::vector<std::unique_ptr<TournamentCounterItemViewModel>> _rewardViewModels;
};

}  // namespace Zendrik::Game
