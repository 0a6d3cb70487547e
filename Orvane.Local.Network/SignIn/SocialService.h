#pragma once

#include <optional>
#include <vector>

#include "Orvane.Local.Network/SignIn/Tokens.h"
#include "Orvane.Tools/Reactive/Property.h"

namespace Network {

enum class SocialServiceState { Success, Error, Process };

// Signs in at social networks. One sign-in runs at a time; the state tells how it goes.
class ISocialServiceModel {
 public:
  virtual ~ISocialServiceModel() = default;

  virtual const std::vector<SocialType>& AvailableSocials() const = 0;
  virtual const Tools::Property<SocialServiceState>& State() const = 0;
  virtual void SetState(SocialServiceState state) = 0;

  virtual void LogIn(SocialType type) = 0;
  // Looks in the background whether the sign-in that a stored token came from still holds.
  virtual void CheckExistingAuthorization(SocialType) {}
  virtual const Tools::Property<std::optional<SocialAuthorization>>& GetAuthorization(SocialType type) = 0;
  virtual void SetAuthorization(SocialType type, std::optional<SocialAuthorization> authorization) = 0;
};

}  // namespace Network
