/*
 * Fills a row with small views of what a reward would give to the user. Set returns the earlier
 * views to their pools and goes through the parts that are due: counters go to one pool, and other
 * parts with simple view data to the other. Texts are set at once, while icons follow when their
 * loads end. The pools are made in OnSetView, so a view has to be set before Set is called.
 */
#include "Zendrik.Scripts/Features/Rewards/Views/RewardContainer.h"

#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Log/Logger.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Zendrik.Scripts/Features/Rewards/Previews/SimpleRewardViewData.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {

namespace {

const Register<CounterRewardUIView, SimpleRewardUIView, RewardContainerUIView> classes;
const Services<CounterRewardUIPresenter, SimpleRewardUIPresenter, RewardContainerUIPresenter> services;

// An item from the pool still has its old place, so it has to be moved.
template <class T>
T& AppendReward(UIViewFactory<T>& pool) {
  constexpr std::size_t lastPlace = SIZE_MAX;
  T& item = pool.GetOrCreate();
  // The views come from two pools, and moving each to the end as it is taken keeps the row in the
  // order of the reward.
  item.View()->Owner().SetSiblingIndex(lastPlace);
  return item;
}

}  // namespace

void CounterRewardUIView::DeclareFields(Framework::Fields<CounterRewardUIView> fields) {
  UIView::DeclareFields(fields);
  Members<&CounterRewardUIView::Icon, &CounterRewardUIView::Amount>()(fields);
}

void RewardContainerUIView::DeclareFields(Framework::Fields<RewardContainerUIView> fields) {
  UIView::DeclareFields(fields);
  Members<&RewardContainerUIView::CounterReward, &RewardContainerUIView::SimpleReward>()(fields);
}

void CounterRewardUIPresenter::Init(const Shared::CounterReward& counterReward) {
  StartTask(LoadIcon(counterReward.Counter));
  View()->Amount->SetText(NumberFormatter::AsReward(Shared::AmountToShow(*counterReward.Amount, _user)));
}

// The id is taken by value because the coroutine can outlive the reward that Init was given.
Awaiter<> CounterRewardUIPresenter::LoadIcon(std::string counterId) {
  const Ref<Engine::Sprite> icon = co_await LoadCounterIcon(counterId);
  // The view may have been taken away while the icon was loading.
  if (!View()) co_return;
  View()->Icon->SetSprite(icon);
  // A view from the pool may have been hidden by its last counter, so this has to switch it on
  // again too.
  View()->Owner().SetActive(icon != nullptr);  // what has no look is left out, as on the reward screen
}

void SimpleRewardUIPresenter::Init(const ISimpleRewardViewData& rewardViewData) {
  StartTask(LoadIcon(rewardViewData.GetIconReference()));
  View()->Amount->SetText(rewardViewData.Text);
}

Awaiter<> SimpleRewardUIPresenter::LoadIcon(Awaiter<SpriteReference> reference) {
  Engine::Sprite* const icon = co_await _assetLoader.LoadAssetAsync(co_await reference);
  if (icon && View()) View()->Icon->SetSprite(icon);
}

void RewardContainerUIPresenter::OnSetView() {
  RewardContainerUIView& view = *View();
  _countersPool.emplace(_scope, *view.CounterReward, view.Owner());
  // The template for simple rewards is optional. A pool from an earlier view mustn't remain when
  // the new one has none.
  _simplePool.reset();
  if (view.SimpleReward) _simplePool.emplace(_scope, *view.SimpleReward, view.Owner());
}

void RewardContainerUIPresenter::Set(const Shared::Reward& reward) {
  // Released before anything is added, so that the same views can serve the new reward.
  _countersPool->ReleaseAll();
  if (_simplePool) _simplePool->ReleaseAll();
  // Conditions are settled here: a requirement of "false" with 1 energy or else 7 leaves only the
  // 7.
  for (const Shared::Reward* part : Shared::GetDueParts(reward, _user)) Add(*part);
}

bool RewardContainerUIPresenter::FilterCounter(const Shared::CounterReward& reward) {
  return reward.Counter != "launch_box_trade_points_by_collect";
}

void RewardContainerUIPresenter::Add(const Shared::Reward& part) {
  if (const auto* const counter = dynamic_cast<const Shared::CounterReward*>(&part)) {
    // Filtered before the pool is asked, so a counter that isn't to be shown takes no view.
    const bool isShown = FilterCounter(*counter);
    if (isShown) AppendReward(*_countersPool).Init(*counter);
  } else if (!_simplePool) {
    // This row only has a template for counters, but the reward is something else.
    Engine::Logger::LogWarning("[RewardContainerUIPresenter] simple reward pool is null");
  } else if (const auto data = _simpleRewards.TryCreate(part)) {
    // A part for which the factory has no data is left out without a warning.
    AppendReward(*_simplePool).Init(*data);
  }
}

}  // namespace Zendrik::Game
