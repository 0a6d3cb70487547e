#pragma once

#include <map>
#include <memory>
#include <vector>

#include "Orvane.Local.Network/SignIn/SocialService.h"
#include "Orvane.Tools/Reactive/Trigger.h"
#include "Zendrik.Scripts/Session/Social/SocialComponents.h"

// The player's accounts at social networks.
namespace Zendrik::Game {

struct AppClientInfo;

struct SocialServiceInfo {
  Network::SocialType Type;
  std::unique_ptr<BaseSocialComponent> Component;
  std::string ConnectedAction;  // the action that rewards the player when they connect this social network

  bool HasConnectedAction() const { return !ConnectedAction.empty() && ConnectedAction != "empty"; }
};

// The list of social networks that are available on this device.
class SocialServiceData {
 public:
  SocialServiceData(const AppClientInfo& info, ISocialLoginSdk& sdk) : _info(info), _sdk(sdk) {}

  // Called at each start, and when the game is loaded again.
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

// Features use this class to log the player in and out at social networks, and to see whether that has worked.
class SocialServiceModel final : public Network::ISocialServiceModel {
 public:
  using Authorization = std::optional<Network::SocialAuthorization>;

  explicit SocialServiceModel(const SocialServiceData& data) : _data(data) {}

  // The SocialServiceController listens to these triggers, and carries the requests out.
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
