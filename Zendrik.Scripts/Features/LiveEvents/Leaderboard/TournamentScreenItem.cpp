#include "Zendrik.Scripts/Features/LiveEvents/Leaderboard/TournamentScreenItem.h"

#include <algorithm>

#include "Engine/Rendering/Sprite.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Tournaments/TournamentDescription.h"
#include "Zendrik.Scripts/Features/Rewards/Items/CounterItemViewModel.h"
#include "Zendrik.Scripts/Features/Rewards/Previews/RewardUIData.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {
const Services<TournamentScreenItemViewModel> services;
}  // namespace

const Shared::Reward& TournamentShared::GetReward(const Shared::TournamentDescription& tournament, int place) {
  const std::size_t lastPlace = tournament.Placements.size();
  const std::size_t placeOfPrize = std::min<std::size_t>(std::max(place, 1), lastPlace);
  return *tournament.Placements.at(placeOfPrize - 1);
}

void TournamentScreenItemModel::DeclareFields(Framework::Fields<TournamentScreenItemModel> fields) {
  using Self = TournamentScreenItemModel;
  Members<&Self::IsActive, &Self::Content, &Self::ScoreIcon, &Self::Name, &Self::AvatarId, &Self::Place, &Self::Score,
          &Self::PlaceState, &Self::Ground, &Self::Animation, &Self::AppearNextEvent>()(fields);
}

TournamentScreenItemViewModel::TournamentScreenItemViewModel(const ViewParent& parent, Shared::IUser& user)
    : MultipleViewModel(parent), _user(user) {}

TournamentScreenItemViewModel::~TournamentScreenItemViewModel() = default;

// Fills this row of the leaderboard and shows it. `standing` is the participant, with their place and points.
// `isPinned` is true for the copy of the player's own row that is always in sight.
Awaiter<> TournamentScreenItemViewModel::Setup(const Shared::TournamentDescription& tournament,
                                               TournamentStanding standing, Ref<Engine::Sprite> scoreIcon,
                                               bool isPinned) {
  _standing = std::move(standing);
  co_await CreateInstanceIfRequiredAsync();
  if (!HasTemplateInstance()) co_return;
  Model().Name.SetValue(_standing.Name);
  Model().Score.SetValue(NumberFormatter::AsLargeReward(_standing.Points));
  Model().ScoreIcon.SetValue(scoreIcon);
  Model().Place.SetValue(std::to_string(_standing.Place));
  Model().PlaceState.SetValue(static_cast<int>(TournamentShared::GetPlaceState(_standing.Place)));
  Model().Ground.SetValue(isPinned ? 1 : 0);

  // Show the prize of this place: an icon for each thing in it. A pack of cards also has a large icon, for its tooltip.
  const RewardUIDataList rewards =
      co_await RewardUIDataFactory::Create(TournamentShared::GetReward(tournament, _standing.Place), _user);
  _rewardViewModels.clear();
  for (const auto& reward : rewards) {
    auto& item =
        *_rewardViewModels.emplace_back(std::make_unique<TournamentCounterItemViewModel>(Model().Content, _user));
    const auto* const pack = dynamic_cast<const CollectionItemsPackRewardUIData*>(reward.get());
    item.Setup(pack ? pack->SmallIcon : reward->Icon, reward->FormattedValue(), pack ? pack->LargeIcon : nullptr);
    item.Show();
  }
  ShowInstantly();
}

void TournamentScreenItemViewModel::LoadAvatar() {
  if (Model().AvatarId.Value() != _standing.Avatar) Model().AvatarId.SetValue(_standing.Avatar);
}

void TournamentScreenItemViewModel::AwaitShowAnimation() {
  if (const auto& animation = Model().Animation.Value()) AnimationExtension::Reset(*animation);
}

void TournamentScreenItemViewModel::PlayShowAnimation() {
  if (const auto& animation = Model().Animation.Value()) AnimationExtension::PlayFromStart(*animation);
}

}  // namespace Zendrik::Game
