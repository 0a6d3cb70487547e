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

// `count` is how much the player gets, such as 50 energy or 2 packs. `cardsAmount` says how many cards are in a pack.
void BaseRewardItemViewModel::Setup(Ref<Engine::Sprite> icon, std::int64_t count, std::int64_t cardsAmount,
                                    std::optional<int> rarity) {
  constexpr int noRarity = -1;
  _count = count;
  Model().Icon.SetValue(icon);
  Model().Rarity.SetValue(rarity.value_or(noRarity));
  Model().IsVisibleCardsAmount.SetValue(cardsAmount > 0);
  Model().CardsAmount.SetValue(std::to_string(cardsAmount));
  Model().Amount.SetValue("");  // stays empty until the item has appeared, and then counts up
}

void BaseRewardItemViewModel::HandleInstanceCreation() {
  // The animation "Hide" raises this command when the next item on the screen can begin to disappear.
  OnCommand(Model().ToNextDisappear, [this] { NextDisappearAction.Raise(); });
  if (auto* const slot = TemplateInstance()->Find<RewardItemsSlotMono>()) slot->SetSlot(Model().Icon, Model().Rarity);
  SetInstanceIsActive(true);  // the item can't be seen yet, but has its place in the row
}

void BaseRewardItemViewModel::Show(Completion completion) {
  _audioManager.Play(AudioGroupType::UniversalReward,
                     _audioManager.References.UniversalRewardAudioDescription.ItemDrop);
  MultipleViewModel::Show([this, completion] {
    if (completion) completion();
    OnAppeared();

    // Let the item's number count up from 0. But if EndCount was called before the item had appeared, the final number
    // is shown already, and stays.
    const bool isNumberShown = !Model().Amount.Value().empty();
    if (!isNumberShown) _counting.Start(CountUp());
    AppearAction.Raise();  // RewardItemChain lets the next item appear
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
    HideCompletionAction.Raise();
    return;
  }

  // In the middle of the animation, its command ToNextDisappear raises NextDisappearAction: the next item can begin to
  // disappear. HideCompletionAction is raised at the end, unless the item has been destroyed by then.
  animation->InvokeAfterHideCompletion([self = ServiceRef(*this)] {
    if (self) self->HideCompletionAction.Raise();
  });
  animation->PlayHideAnimation();
}

void BaseRewardItemViewModel::HideInstantly() {
  ShowEndOf("Hide");
}

// After "Show", the item can be seen, and after "Hide", it can't.
void BaseRewardItemViewModel::ShowEndOf(std::string_view clip) {
  Engine::Object* const view = TemplateInstance();
  auto* const animation = view ? view->Find<Engine::Animation>() : nullptr;
  if (animation) AnimationExtension::SetLastFrame(*animation, clip);
}

Awaiter<> BaseRewardItemViewModel::CountUp() {
  float elapsed = Engine::Time::Delta();
  while (_count != 0 && elapsed < DEFAULT_DURATION) {
    const float value = std::nearbyint(static_cast<float>(_count) * (elapsed / DEFAULT_DURATION));
    Model().Amount.SetValue(NumberFormatter::AsLargeReward(static_cast<double>(value)));
    co_await Engine::NextFrame();
    elapsed += Engine::Time::Delta();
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
