#pragma once

#include "Zendrik.Scripts/Features/Map/Locations/LocationInfo.h"

// Each location has a pin on the map, which opens a window about it.
namespace Zendrik::Game {

struct ClientData;
struct GlobalMapSceneProvider;
class LockGlobalMapPinsUtility;

struct LandingPinViewModel : ViewModel<const Shared::PathDescription&> {
  using ViewModel::ViewModel;

  Property<GlobalMapLandingViewState> State;
};

// A service of the session.
class GlobalMapLandingPinsViewModel : public ViewModel<> {
 public:
  GlobalMapLandingPinsViewModel(Shared::IUser& user, GlobalMapSceneProvider& scene, ClientData& clientData,
                                LockGlobalMapPinsUtility& locks, GlobalMapLocationInfoViewFactory& infoFactory,
                                GlobalMapLocationInfoViewModel& info);

  // Not on the way from one base to the next.
  Property<bool> NeedShow;
  const std::vector<std::unique_ptr<LandingPinViewModel>>& LandingPins() const { return _landingPins; }
  int CurrentLandingNum() const;

  Awaiter<> OpenLandingInfo(const LandingPinViewModel& pin);

  Awaiter<> Activate() override;

 private:
  GlobalMapLandingViewState StateOf(const Shared::PathDescription& path) const;
  bool IsAvailable(const Shared::PathDescription& path) const;

  Shared::IUser& _user;
  GlobalMapSceneProvider& _scene;
  ClientData& _clientData;
  LockGlobalMapPinsUtility& _locks;
  SingletonPopUpNViewModelLifeCycleFacade<GlobalMapLocationInfoViewFactory> _info;
  std::vector<std::unique_ptr<LandingPinViewModel>> _landingPins;
};

}  // namespace Zendrik::Game
