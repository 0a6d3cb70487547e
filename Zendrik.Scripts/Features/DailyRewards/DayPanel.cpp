#include "Zendrik.Scripts/Features/DailyRewards/DayPanel.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"

namespace Zendrik::Game {

namespace {

constexpr const char* AVAILABLE_CLIP_NAME = "DailyRewards_DayPanel_available";
constexpr const char* COLLECT_CLIP_NAME = "DailyRewards_DayPanel_collect";
constexpr const char* HIDE_ANIMATION_NAME = "DailyRewards_ResourceItemCounter_hide";

const Services<DailyRewardItemView> services;

}  // namespace

bool DailyRewardFilter::IsValidCounter(std::string_view counterId) {
  return counterId != "claimed_weekly_reward_count" && counterId != "daily_reward" &&
         counterId != "daily_reward_week_index";
}

std::vector<Shared::RewardPointer> DailyRewardFilter::GetFilteredReward(const Shared::RewardPointer& reward,
                                                                        Shared::IUser& user) {
  if (const auto* const either = dynamic_cast<const Shared::RequirementReward*>(reward.get())) {
    return GetFilteredReward(either->Requirement->IsMet(user) ? either->TrueReward : either->FalseReward, user);
  }
  std::vector<Shared::RewardPointer> leaves;
  const auto* const counter = dynamic_cast<const Shared::CounterReward*>(reward.get());
  if (const auto* const composite = dynamic_cast<const Shared::CompositeReward*>(reward.get())) {
    for (const Shared::RewardPointer& part : composite->Rewards)
      std::ranges::move(GetFilteredReward(part, user), std::back_inserter(leaves));
  } else if (counter ? IsValidCounter(counter->Counter)
                     : dynamic_cast<const Shared::CollectionItemsPackReward*>(reward.get()) != nullptr) {
    leaves.push_back(reward);
  }
  return leaves;
}

Awaiter<> DailyRewardItemView::Setup(const Shared::Reward* reward, Shared::IUser& user, IconSizeType iconSize) {
  if (const auto* const counter = dynamic_cast<const Shared::CounterReward*>(reward)) {
    const std::int64_t amount = counter->Amount->GetLong(user);
    const Ref<Engine::Sprite> icon = co_await LoadCounterIcon(counter->Counter, iconSize);
    CounterItemViewModel::Setup(icon, amount < 1 ? "" : FormatReward(amount));
  } else {
    const auto look = co_await ViewDescriptionManager::RequireViewDescription<CollectionItemsPackViewDescription>(
        dynamic_cast<const Shared::CollectionItemsPackReward&>(*reward).CollectionItemsPack);
    CounterItemViewModel::Setup(co_await look->Icons.GetIconByType(iconSize), "");
    Reward = reward;
  }
  co_await CreateInstanceIfRequiredAsync();
  Show([this] { InitializeRewardBigTooltip(); });
}

Awaiter<> DailyRewardItemView::HideAnimation() {
  const Ref<Engine::Animation> animation = Model().Animation;
  if (!InstanceIsActive() || !animation) co_return;
  bool isNextDue = false;
  Bindings clipEvent;
  clipEvent.Keep(Model().AnimationHideToNext.Listen(clipEvent.Hold<>([&] { isNextDue = true; })));
  AnimationExtension::PlayFromStart(*animation, HIDE_ANIMATION_NAME);
  while (!isNextDue && animation && animation->IsPlaying()) co_await Engine::NextFrame();
}

void DayPanelModel::DeclareFields(Framework::Fields<DayPanelModel> fields) {
  using Self = DayPanelModel;
  Members<&Self::Day, &Self::State, &Self::RewardContent, &Self::Center, &Self::Animation, &Self::RewardIconSize>()(
      fields);
}

Awaiter<> DayPanelViewModel::Setup(int indexDay, int currentDay, Shared::RewardPointer reward) {
  using enum DayPanelState;
  Clear();
  Model().Day.SetValue(std::to_string(indexDay + 1));
  Model().State.SetValue(indexDay < currentDay ? Taken : indexDay == currentDay ? Current : Default);
  Engine::Animation& animation = *Model().Animation.Value();
  AnimationExtension::Reset(animation, COLLECT_CLIP_NAME, indexDay < currentDay);
  if (indexDay == currentDay) AnimationExtension::PlayFromStart(animation, AVAILABLE_CLIP_NAME);

  for (const Shared::RewardPointer& leaf : DailyRewardFilter::GetFilteredReward(reward, _user)) {
    auto& item = *_rewardItemStash.emplace_back(std::make_unique<DailyRewardItemView>(Model().RewardContent, _user));
    co_await item.Setup(leaf.get(), _user, Model().RewardIconSize);
  }
}

Awaiter<> DayPanelViewModel::PlayCollect() {
  for (const auto& item : _rewardItemStash) co_await item->HideAnimation();
  co_await AnimationExtension::PlayFromStartAsync(Model().Animation, COLLECT_CLIP_NAME);
  Model().State.SetValue(DayPanelState::Taken);
}

Vector2 DayPanelViewModel::GetAnchoredPositionForMatch(const Engine::Rectangle& space) const {
  return space.ScreenToLocal(Model().Center.Value()->LocalToScreen({}));
}

void DayPanelViewModel::Clear() {
  for (const auto& item : std::exchange(_rewardItemStash, {})) item->Dispose();
}

}  // namespace Zendrik::Game
