#pragma once

#include "Zendrik.Scripts/Features/Map/Locations/LocationInfo.h"

// The pins of the locations on the map. A tap on a pin opens a window about the location. In code, a location is called
// "path" or "landing".
namespace Zendrik::Game {

struct ClientData;
struct GlobalMapSceneProvider;
class LockGlobalMapPinsUtility;

struct LandingPinViewModel : ViewModel<const Shared::PathDescription&> {
  using ViewModel::ViewModel;

  Property<GlobalMapLandingViewState> State;
};

class GlobalMapLandingPinsViewModel : public ViewModel<> {
 public:
  GlobalMapLandingPinsViewModel(Shared::IUser& user, GlobalMapSceneProvider& scene, ClientData& clientData,
                                LockGlobalMapPinsUtility& locks, GlobalMapLocationInfoViewFactory& infoFactory,
                                GlobalMapLocationInfoViewModel& info);

  // The pins are hidden if the map was opened to show the bases.
  Property<bool> NeedShow;
  const std::vector<std::unique_ptr<LandingPinViewModel>>& LandingPins() const { return _landingPins; }
  // Returns the index of the location where the player is.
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
