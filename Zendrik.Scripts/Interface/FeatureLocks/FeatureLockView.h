#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Components/FlaggedButton.h"
#include "Zendrik.Scripts/Interface/Presenters/UIView.h"

namespace DataBinding {
class StateGroup;
}

// Shows a control as locked, and tells why at a tap, until the player has unlocked its feature. The template
// "FeatureLock" lies over the control:
//
//   "Lock": { "template": "FeatureLock", "FeatureLockView": { "FeatureLockId": "store" } }
namespace Zendrik::Game {

class FeatureLockBehaviour;
class TooltipInstancer;

class FeatureLockView : public UIView {
 public:
  FeatureLockView();
  ~FeatureLockView() override;

  // Follows the player until it is cleared, which its screen does before the player goes.
  void Initialize(Shared::IUser& user);
  void Clear(bool removeFromStorage = true);
  bool IsAlwaysTrue() const { return _initialized && !_behaviour; }

  // For the tutorial: any state of its group, whatever the lock says, until it is reverted.
  void ActivateCustomState(int state, const std::string& tooltipLocale);
  void RevertCustomState();

  void OnDestroyed() override;
  static void DeclareFields(Framework::Fields<FeatureLockView> fields);

 private:
  Framework::Awaiter<> Load(Shared::IUser& user);
  void OnUnlockedChanged(const bool&, const bool& isUnlocked);
  void Apply(int state, bool tells, const std::string& tooltipLocale);

  std::string _featureLockId;  // none is no lock
  bool _reverseState = false;
  // Those of its object where none are named. State 1 is available. What is not even shown before tells nothing.
  Ref<TooltipInstancer> _tooltipInstancer;
  Ref<DataBinding::StateGroup> _stateGroup;

  bool _initialized = false;
  std::unique_ptr<FeatureLockBehaviour> _behaviour;
  Framework::Subscription _changes;
  Framework::Tasks _loading;
};

struct FeatureLocksStorage {
  // The initialized views of a lock.
  static std::vector<Ref<FeatureLockView>> Find(const std::string& id);
  static void ClearAll();
};

struct FlaggedFutureLockedButton : FlaggedButton {
  Ref<Game::FeatureLockView> FeatureLockView;

  void InitializeFutureLock(Shared::IUser& user) const { FeatureLockView->Initialize(user); }

  static void DeclareFields(Framework::Fields<FlaggedFutureLockedButton> fields);
};

}  // namespace Zendrik::Game
