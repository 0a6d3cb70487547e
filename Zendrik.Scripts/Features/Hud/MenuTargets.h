#pragma once

#include <memory>
#include <string>

#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

// How a feature joins the board's menu, which knows none of its screens. The session builds every target that is in a
// Services<>; it needs no row.
//
//   struct FriendsMenuTarget : MenuTarget {
//     explicit FriendsMenuTarget(FriendsScreenViewModel& screen) : MenuTarget("Friends", screen), _screen(screen) {}
//     void Open() override { _screen.Show(); }
//
// A button of Content/Menu/Menu.set.json leads there: "MenuTargetButton": { "Target": "Friends" }. A "NotifyBadge" on
// it shows the target's badge. The buttons of the bottom panel are listed in BottomPanel.cpp, and what each opens in
// BottomPanelStates.cpp: one that isn't listed there does nothing.
namespace Zendrik::Game {

class BindingViewModel;
class MoreNotifyAggregator;
class NotifyViewModelWithCollector;

class MenuTarget : public virtual Service, protected Bindings {
 public:
  // Of a window that lies over the menu.
  explicit MenuTarget(std::string name) : Name(std::move(name)) {}
  // Of one in whose place the menu closes. Also where it opens over the board, the bottom panel goes, and comes back
  // after it.
  MenuTarget(std::string name, BindingViewModel& window);
  MenuTarget(std::string name, const Tools::Property<bool>& isShown);

  virtual void Open() = 0;
  virtual std::unique_ptr<NotifyViewModelWithCollector> MakeBadge(MoreNotifyAggregator& aggregator);
  // To the analytics, which otherwise hear of it by the target's name.
  virtual bool ReportsItself() const { return false; }

  const std::string Name;
  Framework::Event<bool> CoversChanged;
  // A window may cover the board from when it is asked for, while it still loads.
  bool IsLoaded() const;

 private:
  const BindingViewModel* _window = nullptr;
};

// What the board and the features need of the menu.
struct IMenuPanel {
  virtual ~IMenuPanel() = default;
  virtual bool IsOpen() const = 0;
  // Without bringing the bottom panel back.
  virtual void Dismiss() = 0;
  virtual void SetLayer(const std::string& name) = 0;
};

}  // namespace Zendrik::Game
