#pragma once

#include <memory>
#include <vector>

#include "Zendrik.Scripts/Common/ViewDescriptions/Icons.h"
#include "Zendrik.Scripts/Features/Rewards/Items/CounterItemViewModel.h"

namespace Zendrik::Game {

// What the player really gets of a reward, without the counters that keep the calendar.
namespace DailyRewardFilter {
bool IsValidCounter(std::string_view counterId);
// Counters and packs, depth first. Of a reward with a requirement, the side that holds now; other kinds give nothing.
std::vector<Shared::RewardPointer> GetFilteredReward(const Shared::RewardPointer& reward, Shared::IUser& user);
}  // namespace DailyRewardFilter

class DailyRewardItemView : public CounterItemViewModel {
 public:
  using CounterItemViewModel::CounterItemViewModel;

  // Of a counter or a pack; it is shown once it has its icon. The reward belongs to the configuration.
  Awaiter<> Setup(const Shared::Reward* reward, Shared::IUser& user, IconSizeType iconSize);
  // Over when the next may begin to go; at once without a view.
  Awaiter<> HideAnimation();
};

enum class DayPanelState { Default, Current, Taken };

struct DayPanelModel : ModelAsset {
  StringReactivePropertyAsset Day;
  EnumReactivePropertyAsset State;
  RectTransformReactivePropertyAsset RewardContent, Center;
  AnimationReactivePropertyAsset Animation;
  IconSizeType RewardIconSize = IconSizeType::Medium;

  static void DeclareFields(Framework::Fields<DayPanelModel> fields);
};

class DayPanelViewModel : public ExistingViewModel<DayPanelModel> {
 public:
  DayPanelViewModel(UIBindingBrain& existing, Shared::IUser& user) : ExistingViewModel(existing), _user(user) {}

  // In place of what it showed. Days count from 0.
  Awaiter<> Setup(int indexDay, int currentDay, Shared::RewardPointer reward);
  // Its items go one after the other, and it is ticked off.
  Awaiter<> PlayCollect();
  // Of its middle, in the space of that rectangle.
  Vector2 GetAnchoredPositionForMatch(const Engine::Rectangle& space) const;
  void Clear();

 private:
  Shared::IUser& _user;
  std::vector<std::unique_ptr<DailyRewardItemView>> _rewardItemStash;
};

}  // namespace Zendrik::Game
