/*
 * Fills one row of a tournament's leaderboard with a player's standing and the prize for their
 * place. Setup stores the standing, waits for the row's template, fills in the texts, and shows
 * the row only when the data for the prize has arrived. The avatar and the appearing animation are
 * left to separate calls, which rely on what Setup has prepared.
 */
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
  // Clamps the place to the prizes that exist. With 10 placements, place 57 gets the last prize
  // (index 9), and place 0 the first (index 0). Raising the place to 1 comes before the conversion
  // to the unsigned type, where a negative number would become huge. The list must not be empty:
  // the index would wrap around, and `at` would throw.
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

// Destroying the items through std::unique_ptr needs their complete type, which is known in this
// file.
TournamentScreenItemViewModel::~TournamentScreenItemViewModel() = default;

// The player's own row is there twice: `isPinned` is true for the copy that stays in sight when the list scrolls.
Awaiter<> TournamentScreenItemViewModel::Setup(const Shared::TournamentDescription& tournament,
                                               TournamentStanding standing, Ref<Engine::Sprite> scoreIcon,
                                               bool isPinned) {
  // Kept as a member because LoadAvatar reads it after Setup has ended.
  _standing = std::move(standing);
  co_await CreateInstanceIfRequiredAsync();
  if (!HasTemplateInstance()) co_return;
  ShowStanding(scoreIcon, isPinned);
  const RewardUIDataList prize =
      co_await RewardUIDataFactory::Create(TournamentShared::GetReward(tournament, _standing.Place), _user);
  ShowPrize(prize);
  ShowInstantly();
}

void TournamentScreenItemViewModel::ShowStanding(Ref<Engine::Sprite> scoreIcon, bool isPinned) {
  constexpr int usualGround = 0, pinnedGround = 1;  // the states of the row's background in the template
  Model().Name.SetValue(_standing.Name);
  Model().Score.SetValue(NumberFormatter::AsLargeReward(_standing.Points));
  Model().ScoreIcon.SetValue(scoreIcon);
  Model().Place.SetValue(std::to_string(_standing.Place));
  // The first three places look different from all others.
  Model().PlaceState.SetValue(static_cast<int>(TournamentShared::GetPlaceState(_standing.Place)));
  Model().Ground.SetValue(isPinned ? pinnedGround : usualGround);
}

void TournamentScreenItemViewModel::ShowPrize(const RewardUIDataList& prize) {
  // Setup can run again for the same row, and without this the new prize would be added to the old
  // one.
  _rewardViewModels.clear();
  for (const auto& reward : prize) {
    auto& item =
        *_rewardViewModels.emplace_back(std::make_unique<TournamentCounterItemViewModel>(Model().Content, _user));
    // Null for every reward that isn't a pack, which then uses its ordinary icon.
    const auto* const pack = dynamic_cast<const CollectionItemsPackRewardUIData*>(reward.get());
    const Ref<Engine::Sprite> icon = pack ? pack->SmallIcon : reward->Icon;
    const Ref<Engine::Sprite> iconInTooltip = pack ? pack->LargeIcon : nullptr;  // only packs of cards have a tooltip
    item.Setup(icon, reward->FormattedValue(), iconInTooltip);
    item.Show();
  }
}

void TournamentScreenItemViewModel::LoadAvatar() {
  if (Model().AvatarId.Value() != _standing.Avatar) Model().AvatarId.SetValue(_standing.Avatar);
}

// Doesn't wait for anything: it only resets the animation, so that PlayShowAnimation can start it
// later. A row without an animation is left as it is.
void TournamentScreenItemViewModel::AwaitShowAnimation() {
  if (const auto& animation = Model().Animation.Value()) AnimationExtension::Reset(*animation);
}

void TournamentScreenItemViewModel::PlayShowAnimation() {
  if (const auto& animation = Model().Animation.Value()) AnimationExtension::PlayFromStart(*animation);
}

}  // namespace Zendrik::Game
