/*
 * Passes the player's choice from the dialog to the sign-in coroutine, which enables the selector
 * and then waits until SelectedType has a value.
 */
#pragma once

#include <algorithm>
#include <optional>

#include "Orvane.Local.Network/SignIn/SocialService.h"

namespace Network {

// Asks the player how to sign in. While this is enabled, a dialog offers the ways that are available.
class AuthorizationSelectorModel {
 public:
  explicit AuthorizationSelectorModel(const ISocialServiceModel& socialService) : _socialService(socialService) {}

  const Tools::Property<bool>& IsEnabled() const { return _isEnabled; }
  const Tools::Property<std::optional<SocialType>>& SelectedType() const { return _selectedType; }

  void Enable() { SetEnabled(true); }
  void Disable() { SetEnabled(false); }
  void SetSelected(SocialType type) { _selectedType.SetValue(type); }
  // Guest passes even if the social service doesn't list it; other types must be among its
  // available ones.
  bool IsSocialAuthorizationAvailable(SocialType type) const {
    const auto& available = _socialService.AvailableSocials();
    return type == SocialType::Guest || std::ranges::find(available, type) != available.end();
  }

 private:
  // Clears the choice first, so that listeners of IsEnabled find none left from last time, which
  // could pass for a new one.
  void SetEnabled(bool isEnabled) {
    _selectedType.SetValue(std::nullopt);
    _isEnabled.SetValue(isEnabled);
  }

  const ISocialServiceModel& _socialService;
  Tools::Property<bool> _isEnabled;
  Tools::Property<std::optional<SocialType>> _selectedType;
};

}  // namespace Network
