/*
 * Declares the view model, the component, the view and the factory of a window that is filled
 * first and shown afterwards. The caller awaits UpdateData, checks that the window is still
 * wanted, and then awaits Activate. The properties are the only data that the view reads, and they
 * keep their values until the next UpdateData.
 */
#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Engine/Text/Localize.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Zendrik.Scripts/Features/Map/Locations/PinComponents.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"
#include "Zendrik.Scripts/World/Cameras/RaycastLockers.h"

// The window about one location, with the button that takes the player there.
namespace Zendrik::Game {

class AnalyticsModel;
class GameStateMachineModel;
struct NewLocationModel;
struct PathDifficultySettings;

class GlobalMapLocationInfoViewModel : public BackButtonViewModel<>, public IPhysicRaycastLocker {
 public:
  GlobalMapLocationInfoViewModel(IUIFeedbackContext& feedback, Shared::IUser& user, GameStateMachineModel& game,
                                 PathDifficultySettings& difficulties, AnalyticsModel& analytics,
                                 NewLocationModel& newLocation);

  // These are terms for Engine::Localize, not texts to show as they are.
  Property<std::string> TitleTerm, DescriptionTerm;
  // The recommended power for the location, as the amount to show to this user.
  Property<std::int64_t> PowerScore;
  Property<Ref<Engine::Sprite>> LocationImage;
  Property<GlobalMapLandingViewState> DescriptionState;
  // What DifficultyAt returns for the player's power minus PowerScore. The view uses it as the
  // number of a state.
  Property<int> Difficulty;
  Property<bool> ShowCloseBtn{true};

  // Has to be called before Activate shows the window.
  Awaiter<> UpdateData(const Shared::PathDescription& path, GlobalMapLandingViewState state);
  // The window closes when the map does.
  void GoToLocation();

  Awaiter<> Activate() override;

 private:
  void HandleBackButtonInternal() override;

  Shared::IUser& _user;
  const PathDifficultySettings& _difficulties;
  AnalyticsModel& _analytics;
  NewLocationModel& _newLocation;
  // Not owned. It is null until UpdateData has finished for the first time.
  const Shared::PathDescription* _path = nullptr;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
};

struct GlobalMapLocationInfoUIComponent : ViewComponent {
  Ref<Engine::Localize> TitleLocalize, DescriptionLocalize;
  Ref<Engine::Text> PowerScoreText;
  Ref<Engine::Button> GoToLocationButton, CloseButton;
  Ref<Engine::Image> LocationImage;
  // The first of these gets the number of the GlobalMapLandingViewState, and the last one gets
  // Difficulty. The two between them only get 0 or 1: the badge gets 1 for AvailableNew, the
  // availability group for Locked.
  Ref<DataBinding::StateElementBase> DescriptionState, NewLocationBadge, AvailabilityStateGroup, DifficultyStateGroup;

  static void DeclareFields(Framework::Fields<GlobalMapLocationInfoUIComponent> fields);
};

class GlobalMapLocationInfoView
    : public ActivationView<GlobalMapLocationInfoViewModel, GlobalMapLocationInfoUIComponent> {
 public:
  using ActivationView::ActivationView;

 private:
  void BindViewModel() override;
};

struct GlobalMapLocationInfoViewFactory
    : ViewFactory<GlobalMapLocationInfoUIComponent, GlobalMapLocationInfoViewModel, GlobalMapLocationInfoView> {};

}  // namespace Zendrik::Game
