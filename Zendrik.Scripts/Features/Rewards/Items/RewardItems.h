#pragma once

#include <optional>

#include "Zendrik.Scripts/Features/Rewards/Items/RewardItemCounters.h"

// The items of a reward screen. One takes its place in its row as soon as it is loaded, unseen; it is shown with a
// sound, and then counts up. One whose view is missing raises its events at once, so that no chain of them stalls.
namespace Zendrik::Game {

class AudioManager;
struct EventViewDescription;

class BaseRewardItemViewModel : public MultipleViewModel<RewardItemCounterModel> {
 public:
  static constexpr float DEFAULT_DURATION = 0.5f;  // of the count, in seconds

  BaseRewardItemViewModel(const ViewParent& parent, AudioManager& audioManager)
      : MultipleViewModel(parent), _audioManager(audioManager) {}

  // Before its view is made. A count of 0 is not shown.
  void Setup(Ref<Engine::Sprite> icon, std::int64_t count, std::int64_t cardsAmount, std::optional<int> rarity);

  void Show(Completion completion = {}) override;
  // With its whole count, and without the event.
  void ShowInstantly() override;
  void EndCount();
  // Either way it keeps its place in the row.
  void HideAnimation();
  void HideInstantly() override;

  Framework::Event<> AppearAction;
  Framework::Event<> NextDisappearAction;
  Framework::Event<> HideCompletionAction;

 protected:
  // When it has come, by its animation or at once.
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

struct UniversalUniqueRewardItemCounterViewModel : BaseRewardItemViewModel {
  using BaseRewardItemViewModel::BaseRewardItemViewModel;
};

class UniversalPackRewardItemCounterViewModel : public BaseRewardItemViewModel {
 public:
  using BaseRewardItemViewModel::BaseRewardItemViewModel;

 private:
  void OnAppeared() override {
    StartTask(SetUpCardPackTooltip(Model().TooltipInstancer, Model().Icon, Model().CardsAmount));
  }
};

struct EventRewardItemCounterViewModel : BaseRewardItemViewModel {
  // Without a look it has no name.
  EventRewardItemCounterViewModel(const ViewParent& parent, const EventViewDescription* rewardInfoViewDescription,
                                  AudioManager& audioManager);
};

}  // namespace Zendrik::Game
