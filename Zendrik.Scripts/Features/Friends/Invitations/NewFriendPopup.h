/*
 * Carries a new friend's card from the view model to the screen: the view follows Friend and
 * writes its name and avatar into the component's widgets.
 */
#pragma once

#include "Zendrik.Scripts/Features/Avatars/PlayerCard.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

// A popup that tells the player who has become a friend through the player's link.
namespace Zendrik::Game {

struct NewFriendPopupViewModel : BackButtonViewModel<> {
  using BackButtonViewModel::BackButtonViewModel;

  // Set this before Activate, or the popup may open with the previous friend's card.
  Property<PlayerCard> Friend;
};

struct NewFriendPopupUIComponent : ViewComponent {
  Ref<Engine::Text> Nickname;
  Ref<Engine::Image> Avatar;
  // Each of these closes the popup; the dice stay blocked while it is shown.
  std::vector<Ref<Engine::Button>> CloseButtons;

  static void DeclareFields(Framework::Fields<NewFriendPopupUIComponent> fields);
};

struct NewFriendPopupView : ActivationView<NewFriendPopupViewModel, NewFriendPopupUIComponent> {
  using ActivationView::ActivationView;
  void BindViewModel() override;
};

struct NewFriendPopupFactory : ViewFactory<NewFriendPopupUIComponent, NewFriendPopupViewModel, NewFriendPopupView> {};

}  // namespace Zendrik::Game
