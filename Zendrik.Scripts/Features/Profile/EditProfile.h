#pragma once

#include "Engine/Interface/InputField.h"
#include "Orvane.Framework/Replication/PrimitiveData.h"
#include "Zendrik.Scripts/Features/Profile/AvatarItems.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

namespace Engine {
class Localize;
}
namespace Zendrik::Shared {
class ProfanityValidator;
}

// The window in which the player chooses a name and a picture. Use the EditProfileWindowProvider to open it.
namespace Zendrik::Game {

class CommandManagerModel;
class GameStateMachineModel;

class EditProfileViewModel : public BackButtonViewModel<> {
 public:
  EditProfileViewModel(IUIFeedbackContext& feedback, Shared::IUser& user, const Shared::ProfanityValidator& profanity,
                       CommandManagerModel& commands, GameStateMachineModel& states, FacebookSocialFacade& social,
                       const SocialServiceData& socialData);

  // The text in the input field. It may end in a space, because the player may go on writing.
  Property<std::string> Nickname;
  Property<std::string> DescriptionKey;  // key of the text that says what is wrong with the name
  Property<bool> NotValidNicknameState;
  FacebookAvatarItemViewModel FacebookAvatar;
  std::vector<std::unique_ptr<AvatarItemViewModel>> Avatars;

  Awaiter<> Activate() override;
  // Characters that a name can't contain are removed.
  void TryUpdateNicknameFromInput(const std::string& text);
  // Stores the name and the picture, and closes the window.
  void AcceptChanges();

 private:
  bool ValidateNickname();
  void StoreAvatar(const std::string& id);
  template <class TRequest>
  Awaiter<> Store(std::string value, Framework::Replication::StringData& shown, std::optional<std::string>& accepted);
  void UpdateSelection(std::string avatarId);

  Shared::IUser& _user;
  const Shared::ProfanityValidator& _profanityValidator;
  CommandManagerModel& _commands;
  std::vector<AvatarItemViewModel*> _entries;  // all pictures; that of the social network comes first
  std::string _chosenAvatar;
  std::optional<std::string> _acceptedName, _acceptedAvatar;  // by the server
  Framework::Tasks _storing;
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

class EditProfileWindowProvider : public Service {
 public:
  EditProfileWindowProvider(EditProfileFactory& factory, EditProfileViewModel& viewModel)
      : _viewModel(viewModel), _popup(factory, viewModel) {}

  const Property<bool>& State() const { return _viewModel.IsShown(); }
  void Show() { Forget(LoadAndShow()); }
  void Hide() { _viewModel.Close(); }

 private:
  Awaiter<> LoadAndShow() { (co_await _popup.CreatePopUp())->Open(); }

  EditProfileViewModel& _viewModel;
  SingletonPopUpNViewModelLifeCycleFacade<EditProfileFactory> _popup;
};

}  // namespace Zendrik::Game
