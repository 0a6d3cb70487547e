#pragma once

#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Board/Locations/NewLocationModel.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

namespace Engine {
class Localize;
}

// Asks whether the player goes to the new location, or stays.
namespace Zendrik::Game {

class AnalyticsModel;
struct ChangePathModel;
class UIManager;

class NewLocationPopupViewModel : public BlockerViewModel<NewLocationModel&> {
 public:
  NewLocationPopupViewModel(NewLocationModel& location, IUIFeedbackContext& feedback, Shared::IUser& user,
                            ChangePathModel& changePath, UIManager& hud, AnalyticsModel& analytics)
      : BlockerViewModel(location, feedback), _user(user), _changePath(changePath), _hud(hud), _analytics(analytics) {}

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

  // It does not come up by itself again before the next boss.
  void Stay();
  // It stays open, and goes with the old board.
  void GoToNewLocation();

 private:
  Shared::IUser& _user;
  ChangePathModel& _changePath;
  UIManager& _hud;
  AnalyticsModel& _analytics;
};

struct NewLocationPopupViewComponent : ViewComponent {
  std::vector<Ref<Engine::Button>> CloseButtons;
  Ref<Engine::Button> GoToNewLocationButton;
  Ref<Engine::Image> LocationImage;
  Ref<Engine::Localize> LocationNameText;

  static void DeclareFields(Framework::Fields<NewLocationPopupViewComponent> fields);
};

class NewLocationPopupView : public ActivationView<NewLocationPopupViewModel, NewLocationPopupViewComponent> {
 public:
  using ActivationView::ActivationView;

 private:
  void BindViewModel() override;
};

struct NewLocationPopupViewFactory
    : ViewFactory<NewLocationPopupViewComponent, NewLocationPopupViewModel, NewLocationPopupView> {};

}  // namespace Zendrik::Game
