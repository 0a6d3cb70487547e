#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRewards.h"

#include <fmt/format.h>

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"
#include "Orvane.Local.Shared/Triggers/Triggers.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRoadViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

const Register<TrophyRoadCounterRewardUIView> classes;
const Services<TrophyRoadCounterRewardUIPresenter> services;

// The text can contain other texts, whose keys are `parameters`: "{[0]}" is replaced by the first of them.
std::string TranslateWith(const std::string& term, const std::vector<std::string>& parameters) {
  std::string text = Translate(term);
  for (std::size_t i = 0; i < parameters.size(); ++i) {
    const std::string placeholder = fmt::format("{{[{}]}}", i);
    const std::size_t at = text.find(placeholder);
    if (at != text.npos) text.replace(at, placeholder.size(), Translate(parameters[i]));
  }
  return text;
}

// Returns "50" for 50 energy, and "0" if the reward has no amount.
std::string AmountIn(const Shared::Reward& reward, Shared::IUser& user) {
  const Shared::CounterChangeReward* change = Shared::TryGet<Shared::CounterSetReward>(reward);
  if (!change) change = Shared::TryGet<Shared::CounterReward>(reward);
  return NumberFormatter::AsReward(change ? Shared::AmountToShow(*change->Amount, user) : 0);
}

// The reward for a power goal is an amount of one counter, such as 50 energy, or of several. Returns these parts, each
// of which is shown with an icon of its own.
std::vector<const Shared::Reward*> PartsOf(const Shared::Reward& reward) {
  std::vector<const Shared::Reward*> parts;
  if (dynamic_cast<const Shared::CounterReward*>(&reward)) parts.push_back(&reward);
  if (dynamic_cast<const Shared::CompositeReward*>(&reward)) {
    reward.ForEachChild([&](const Shared::Reward& part) { parts.push_back(&part); });
  }
  return parts;
}

}  // namespace

std::optional<std::int64_t> TrophyTarget(Shared::IUser& user, const Shared::QuestDescription& quest) {
  const auto* const trigger = dynamic_cast<const Shared::HaveAmountTrigger*>(quest.CompleteTrigger.get());
  return trigger ? std::optional(trigger->AmountToMatch->GetLong(user)) : std::nullopt;
}

std::string TrophyBannerTitle(const TrophyRoadQuestBannerView& banner) {
  return TranslateWith(banner.Name, banner.NameParams);
}

std::string TrophyBannerDescription(const TrophyRoadQuestBannerView& banner, Shared::IUser& user,
                                    const Shared::QuestDescription& quest) {
  // The description contains "{0}", which is replaced by this amount.
  const bool hasOwnText = !banner.CustomParameter.empty();
  const std::string amount = hasOwnText ? banner.CustomParameter : AmountIn(*quest.CompleteReward, user);
  const std::string description = TranslateWith(banner.Description, banner.DescriptionParams);
  return fmt::format(fmt::runtime(description), amount);
}

void TrophyRoadCounterRewardUIView::DeclareFields(Framework::Fields<TrophyRoadCounterRewardUIView> fields) {
  using Self = TrophyRoadCounterRewardUIView;
  MembersAfter<UIView, &Self::Image, &Self::Value, &Self::Animation>()(fields);
}

Awaiter<> TrophyRoadCounterRewardUIPresenter::Initialize(std::string counterId, std::int64_t value) {
  View()->Value->SetText(NumberFormatter::AsLargeReward(value));
  const Ref<Engine::Sprite> icon = co_await LoadCounterIcon(std::move(counterId));
  if (View()) View()->Image->SetSprite(icon.Get());
}

Awaiter<> TrophyCounterRewards::Show(const Shared::Reward& reward, Engine::Object& parent) {
  Clear();
  co_await _tasks.Own(CreateSlots(reward, parent));
}

void TrophyCounterRewards::Clear() {
  _tasks.Stop();
  for (const auto& slot : _slots) slot->Dispose();
  _slots.clear();
}

// The parts of the reward should be counters, such as 50 energy.
Awaiter<> TrophyCounterRewards::CreateSlots(const Shared::Reward& reward, Ref<Engine::Object> parent) {
  const std::vector<const Shared::Reward*> parts = PartsOf(reward);
  for (const Shared::Reward* part : parts) {
    auto made = co_await _factory.Instantiate<TrophyRoadCounterRewardUIPresenter>(*parent);
    if (!made) co_return;
    TrophyRoadCounterRewardUIPresenter& slot = *_slots.emplace_back(std::move(made));
    if (const auto* const counter = dynamic_cast<const Shared::CounterReward*>(part)) {
      co_await slot.Initialize(counter->Counter, Shared::AmountToShow(*counter->Amount, _user));
    } else {
      // This reward can't be shown, so its slot stays as it is in the template.
      Engine::Logger::LogWarning("other type of reward " + Framework::TypeName(typeid(*part)));
    }
    if (!slot.View()) co_return;  // the screen has been closed meanwhile
    slot.ShowView(/*useAnimation=*/false);
  }
}

}  // namespace Zendrik::Game
