#pragma once

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"
#include "Zendrik.Scripts/Interface/Views/View.h"

namespace DataBinding {
class StateElementBase;
}
namespace Zendrik::Shared {
class IUser;
}

// The pictures that the player can choose from in the profile.
namespace Zendrik::Game {

class FacebookSocialFacade;
class SocialServiceData;

struct AvatarItemViewModel : ViewModel<> {
  explicit AvatarItemViewModel(std::string avatarId) : AvatarId(std::move(avatarId)) {}

  Property<std::string> AvatarId;
  Property<bool> Selected;
  Trigger SelectionChanged;  // called when the player has chosen this picture

  void Select();  // does nothing if the picture has no id yet
};

// The player's picture at the social network. Its AvatarId is empty until the player has signed in there.
class FacebookAvatarItemViewModel : public AvatarItemViewModel {
 public:
  FacebookAvatarItemViewModel(Shared::IUser& user, FacebookSocialFacade& social, const SocialServiceData& data);

  Property<bool> Authorized, IsLoadingAvatar, Interactive;

  Awaiter<> Activate() override;
  // Returns true if the social network can be used on this device.
  bool GetFacebookAvailable() const;
  // Signs the player in at the social network, and then chooses the picture.
  Awaiter<> TryLogin();

 private:
  void UpdateInteractive();
  Awaiter<> UpdateAuthorized();

  Shared::IUser& _user;
  FacebookSocialFacade& _social;
  const SocialServiceData& _data;
  Shared::SharedDataObserver _tutorialObserver;
};

struct AvatarItemUIComponent : ViewComponent {
  Ref<Engine::Image> Avatar;
  Ref<Engine::Button> Button;
  Ref<DataBinding::StateElementBase> SelectionState;

  static void DeclareFields(Framework::Fields<AvatarItemUIComponent> fields);
};

struct FacebookAvatarItemUIComponent : AvatarItemUIComponent {
  Ref<Engine::Button> FacebookButton;
  Ref<Engine::Object> Loading, FacebookBlockTooltip;

  static void DeclareFields(Framework::Fields<FacebookAvatarItemUIComponent> fields);
};

struct AvatarItemView : View<AvatarItemViewModel, AvatarItemUIComponent> {
  using View::View;
  void BindViewModel() override;
};

struct FacebookAvatarItemView : View<FacebookAvatarItemViewModel, FacebookAvatarItemUIComponent> {
  using View::View;
  void BindViewModel() override;
};

}  // namespace Zendrik::Game
