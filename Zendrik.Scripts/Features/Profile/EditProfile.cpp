#include "Zendrik.Scripts/Features/Profile/EditProfile.h"

#include "Engine/Interface/Button.h"
#include "Engine/Log/Logger.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Framework/Text/Utf8.h"
#include "Orvane.Local.Shared/Avatars/DefaultAvatars.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Names/EmojisValidator.h"
#include "Orvane.Local.Shared/Names/NicknameValidator.h"
#include "Orvane.Local.Shared/Names/ProfanityValidator.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/TextChecks.h"
#include "Zendrik.Scripts/Features/Hud/MenuTargets.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

namespace Nicknames = Shared::NicknameValidator;

struct ProfileMenuTarget : MenuTarget {
  explicit ProfileMenuTarget(EditProfileWindowProvider& window) : MenuTarget("Profile"), Window(window) {}
  void Open() override { Window.Show(); }

  EditProfileWindowProvider& Window;
};

const Register<EditProfileUIComponent> classes;
const Services<EditProfileViewModel, EditProfileFactory, EditProfileWindowProvider, ProfileMenuTarget> services;

// The social network gives the same picture a new address from time to time, which differs only from "ext" on:
// "https://host/1.jpg?ext=17" gives "https://host/1.jpg?".
std::string_view WithoutExpiry(std::string_view avatarId) {
  const auto lower = [](unsigned char letter) { return std::tolower(letter); };
  return {avatarId.begin(), std::ranges::search(avatarId, std::string_view("ext"), {}, lower).begin()};
}

}  // namespace

EditProfileViewModel::EditProfileViewModel(IUIFeedbackContext& feedback, Shared::IUser& user,
                                           const Shared::ProfanityValidator& profanity, CommandManagerModel& commands,
                                           GameStateMachineModel& states, FacebookSocialFacade& social,
                                           const SocialServiceData& socialData)
    : BackButtonViewModel(feedback),
      FacebookAvatar(user, social, socialData),
      _user(user),
      _profanityValidator(profanity),
      _commands(commands),
      _entries{&FacebookAvatar},
      _acceptedName(user.Name().Value()),
      _acceptedAvatar(user.Avatar().Value()) {
  for (const std::string_view id : Shared::DefaultAvatars) {
    _entries.push_back(Avatars.emplace_back(std::make_unique<AvatarItemViewModel>(std::string(id))).get());
  }
  for (AvatarItemViewModel* entry : _entries) {
    Listen(entry->SelectionChanged, [this, entry] { UpdateSelection(entry->AvatarId.Value()); });
  }
  // The address of the picture at the social network is loaded later.
  Listen(FacebookAvatar.AvatarId.Changed, [this](const auto&, const auto&) { UpdateSelection(_chosenAvatar); });

  const auto closeElsewhere = [this](IState*, IState& next) {
    const bool canStayOpen = next.Is<PathState>() || next.Is<CharacterCustomizationState>();
    if (!canStayOpen) Close();
  };
  Listen(states.OnGameStateChange, closeElsewhere);
}

Awaiter<> EditProfileViewModel::Activate() {
  TryUpdateNicknameFromInput(_user.Name().Value().value_or(""));
  UpdateSelection(_user.Avatar().Value().value_or(""));
  FacebookAvatar.Open();
  return BackButtonViewModel::Activate();
}

void EditProfileViewModel::TryUpdateNicknameFromInput(const std::string& text) {
  std::string name = Nicknames::SanitizeNickname(text);
  // SanitizeNickname also removes a space at the end, after which the player may want to write another word.
  if (!name.empty() && text.ends_with(' ')) name += ' ';
  // The input field still shows what the player has typed, and is only corrected when Changed is raised.
  Nickname.SetValueWithCallChanged(name);
  ValidateNickname();
}

bool EditProfileViewModel::ValidateNickname() {
  const std::string name = Nicknames::TrimSpaces(Nickname.Value());
  const bool isLongEnough = Nicknames::IsMinNameLengthValid(name);
  const bool isValid = isLongEnough && Nicknames::IsNicknameRegexValid(name) && _profanityValidator.IsValid(name) &&
                       Shared::EmojisValidator::IsValid(name);
  if (isValid) {
    DescriptionKey.SetValue("username_limit");
  } else if (isLongEnough) {
    DescriptionKey.SetValue("customization_invalid_name");
  } else {
    DescriptionKey.SetValue("customization_minimum_symbols_name");
  }
  NotValidNicknameState.SetValue(!isValid);
  return isValid;
}

// The id of a picture from the social network is its address, whose end changes from time to time, so only the rest is
// compared.
void EditProfileViewModel::UpdateSelection(std::string avatarId) {
  _chosenAvatar = std::move(avatarId);
  for (AvatarItemViewModel* entry : _entries) {
    const std::string& id = entry->AvatarId.Value();
    entry->Selected.SetValue(!id.empty() && WithoutExpiry(id) == WithoutExpiry(_chosenAvatar));
  }
}

void EditProfileViewModel::AcceptChanges() {
  const std::string name = Nicknames::TrimSpaces(Nickname.Value());
  if (!ValidateNickname()) {
    Engine::Logger::LogWarning("Failed to change nickname newName=" + name + ".");
    return;
  }
  _storing.Start(Store<Shared::SetUserNameRequest>(name, _user.Name(), _acceptedName));

  const auto chosen = std::ranges::find_if(_entries, [](const auto* entry) { return entry->Selected.Value(); });
  const bool isPictureChosen = chosen != _entries.end();
  if (!isPictureChosen) return;  // the window stays open, and the player can still choose a picture
  StoreAvatar((*chosen)->AvatarId.Value());
  Close();
}

void EditProfileViewModel::StoreAvatar(const std::string& id) {
  constexpr std::size_t longestAvatarId = 256;
  if (Framework::Utf16Length(id) > longestAvatarId) return;  // the server wouldn't accept it
  _storing.Start(Store<Shared::SetUserAvatarRequest>(id, _user.Avatar(), _acceptedAvatar));
}

// Shows the new name or picture at once. If the server refuses it, the last one that it has accepted comes back, unless
// the player has chosen yet another one meanwhile.
template <class TRequest>
Awaiter<> EditProfileViewModel::Store(std::string value, Framework::Replication::StringData& shown,
                                      std::optional<std::string>& accepted) {
  const CommandModel command = _commands.Send<TRequest>(value);
  shown.SetValue(value);
  const Framework::Reply reply = co_await command;
  if (Replies::HasRun(reply)) {
    accepted = value;
  } else if (shown.Value() == value) {
    shown.SetValue(accepted);
  }
}

void EditProfileUIComponent::DeclareFields(Framework::Fields<EditProfileUIComponent> fields) {
  using Self = EditProfileUIComponent;
  Members<&Self::AcceptButton, &Self::CloseButtons, &Self::InputField, &Self::AvatarsRoot, &Self::AvatarTemplate,
          &Self::FacebookAvatarItem, &Self::DescriptionText, &Self::DescriptionState>()(fields);
}

void EditProfileView::BindViewModel() {
  const EditProfileUIComponent& window = Instance();
  AddView<FacebookAvatarItemView>(ViewModel().FacebookAvatar, *window.FacebookAvatarItem);
  for (const auto& avatar : ViewModel().Avatars) {
    Engine::Object& item = window.AvatarsRoot->AddChild(window.AvatarTemplate->Clone());
    item.SetName(avatar->AvatarId.Value());
    AddView<AvatarItemView>(*avatar, *item.Find<AvatarItemUIComponent>());
  }

  window.InputField->CharacterLimit = 15;
  window.InputField->AddValidator(*this);  // from now on, Validate is called for each character that the player types
  Follow(ViewModel().Nickname, [this](const std::string& name) { Instance().InputField->SetText(name); });
  Keep(window.InputField->Changed.Listen(On<&EditProfileViewModel::TryUpdateNicknameFromInput>(&ViewModel())));
  Follow(ViewModel().DescriptionKey, [this](const std::string& term) { Instance().DescriptionText->SetTerm(term); });
  Follow(ViewModel().NotValidNicknameState, [this](bool isInvalid) {
    Instance().AcceptButton->SetInteractable(!isInvalid);
    Instance().DescriptionState->SetState(isInvalid ? 1 : 0);
  });
  OnClick(window.AcceptButton, [this] { ViewModel().AcceptChanges(); });
  for (const Ref<Engine::Button>& button : window.CloseButtons) OnClick(button, [this] { ViewModel().Close(); });
}

void EditProfileView::UnbindViewModel() {
  if (Root()) Instance().InputField->RemoveValidator(*this);
}

// Called for each character that the player types. Returns the character, or '*' if the font doesn't have it.
char32_t EditProfileView::Validate(std::string_view, std::size_t, char32_t added) {
  return TextBeautifyHelper::Beautify(Instance().InputField->Font(), added);
}

}  // namespace Zendrik::Game
