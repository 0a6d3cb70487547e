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

// For buttons that advertise what an action would give, as long as it can be made.
namespace Zendrik::Game {

using TooltipInstancerReactivePropertyAsset = DataBinding::ReferenceProperty<TooltipInstancer>;

struct IRewardObserver {
  virtual ~IRewardObserver() = default;

  // Null while there is none to be had.
  Tools::Property<const Shared::Reward*> Reward;
};

// Looks again whenever the action's requirement flips.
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

// Offers the first reward that one of several has.
class FristRewardObserver : public IRewardObserver {
 public:
  explicit FristRewardObserver(std::vector<std::unique_ptr<IRewardObserver>> rewardObservers);

 private:
  void UpdateReward(const Shared::Reward* const&, const Shared::Reward* const&);

  const std::vector<std::unique_ptr<IRewardObserver>> _rewardObservers;
};

// Keeps a reward tooltip filled, and active while it is itself and there is a reward.
class TooltipRewardUpdater {
 public:
  // The property outlives it.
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
