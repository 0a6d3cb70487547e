#pragma once

#include <optional>

#include "Zendrik.Scripts/Features/Rewards/Items/RewardItemCounters.h"

// The items on a reward screen, which appear and disappear one after the other. An item has its place in a row as soon
// as its view is loaded, but can't be seen before Show is called. If its view can't be loaded, the item raises its
// events all the same, because the other items wait for them.
namespace Zendrik::Game {

class AudioManager;
struct EventViewDescription;

// An item on a reward screen, such as 50 energy or a pack of cards.
class BaseRewardItemViewModel : public MultipleViewModel<RewardItemCounterModel> {
 public:
  static constexpr float DEFAULT_DURATION = 0.5f;  // how many seconds the number counts up

  BaseRewardItemViewModel(const ViewParent& parent, AudioManager& audioManager)
      : MultipleViewModel(parent), _audioManager(audioManager) {}

  // Call this before the view is created. A count of 0 isn't shown, and neither are 0 cards.
  void Setup(Ref<Engine::Sprite> icon, std::int64_t count, std::int64_t cardsAmount, std::optional<int> rarity);

  void Show(Completion completion = {}) override;
  // Shows the final number, without an animation. AppearAction isn't raised.
  void ShowInstantly() override;
  // Shows the final number, if the item is still counting up.
  void EndCount();
  // HideAnimation and HideInstantly leave the item in its place in the row.
  void HideAnimation();
  void HideInstantly() override;

  Framework::Event<> AppearAction;          // Show has ended: the next item can appear
  Framework::Event<> NextDisappearAction;   // HideAnimation has come so far that the next item can disappear
  Framework::Event<> HideCompletionAction;  // HideAnimation has ended

 protected:
  // Called when the item has appeared, with or without an animation.
  virtual void OnAppeared() {}

 private:
  void HandleInstanceCreation() override;
  void ShowEndOf(std::string_view clip);
  Awaiter<> CountUp();
  void ShowWholeCount();

  AudioManager& _audioManager;
  std::int64_t _count = 0;
  Framework::Tasks _counting;
};
using IRewardItemView = BaseRewardItemViewModel;

// An item that shows an amount of a counter, such as 50 energy.
struct UniversalUniqueRewardItemCounterViewModel : BaseRewardItemViewModel {
  using BaseRewardItemViewModel::BaseRewardItemViewModel;
};

// A pack of cards.
class UniversalPackRewardItemCounterViewModel : public BaseRewardItemViewModel {
 public:
  using BaseRewardItemViewModel::BaseRewardItemViewModel;

 private:
  void OnAppeared() override {
    StartTask(SetUpCardPackTooltip(Model().TooltipInstancer, Model().Icon, Model().CardsAmount));
  }
};

// A mini event that the player has won, such as a boost that doubles the supplies.
struct EventRewardItemCounterViewModel : BaseRewardItemViewModel {
  // `rewardInfoViewDescription` contains the event's name. If it is null, no name is shown.
  EventRewardItemCounterViewModel(const ViewParent& parent, const EventViewDescription* rewardInfoViewDescription,
                                  AudioManager& audioManager);
};

}  // namespace Zendrik::Game
