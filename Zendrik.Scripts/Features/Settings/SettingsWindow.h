#pragma once

#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"

namespace Zendrik::Game {

// Each time that a window of the settings opens, its view is created again. The window also closes when the player
// leaves the board.
template <class TModel, class Base = SingletonViewModel<TModel>>
class SettingsWindow : public Base {
 protected:
  template <class... Services>
  explicit SettingsWindow(UICommander& commander, Services&... services) : Base(services...), _commander(commander) {}

  // Called when the view has been created: connects its buttons and shows the present values.
  virtual void Fill() {}

 private:
  bool ReleaseInstanceOnHide() const final { return true; }
  void HandleInstanceCreation() final {
    _commander.AddViewToActivityManagementGroup(*this, ViewModelGroup::Path);
    this->OnCommand(this->Model().Close, [this] { this->Hide(); });
    Fill();
  }
  void HandleInstanceRelease() override { _commander.RemoveViewToActivityManagementGroup(*this, ViewModelGroup::Path); }

  UICommander& _commander;
};

}  // namespace Zendrik::Game
