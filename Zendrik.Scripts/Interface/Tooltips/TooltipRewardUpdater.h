#pragma once

#include <memory>
#include <vector>

#include "Orvane.DataBinding/Models/Properties.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

namespace Zendrik::Shared {
class StateObserver;
}

// Some buttons have a tooltip that says what the player gets for pressing the button. The classes here keep such a
// tooltip up to date.
namespace Zendrik::Game {

using TooltipInstancerReactivePropertyAsset = DataBinding::ReferenceProperty<TooltipInstancer>;

// Follows what the player can get, for example by pressing a button.
struct IRewardObserver {
  virtual ~IRewardObserver() = default;

  Tools::Property<const Shared::Reward*> Reward;  // null if there is nothing to get
};

// The reward is null while the player can't make the action.
class ActionRewardObserver : public IRewardObserver {
 public:
  ActionRewardObserver(Shared::IUser& user, const Shared::ActionDescription& action);
  ~ActionRewardObserver() override;

 private:
  void UpdateValue(bool, bool);

  Shared::IUser& _user;
  const Shared::ActionDescription& _action;
  std::unique_ptr<Shared::StateObserver> _requirement;
};

// Follows the reward of the first observer that has any.
class FristRewardObserver : public IRewardObserver {
 public:
  explicit FristRewardObserver(std::vector<std::unique_ptr<IRewardObserver>> rewardObservers);

 private:
  void OnRewardChanged(const Shared::Reward* const&, const Shared::Reward* const&) { UpdateReward(); }
  void UpdateReward();

  const std::vector<std::unique_ptr<IRewardObserver>> _rewardObservers;
};

// The tooltip can only be opened while there is a reward and IsActive is true.
class TooltipRewardUpdater {
 public:
  // The property, which refers to the tooltip, must live longer than this object.
  explicit TooltipRewardUpdater(const TooltipInstancerReactivePropertyAsset& tooltip);

  bool IsActive() const { return _isActive; }
  void SetIsActive(bool isActive);
  void SetRewardObserver(std::unique_ptr<IRewardObserver> observer);

 private:
  void OnTooltipChanged(const Engine::Ref<TooltipInstancer>&) { UpdateReward(); }
  void OnRewardChanged(const Shared::Reward* const&, const Shared::Reward* const&) { UpdateReward(); }
  void UpdateReward();

  const TooltipInstancerReactivePropertyAsset& _tooltip;
  std::unique_ptr<IRewardObserver> _observer;
  bool _isActive = false;
  Framework::Subscription _tooltips;
};

}  // namespace Zendrik::Game
