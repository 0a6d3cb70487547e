/*
 * Lets the player pick a profile picture, either a fixed one or the one from the social network. A
 * click on a picture reaches the view model's Select, which only raises SelectionChanged, and the
 * owner of the pictures then sets Selected, which the view shows. The social picture adds a
 * sign-in step: its view model asks for the picture's address after signing in or on activation,
 * and the view swaps its buttons as Authorized changes.
 */
#include "Zendrik.Scripts/Features/Profile/AvatarItems.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Log/Logger.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"
#include "Zendrik.Scripts/Features/Social/SocialFacade.h"
#include "Zendrik.Scripts/Session/Social/SocialServiceModel.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {
namespace {

const Register<AvatarItemUIComponent, FacebookAvatarItemUIComponent> classes;

}  // namespace

void AvatarItemViewModel::Select() {
  if (!AvatarId.Value().empty()) SelectionChanged.Call();
}

// The observer is the last member, so the references that UpdateInteractive reads are set before
// it can call back.
FacebookAvatarItemViewModel::FacebookAvatarItemViewModel(Shared::IUser& user, FacebookSocialFacade& social,
                                                         const SocialServiceData& data)
    : AvatarItemViewModel(""),
      _user(user),
      _social(social),
      _data(data),
      _tutorialObserver(user.GetCounter("tutorial_end_ts"), [this] { UpdateInteractive(); }) {}

Awaiter<> FacebookAvatarItemViewModel::Activate() {
  // Not awaited, so activation doesn't wait for the address or for the shortest loading time.
  Forget(UpdateAuthorized());
  UpdateInteractive();
  return AvatarItemViewModel::Activate();
}

void FacebookAvatarItemViewModel::UpdateInteractive() {
  const bool canSignIn = GetFacebookAvailable() && IsTutorialComplete(_user);
  // A player who is already connected keeps this true even before the end of the tutorial; one who
  // isn't needs both the network and a finished tutorial.
  Interactive.SetValue(canSignIn || _social.IsConnected());
}

bool FacebookAvatarItemViewModel::GetFacebookAvailable() const {
  return _social.IsAvailable();
}

Awaiter<> FacebookAvatarItemViewModel::TryLogin() {
  const bool isSignedIn = co_await _social.LogIn();
  if (!isSignedIn) {
    Engine::Logger::LogWarning("FacebookAvatarItemViewModel: Fb auth cancelled", "facebook");
    co_return;
  }
  // Must finish before Select, which ignores an empty id. If no address arrives on the first
  // sign-in, the player is signed in but nothing is chosen.
  co_await UpdateAuthorized();
  Select();
}

Awaiter<> FacebookAvatarItemViewModel::UpdateAuthorized() {
  auto* const network = _data.TryGetComponent<FacebookComponent>(Network::SocialType::Facebook);
  Authorized.SetValue(_social.IsConnected());
  // Authorized is set before this check, so the buttons are right even if there is no component to
  // ask for a picture.
  if (!Authorized.Value() || !network) co_return;

  // The sign that the picture is loading is shown for at least half a second. Otherwise it would only flash.
  constexpr double leastSecondsOfLoading = 0.5;
  IsLoadingAvatar.SetValue(true);
  const Awaiter<> delay = Engine::Seconds(leastSecondsOfLoading);
  const FacebookComponent::Avatar address = co_await network->GetAvatarURL({});
  // If the request fails, the previous id stays, and the loading sign still goes away below.
  if (address.IsRight()) AvatarId.SetValue(address.AsRight());
  co_await delay;
  IsLoadingAvatar.SetValue(false);
}

void AvatarItemUIComponent::DeclareFields(Framework::Fields<AvatarItemUIComponent> fields) {
  using Self = AvatarItemUIComponent;
  Members<&Self::Avatar, &Self::Button, &Self::SelectionState>()(fields);
}

void FacebookAvatarItemUIComponent::DeclareFields(Framework::Fields<FacebookAvatarItemUIComponent> fields) {
  using Self = FacebookAvatarItemUIComponent;
  MembersAfter<AvatarItemUIComponent, &Self::FacebookButton, &Self::Loading, &Self::FacebookBlockTooltip>()(fields);
}

void AvatarItemView::BindViewModel() {
  Follow(ViewModel().AvatarId, [this](const std::string& id) { ShowAvatar(*Instance().Avatar, id); });
  Follow(ViewModel().Selected, [this](bool isSelected) { Instance().SelectionState->SetState(isSelected ? 1 : 0); });
  OnClick(Instance().Button, [this] { ViewModel().Select(); });
}

// FacebookButton signs the player in, and Button chooses the picture.
void FacebookAvatarItemView::BindViewModel() {
  // The plain view handles the picture, the selection and the click on Button, using the same view
  // model and component.
  AddView<AvatarItemView>(ViewModel(), Instance());
  Follow(ViewModel().Authorized, [this](bool isSignedIn) {
    Instance().FacebookButton->Owner().SetActive(!isSignedIn);
    Instance().Button->SetInteractable(isSignedIn);
  });
  Follow(ViewModel().Interactive, [this](bool canSignIn) { Instance().FacebookButton->SetInteractable(canSignIn); });
  Follow(ViewModel().IsLoadingAvatar, Instance().Loading);
  OnClick(Instance().FacebookButton, [this] { Forget(ViewModel().TryLogin()); });
  // Read once per binding, whereas the properties above are followed.
  Instance().FacebookBlockTooltip->SetActive(!ViewModel().GetFacebookAvailable());
}

}  // namespace Zendrik::Game
