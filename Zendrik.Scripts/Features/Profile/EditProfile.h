#pragma once

#include "Engine/Interface/InputField.h"
#include "Zendrik.Scripts/Features/Profile/AvatarItems.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

namespace Engine {
class Localize;
}
namespace Zendrik::Shared {
class ProfanityValidator;
}

// Where the player picks a name and a picture. Others open it through the EditProfileWindowProvider.
namespace Zendrik::Game {

class CommandManagerModel;
class GameStateMachineModel;

class EditProfileViewModel : public BackButtonViewModel<> {
 public:
  EditProfileViewModel(IUIFeedbackContext& feedback, Shared::IUser& user, const Shared::ProfanityValidator& profanity,
                       CommandManagerModel& commands, GameStateMachineModel& states, FacebookSocialFacade& social,
                       const SocialServiceData& socialData);

  // As it stands in the field, where it may end in a blank.
  Property<std::string> Nickname;
  Property<std::string> DescriptionKey;
  Property<bool> NotValidNicknameState;
  FacebookAvatarItemViewModel FacebookAvatar;
  std::vector<std::unique_ptr<AvatarItemViewModel>> Avatars;

  Awaiter<> Activate() override;
  void TryUpdateNicknameFromInput(const std::string& text);
  void AcceptChanges();

 private:
  bool ValidateNickname();
  void UpdateSelection(std::string avatarId);

  Shared::IUser& _user;
  const Shared::ProfanityValidator& _profanityValidator;
  CommandManagerModel& _commands;
  std::vector<AvatarItemViewModel*> _entries;  // the social one first
  std::string _chosenAvatar;
};

struct EditProfileUIComponent : ViewComponent {
  Ref<Engine::Button> AcceptButton;
  std::vector<Ref<Engine::Button>> CloseButtons;
  Ref<Engine::InputField> InputField;
  Ref<Engine::Object> AvatarsRoot, AvatarTemplate;
  Ref<FacebookAvatarItemUIComponent> FacebookAvatarItem;
  Ref<Engine::Localize> DescriptionText;
  Ref<DataBinding::StateElementBase> DescriptionState;

  static void DeclareFields(Framework::Fields<EditProfileUIComponent> fields);
};

class EditProfileView : public ActivationView<EditProfileViewModel, EditProfileUIComponent>, Engine::IInputValidator {
 public:
  using ActivationView::ActivationView;

 private:
  void BindViewModel() override;
  void UnbindViewModel() override;
  char32_t Validate(std::string_view text, std::size_t charIndex, char32_t added) override;
};

struct EditProfileFactory : ViewFactory<EditProfileUIComponent, EditProfileViewModel, EditProfileView> {};

// A service of the session.
class EditProfileWindowProvider : public Service {
 public:
  EditProfileWindowProvider(EditProfileFactory& factory, EditProfileViewModel& viewModel)
      : _viewModel(viewModel), _popup(factory, viewModel) {}

  // True while the window is open.
  const Property<bool>& State() const { return _viewModel.IsShown(); }
  void Show() { Forget(LoadAndShow()); }
  void Hide() { _viewModel.Close(); }

 private:
  Awaiter<> LoadAndShow() { (co_await _popup.CreatePopUp())->Open(); }

  EditProfileViewModel& _viewModel;
  SingletonPopUpNViewModelLifeCycleFacade<EditProfileFactory> _popup;
};

}  // namespace Zendrik::Game
