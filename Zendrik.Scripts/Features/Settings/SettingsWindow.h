#pragma once

#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"

namespace Zendrik::Game {

// What the windows of the settings share: each is built anew when it opens, closes by the "Close" of its model, and
// goes when the board is left.
template <class TModel, class Base = SingletonViewModel<TModel>>
class SettingsWindow : public Base {
 protected:
  template <class... Services>
  explicit SettingsWindow(UICommander& commander, Services&... services) : Base(services...), _commander(commander) {}

  // For a new view.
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
