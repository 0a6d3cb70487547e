#include "Zendrik.Scripts/Features/Rewards/Items/CounterItemViewModel.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Log/Logger.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Zendrik.Scripts/Features/Rewards/Items/RewardItemCounters.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {

namespace {

const Services<CounterItemViewModel, TournamentCounterItemViewModel> services;

}  // namespace

void CounterItemModel::DeclareFields(Framework::Fields<CounterItemModel> fields) {
  using Self = CounterItemModel;
  Members<&Self::IsActive, &Self::Icon, &Self::Value, &Self::Animation, &Self::TooltipInstancer,
          &Self::AnimationHideToNext>()(fields);
}

void CounterItemViewModel::SetCounterId(std::string counterId) {
  // If the item's view has been released, the icon is missing, and has to be loaded again.
  const bool isShown = counterId == _counterId && Model().Icon.Value();
  if (isShown) return;
  _counterId = std::move(counterId);
  StartTask(LoadIcon(_counterId));
}

Awaiter<> CounterItemViewModel::LoadIcon(std::string counterId) {
  const Ref<Engine::Sprite> icon = co_await LoadCounterIcon(counterId);
  const bool isOutdated = counterId != _counterId;  // the item may show another counter by now
  if (icon && !isOutdated) Model().Icon.SetValue(icon);
}

void CounterItemViewModel::Setup(const Shared::Reward& reward) {
  const auto* const counter = Shared::TryGet<Shared::CounterReward>(reward);
  if (!counter) {
    Engine::Logger::LogError(Framework::TypeName(typeid(reward)) + " processing is not implemented.");
    return;
  }
  _largeIcon = nullptr;  // only packs of cards have one, for their tooltip
  SetCounterId(counter->Counter);
  Model().Value.SetValue(FormatReward(Shared::AmountToShow(*counter->Amount, _user)));
}

void CounterItemViewModel::Setup(Ref<Engine::Sprite> icon, std::string amount, Ref<Engine::Sprite> largeIcon) {
  _counterId.clear();  // the icon of a counter may still be loading, and must not replace this one
  _largeIcon = largeIcon;
  Model().Icon.SetValue(icon);
  Model().Value.SetValue(std::move(amount));
}

void CounterItemViewModel::Show(Completion completion) {
  MultipleViewModel::Show([this, completion] {
    if (completion) completion();
    if (_largeIcon) InitializeCardPackTooltip();  // only packs have a large icon
  });
}

void CounterItemViewModel::InitializeRewardBigTooltip() {
  const Ref<TooltipInstancer> tooltip = Model().TooltipInstancer;
  if (!tooltip || !Reward) return;
  auto* const data = tooltip->GetActiveData<RewardBigTooltipData>();
  if (!data) return;  // the item has a tooltip of another kind
  data->Initialize(*Reward);
  data->IgnoreActiveStatusRequirement = true;  // a tap opens the tooltip at any time
}

void CounterItemViewModel::InitializeCardPackTooltip() {
  StartTask(SetUpCardPackTooltip(Model().TooltipInstancer, _largeIcon, Model().Value));
}

std::string CounterItemViewModel::FormatReward(std::int64_t amount) const {
  return NumberFormatter::AsReward(amount);
}

}  // namespace Zendrik::Game
