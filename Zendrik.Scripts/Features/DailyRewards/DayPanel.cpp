#include "Zendrik.Scripts/Features/DailyRewards/DayPanel.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"

namespace Zendrik::Game {

namespace {

constexpr const char* AVAILABLE_CLIP_NAME = "DailyRewards_DayPanel_available";
constexpr const char* COLLECT_CLIP_NAME = "DailyRewards_DayPanel_collect";
constexpr const char* HIDE_ANIMATION_NAME = "DailyRewards_ResourceItemCounter_hide";

const Services<DailyRewardItemView> services;

DayPanelState StateOfDay(int day, int currentDay) {
  if (day < currentDay) return DayPanelState::Taken;
  return day == currentDay ? DayPanelState::Current : DayPanelState::Default;
}

}  // namespace

bool DailyRewardFilter::IsValidCounter(std::string_view counterId) {
  return counterId != "claimed_weekly_reward_count" && counterId != "daily_reward" &&
         counterId != "daily_reward_week_index";
}

// Returns the parts of a daily gift that the player should see: counters, such as energy, and packs of cards. All other
// parts only count days and boxes.
std::vector<const Shared::Reward*> DailyRewardFilter::GetFilteredReward(const Shared::Reward& reward,
                                                                        Shared::IUser& user) {
  std::vector<const Shared::Reward*> parts = Shared::GetDueParts(reward, user);
  std::erase_if(parts, [](const Shared::Reward* part) {
    const auto* const counter = dynamic_cast<const Shared::CounterReward*>(part);
    const bool isShownCounter = counter && IsValidCounter(counter->Counter);
    const bool isPack = dynamic_cast<const Shared::CollectionItemsPackReward*>(part) != nullptr;
    return !isShownCounter && !isPack;
  });
  return parts;
}

// `reward` is a counter, such as energy, or a pack of cards.
Awaiter<> DailyRewardItemView::Setup(const Shared::Reward* reward, Shared::IUser& user, IconSizeType iconSize) {
  if (const auto* const counter = dynamic_cast<const Shared::CounterReward*>(reward)) {
    const std::int64_t amount = Shared::AmountToShow(*counter->Amount, user);
    const Ref<Engine::Sprite> icon = co_await LoadCounterIcon(counter->Counter, iconSize);
    if (!icon) co_return;  // left out, as on the reward screen
    const bool hasAmount = amount >= 1;
    CounterItemViewModel::Setup(icon, hasAmount ? FormatReward(amount) : "");
  } else {
    const auto& pack = dynamic_cast<const Shared::CollectionItemsPackReward&>(*reward);
    const auto look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<CollectionItemsPackViewDescription>(
        pack.CollectionItemsPack);
    CounterItemViewModel::Setup(co_await look->Icons.GetIconByType(iconSize), "");
    Reward = reward;  // lets the icon have a tooltip, which lists what is in the pack
  }
  co_await CreateInstanceIfRequiredAsync();
  Show([this] { InitializeRewardBigTooltip(); });  // without `Reward`, this does nothing
}

Awaiter<> DailyRewardItemView::HideAnimation() {
  const Ref<Engine::Animation> animation = Model().Animation;
  if (!InstanceIsActive() || !animation) co_return;

  // The clip raises AnimationHideToNext when the next icon may begin to disappear.
  bool isNextDue = false;
  const auto onNextDue = [&isNextDue] { isNextDue = true; };
  const Subscription listening = Model().AnimationHideToNext.Listen(On(onNextDue));
  AnimationExtension::PlayFromStart(*animation, HIDE_ANIMATION_NAME);
  while (!isNextDue && animation && animation->IsPlaying()) co_await Engine::NextFrame();
}

void DayPanelModel::DeclareFields(Framework::Fields<DayPanelModel> fields) {
  using Self = DayPanelModel;
  Members<&Self::Day, &Self::State, &Self::RewardContent, &Self::Center, &Self::Animation, &Self::RewardIconSize>()(
      fields);
}

// `currentDay` is the day whose gift comes next. Both days are counted from 0.
Awaiter<> DayPanelViewModel::Setup(int indexDay, int currentDay, Shared::RewardPointer reward) {
  Clear();
  Model().Day.SetValue(std::to_string(indexDay + 1));
  const DayPanelState state = StateOfDay(indexDay, currentDay);
  Model().State.SetValue(state);

  // The clip COLLECT_CLIP_NAME puts a check mark on the day.
  Engine::Animation& animation = *Model().Animation.Value();
  if (state == DayPanelState::Taken) {
    AnimationExtension::SetLastFrame(animation, COLLECT_CLIP_NAME);
  } else {
    AnimationExtension::Reset(animation, COLLECT_CLIP_NAME);
  }

  // The day whose gift comes next grows and shrinks a little, again and again.
  if (state == DayPanelState::Current) AnimationExtension::PlayFromStart(animation, AVAILABLE_CLIP_NAME);

  for (const Shared::Reward* part : DailyRewardFilter::GetFilteredReward(*reward, _user)) {
    auto& item = *_rewardItemStash.emplace_back(std::make_unique<DailyRewardItemView>(Model().RewardContent, _user));
    co_await item.Setup(part, _user, Model().RewardIconSize);
  }
}

Awaiter<> DayPanelViewModel::PlayCollect() {
  for (const auto& item : _rewardItemStash) co_await item->HideAnimation();
  co_await AnimationExtension::PlayFromStartAsync(Model().Animation, COLLECT_CLIP_NAME);
  Model().State.SetValue(DayPanelState::Taken);
}

Vector2 DayPanelViewModel::GetAnchoredPositionForMatch(const Engine::Rectangle& space) const {
  // A position is relative to the middle of the parent, and a local point to its pivot, which may lie elsewhere.
  return space.ScreenToLocal(Model().Center.Value()->LocalToScreen({})) - space.Area().Center();
}

void DayPanelViewModel::Clear() {
  for (const auto& item : std::exchange(_rewardItemStash, {})) item->Dispose();
}

}  // namespace Zendrik::Game
