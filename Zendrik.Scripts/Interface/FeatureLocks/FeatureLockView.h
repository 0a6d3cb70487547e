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

// Shows a button as locked until the player has unlocked its feature. If the player taps it before, a tooltip says what
// is missing. The template "FeatureLock" is put over the button:
//
//   "Lock": { "template": "FeatureLock", "FeatureLockView": { "FeatureLockId": "store" } }
namespace Zendrik::Game {

class FeatureLockBehaviour;
class TooltipInstancer;

// The component on the template "FeatureLock", which lies over a button. It shows whether the button is locked.
class FeatureLockView : public UIView {
 public:
  FeatureLockView();
  ~FeatureLockView() override;

  // Shows the state of the lock from now on, until Clear is called. Clear must be called before `user` is destroyed.
  void Initialize(Shared::IUser& user);
  void Clear(bool removeFromStorage = true);
  // Returns true if the lock is always open.
  bool IsAlwaysTrue() const { return _initialized && !_behaviour; }

  // Shows the button as locked (`state` 0) or unlocked (1), whatever the lock says, until RevertCustomState is called.
  // The tutorial uses this. `tooltipLocale` is the key of the text for the tooltip.
  void ActivateCustomState(int state, const std::string& tooltipLocale);
  void RevertCustomState();

  void OnDestroyed() override;
  static void DeclareFields(Framework::Fields<FeatureLockView> fields);

 private:
  Framework::Awaiter<> Load(Shared::IUser& user);
  void FollowLock();
  void OnUnlockedChanged(const bool& /*previous*/, const bool& isUnlocked) { ShowLock(isUnlocked); }
  void ShowLock(bool isUnlocked);
  void Apply(int state, bool showsTooltip, const std::string& tooltipLocale);

  std::string _featureLockId;  // if it is empty, the button is never locked
  bool _reverseState = false;  // if true, the button can be used only as long as the feature is locked
  // The tooltip says why the button is locked. The group changes how the button looks: state 0 is locked, and 1 is
  // unlocked. If the JSON file doesn't name them, those of this template are used.
  Ref<TooltipInstancer> _tooltipInstancer;
  Ref<DataBinding::StateGroup> _stateGroup;

  bool _initialized = false;
  std::unique_ptr<FeatureLockBehaviour> _behaviour;
  Framework::Subscription _changes;
  Framework::Tasks _loading;
};

// Finds the FeatureLockViews by the ids of their locks. The tutorial uses this to change how a lock looks.
struct FeatureLocksStorage {
  // Returns all views that show the lock with this id.
  static std::vector<Ref<FeatureLockView>> Find(const std::string& id);
  // Calls Clear for all views, so that they stop following their locks.
  static void ClearAll();
};

// A button that features can block, and that is also locked until the player has come far enough (FeatureLocks.h).
struct FlaggedFutureLockedButton : FlaggedButton {
  Ref<Game::FeatureLockView> FeatureLockView;

  void InitializeFutureLock(Shared::IUser& user) const { FeatureLockView->Initialize(user); }

  static void DeclareFields(Framework::Fields<FlaggedFutureLockedButton> fields);
};

}  // namespace Zendrik::Game
