#pragma once

#include <memory>
#include <vector>

#include "Zendrik.Scripts/Common/ViewDescriptions/Icons.h"
#include "Zendrik.Scripts/Features/Rewards/Items/CounterItemViewModel.h"

namespace Zendrik::Game {

// Finds out what to show of a daily gift. Besides things such as energy, a gift also changes counters that only store
// which day it is. The player shouldn't see these counters.
namespace DailyRewardFilter {
// Returns false for the counters that the player shouldn't see.
bool IsValidCounter(std::string_view counterId);
// Returns the parts that are shown, such as energy and packs of cards, as the player would get them now.
std::vector<const Shared::Reward*> GetFilteredReward(const Shared::Reward& reward, Shared::IUser& user);
}  // namespace DailyRewardFilter

// One thing that the player gets as the gift of a day, such as 50 energy.
class DailyRewardItemView : public CounterItemViewModel {
 public:
  using CounterItemViewModel::CounterItemViewModel;

  // The reward must be a counter or a pack of cards, and must not be destroyed before this item.
  Awaiter<> Setup(const Shared::Reward* reward, Shared::IUser& user, IconSizeType iconSize);
  // Completes when the next icon can begin to disappear, which is a little before this one is gone.
  Awaiter<> HideAnimation();
};

// Whether the gift of a day is still to come (Default), is the next one (Current), or has been collected (Taken).
enum class DayPanelState { Default, Current, Taken };

struct DayPanelModel : ModelAsset {
  StringReactivePropertyAsset Day;
  EnumReactivePropertyAsset State;
  RectTransformReactivePropertyAsset RewardContent, Center;
  AnimationReactivePropertyAsset Animation;
  IconSizeType RewardIconSize = IconSizeType::Medium;

  static void DeclareFields(Framework::Fields<DayPanelModel> fields);
};

// One of the seven days in the popup with the daily gifts.
class DayPanelViewModel : public ExistingViewModel<DayPanelModel> {
 public:
  DayPanelViewModel(UIBindingBrain& existing, Shared::IUser& user) : ExistingViewModel(existing), _user(user) {}

  // `currentDay` is the day of the week whose gift comes next. Both days are counted from 0.
  Awaiter<> Setup(int indexDay, int currentDay, Shared::RewardPointer reward);
  // The icons of the gift disappear one after the other, and the day gets a check mark.
  Awaiter<> PlayCollect();
  // Returns where the middle of the panel is, as a position within `space`.
  Vector2 GetAnchoredPositionForMatch(const Engine::Rectangle& space) const;
  void Clear();

 private:
  Shared::IUser& _user;
  std::vector<std::unique_ptr<DailyRewardItemView>> _rewardItemStash;
};

}  // namespace Zendrik::Game
