#pragma once

#include <map>
#include <memory>
#include <vector>

#include "Orvane.Local.Network/SignIn/SocialService.h"
#include "Orvane.Tools/Reactive/Trigger.h"
#include "Zendrik.Scripts/Session/Social/SocialComponents.h"

// The player's accounts at social networks. Both classes are services of the root.
namespace Zendrik::Game {

struct AppClientInfo;

struct SocialServiceInfo {
  Network::SocialType Type;
  std::unique_ptr<BaseSocialComponent> Component;
  std::string ConnectedAction;  // rewards the player for connecting it

  bool HasConnectedAction() const { return !ConnectedAction.empty() && ConnectedAction != "empty"; }
};

// The networks that this device and the client configuration allow.
class SocialServiceData {
 public:
  SocialServiceData(const AppClientInfo& info, ISocialLoginSdk& sdk) : _info(info), _sdk(sdk) {}

  // At each start, also that of a reload: the components are new ones.
  void Init();

  const std::vector<SocialServiceInfo>& Networks() const { return _networks; }
  const std::vector<Network::SocialType>& SocialTypes() const { return _socialTypes; }
  template <class T = BaseSocialComponent>
  T* TryGetComponent(Network::SocialType type) const {
    for (const SocialServiceInfo& network : _networks) {
      if (network.Type == type) return dynamic_cast<T*>(network.Component.get());
    }
    return nullptr;
  }

 private:
  const AppClientInfo& _info;
  ISocialLoginSdk& _sdk;
  std::vector<SocialServiceInfo> _networks;
  std::vector<Network::SocialType> _socialTypes;
};

// A request for a network that is not available is logged, and changes nothing.
class SocialServiceModel final : public Network::ISocialServiceModel {
 public:
  using Authorization = std::optional<Network::SocialAuthorization>;

  explicit SocialServiceModel(const SocialServiceData& data) : _data(data) {}

  // For the controller.
  Tools::Trigger1<Network::SocialType> LogInRequest, LogOutRequest, CheckExistingAuthorizationRequest;

  const std::vector<Network::SocialType>& AvailableSocials() const override { return _data.SocialTypes(); }
  const Tools::Property<Network::SocialServiceState>& State() const override { return _state; }
  void SetState(Network::SocialServiceState state) override;
  void LogIn(Network::SocialType type) override;
  void LogOut(Network::SocialType type);
  void CheckExistingAuthorization(Network::SocialType type) override;
  const Tools::Property<Authorization>& GetAuthorization(Network::SocialType type) override;
  void SetAuthorization(Network::SocialType type, Authorization authorization) override;

 private:
  const SocialServiceData& _data;
  Tools::Property<Network::SocialServiceState> _state{Network::SocialServiceState::Success};
  std::map<Network::SocialType, Tools::Property<Authorization>> _authorizations;
};

}  // namespace Zendrik::Game
