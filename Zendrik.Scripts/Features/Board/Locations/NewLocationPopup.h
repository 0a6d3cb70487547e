#pragma once

#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Board/Locations/NewLocationModel.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

namespace Engine {
class Localize;
}

// The popup that asks whether the player wants to go to the new location or to stay.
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

  // The popup doesn't open by itself again until the player has fought the next boss or has started the game again.
  void Stay();
  // The popup stays open until the old board is unloaded.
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
