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

class FeatureLockView : public UIView {
 public:
  FeatureLockView();
  ~FeatureLockView() override;

  // Clear must be called before `user` is destroyed.
  void Initialize(Shared::IUser& user);
  void Clear(bool removeFromStorage = true);
  bool IsAlwaysTrue() const { return _initialized && !_behaviour; }  // the lock is always open

  // The tutorial uses this to show the button as locked (`state` 0) or unlocked (1), whatever the lock says, until
  // RevertCustomState is called.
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
  // If the JSON file doesn't name these, those of this template are used.
  Ref<TooltipInstancer> _tooltipInstancer;
  Ref<DataBinding::StateGroup> _stateGroup;

  bool _initialized = false;
  std::unique_ptr<FeatureLockBehaviour> _behaviour;
  Framework::Subscription _changes;
  Framework::Tasks _loading;
};

// The tutorial uses this to change how a lock looks.
struct FeatureLocksStorage {
  static std::vector<Ref<FeatureLockView>> Find(const std::string& id);
  static void ClearAll();
};

// This button is also locked until the player has come far enough (FeatureLocks.h).
struct FlaggedFutureLockedButton : FlaggedButton {
  Ref<Game::FeatureLockView> FeatureLockView;

  void InitializeFutureLock(Shared::IUser& user) const { FeatureLockView->Initialize(user); }

  static void DeclareFields(Framework::Fields<FlaggedFutureLockedButton> fields);
};

}  // namespace Zendrik::Game
