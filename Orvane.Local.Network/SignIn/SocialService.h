#pragma once

#include <optional>
#include <vector>

#include "Orvane.Local.Network/SignIn/Tokens.h"
#include "Orvane.Tools/Reactive/Property.h"

namespace Network {

enum class SocialServiceState { Success, Error, Process };

// Signs the player in at other services, such as a social network. Only one sign-in runs at a time: State is Process
// until it has succeeded or failed.
class ISocialServiceModel {
 public:
  virtual ~ISocialServiceModel() = default;

  virtual const std::vector<SocialType>& AvailableSocials() const = 0;
  virtual const Tools::Property<SocialServiceState>& State() const = 0;
  virtual void SetState(SocialServiceState state) = 0;

  virtual void LogIn(SocialType type) = 0;
  // Called with the service to which a stored token belongs. Checks in the background whether the player is still
  // signed in there.
  virtual void CheckExistingAuthorization(SocialType) {}
  virtual const Tools::Property<std::optional<SocialAuthorization>>& GetAuthorization(SocialType type) = 0;
  virtual void SetAuthorization(SocialType type, std::optional<SocialAuthorization> authorization) = 0;
};

}  // namespace Network
