#include "Zendrik.Scripts/Features/Rewards/Items/RewardItems.h"

#include <cmath>

#include "Engine/Animation/Animation.h"
#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"
#include "Zendrik.Scripts/Features/Rewards/Items/RewardItemsSlotMono.h"
#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

const Services<UniversalUniqueRewardItemCounterViewModel, UniversalPackRewardItemCounterViewModel,
               EventRewardItemCounterViewModel>
    services;

}  // namespace

void BaseRewardItemViewModel::Setup(Ref<Engine::Sprite> icon, std::int64_t count, std::int64_t cardsAmount,
                                    std::optional<int> rarity) {
  _count = count;
  Model().Icon.SetValue(icon);
  Model().Rarity.SetValue(rarity.value_or(-1));
  Model().IsVisibleCardsAmount.SetValue(cardsAmount > 0);
  Model().CardsAmount.SetValue(std::to_string(cardsAmount));
  Model().Amount.SetValue("");
}

void BaseRewardItemViewModel::HandleInstanceCreation() {
  OnCommand(Model().ToNextDisappear, [this] { NextDisappearAction.Raise(); });
  if (auto* const slot = TemplateInstance()->Find<RewardItemsSlotMono>()) slot->SetSlot(Model().Icon, Model().Rarity);
  SetInstanceIsActive(true);
}

void BaseRewardItemViewModel::Show(Completion completion) {
  _audioManager.Play(AudioGroupType::UniversalReward,
                     _audioManager.References.UniversalRewardAudioDescription.ItemDrop);
  MultipleViewModel::Show([this, completion] {
    if (completion) completion();
    OnAppeared();
    // Its count may have been ended while it was still coming.
    if (Model().Amount.Value().empty()) _counting.Start(CountUp());
    AppearAction.Raise();
  });
}

void BaseRewardItemViewModel::ShowInstantly() {
  MultipleViewModel::ShowInstantly();
  OnAppeared();
  ShowWholeCount();
  ShowEndOf("Show");
}

void BaseRewardItemViewModel::EndCount() {
  _counting.Stop();
  ShowWholeCount();
}

void BaseRewardItemViewModel::HideAnimation() {
  _audioManager.Play(AudioGroupType::UniversalReward,
                     _audioManager.References.UniversalRewardAudioDescription.ItemHide);
  IViewAnimation* const animation = ViewAnimation();
  if (!animation) {
    NextDisappearAction.Raise();
    return HideCompletionAction.Raise();
  }
  animation->InvokeAfterHideCompletion([self = ServiceRef(*this)] {
    if (self) self->HideCompletionAction.Raise();
  });
  animation->PlayHideAnimation();
}

void BaseRewardItemViewModel::HideInstantly() {
  ShowEndOf("Hide");
}

void BaseRewardItemViewModel::ShowEndOf(std::string_view clip) {
  if (auto* const animation = TemplateInstance() ? TemplateInstance()->Find<Engine::Animation>() : nullptr) {
    AnimationExtension::SetLastFrame(*animation, clip);
  }
}

Awaiter<> BaseRewardItemViewModel::CountUp() {
  for (float elapsed = Engine::Time::Delta(); _count != 0 && elapsed < DEFAULT_DURATION;
       elapsed += Engine::Time::Delta()) {
    const float value = std::nearbyint(static_cast<float>(_count) * (elapsed / DEFAULT_DURATION));
    Model().Amount.SetValue(NumberFormatter::AsLargeReward(static_cast<double>(value)));
    co_await Engine::NextFrame();
  }
  ShowWholeCount();
}

void BaseRewardItemViewModel::ShowWholeCount() {
  Model().Amount.SetValue(_count != 0 ? NumberFormatter::AsLargeReward(_count) : "");
}

EventRewardItemCounterViewModel::EventRewardItemCounterViewModel(const ViewParent& parent,
                                                                 const EventViewDescription* rewardInfoViewDescription,
                                                                 AudioManager& audioManager)
    : BaseRewardItemViewModel(parent, audioManager) {
  if (rewardInfoViewDescription) Model().EventName.SetValue(Translate(rewardInfoViewDescription->View->Name));
}

}  // namespace Zendrik::Game
