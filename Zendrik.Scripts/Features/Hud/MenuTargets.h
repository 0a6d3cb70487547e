#pragma once

#include <memory>
#include <string>

#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

// Lets the player open a feature from the menu of the board. The feature derives a class from MenuTarget, so that the
// menu doesn't have to know the feature's screens. A line `const Services<FriendsMenuTarget> services;` in the .cpp
// file makes the class known.
//
//   struct FriendsMenuTarget : MenuTarget {
//     explicit FriendsMenuTarget(FriendsScreenViewModel& screen) : MenuTarget("Friends", screen), _screen(screen) {}
//     void Open() override { _screen.Show(); }
//
// In Content/Menu/Menu.set.json, the feature has a button with "MenuTargetButton": { "Target": "Friends" }. If the
// button contains a "NotifyBadge", this badge shows what MakeBadge returns. A button in the bottom panel must also be
// listed in BottomPanel.cpp, and its action in BottomPanelStates.cpp.
namespace Zendrik::Game {

class BindingViewModel;
class MoreNotifyAggregator;
class NotifyViewModelWithCollector;

class MenuTarget : public virtual Service, protected Bindings {
 public:
  // This constructor is for a feature whose window is shown over the menu.
  explicit MenuTarget(std::string name) : Name(std::move(name)) {}
  // These constructors are for a window that replaces the menu: the menu closes as soon as the window is shown. The
  // bottom panel is hidden as long as the window is shown, also if the window was opened without the menu.
  MenuTarget(std::string name, BindingViewModel& window);
  MenuTarget(std::string name, const Tools::Property<bool>& isShown);

  virtual void Open() = 0;
  // By default, this badge is never shown.
  virtual std::unique_ptr<NotifyViewModelWithCollector> MakeBadge(MoreNotifyAggregator& aggregator);
  // Returns true if the feature itself reports to the analytics when its screen opens. Otherwise, the menu does so.
  virtual bool ReportsItself() const { return false; }

  const std::string Name;
  // Raised with true when the window is shown, and with false when it is hidden again.
  Framework::Event<bool> CoversChanged;
  // Returns false while the window's template is still loading. So the window may not be visible yet, although
  // CoversChanged has been raised with true.
  bool IsLoaded() const;

 private:
  const BindingViewModel* _window = nullptr;
};

struct IMenuPanel {
  virtual ~IMenuPanel() = default;
  virtual bool IsOpen() const = 0;
  // Closes the menu. Unlike when the player closes it, the bottom panel stays hidden.
  virtual void Dismiss() = 0;
  virtual void SetLayer(const std::string& name) = 0;
};

}  // namespace Zendrik::Game
