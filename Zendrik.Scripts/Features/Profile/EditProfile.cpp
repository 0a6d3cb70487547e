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

// The address of a social picture changes, from its "ext" on, while the picture stays the same.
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
      _entries{&FacebookAvatar} {
  for (const std::string_view id : Shared::DefaultAvatars) {
    _entries.push_back(Avatars.emplace_back(std::make_unique<AvatarItemViewModel>(std::string(id))).get());
  }
  for (AvatarItemViewModel* entry : _entries) {
    Listen(entry->SelectionChanged, [this, entry] { UpdateSelection(entry->AvatarId.Value()); });
  }
  Listen(FacebookAvatar.AvatarId.Changed, [this](const auto&, const auto&) { UpdateSelection(_chosenAvatar); });
  Listen(states.OnGameStateChange, [this](IState*, IState& next) {
    if (!next.Is<PathState>() && !next.Is<CharacterCustomizationState>()) Close();
  });
}

Awaiter<> EditProfileViewModel::Activate() {
  TryUpdateNicknameFromInput(_user.Name().Value().value_or(""));
  UpdateSelection(_user.Avatar().Value().value_or(""));
  FacebookAvatar.Open();
  return BackButtonViewModel::Activate();
}

void EditProfileViewModel::TryUpdateNicknameFromInput(const std::string& text) {
  const std::string name = Nicknames::SanitizeNickname(text);
  // Another word may follow.
  Nickname.SetValueWithCallChanged(!name.empty() && text.ends_with(' ') ? name + ' ' : name);
  ValidateNickname();
}

bool EditProfileViewModel::ValidateNickname() {
  const std::string name = Nicknames::TrimSpaces(Nickname.Value());
  const bool isLongEnough = Nicknames::IsMinNameLengthValid(name);
  const bool isValid = isLongEnough && Nicknames::IsNicknameRegexValid(name) && _profanityValidator.IsValid(name) &&
                       Shared::EmojisValidator::IsValid(name);
  DescriptionKey.SetValue(isValid        ? "username_limit"
                          : isLongEnough ? "customization_invalid_name"
                                         : "customization_minimum_symbols_name");
  NotValidNicknameState.SetValue(!isValid);
  return isValid;
}

void EditProfileViewModel::UpdateSelection(std::string avatarId) {
  _chosenAvatar = std::move(avatarId);
  for (AvatarItemViewModel* entry : _entries) {
    const std::string& id = entry->AvatarId.Value();
    entry->Selected.SetValue(!id.empty() && WithoutExpiry(id) == WithoutExpiry(_chosenAvatar));
  }
}

void EditProfileViewModel::AcceptChanges() {
  constexpr std::size_t longestAvatarId = 256;
  const std::string name = Nicknames::TrimSpaces(Nickname.Value());
  if (!ValidateNickname()) return Engine::Logger::LogWarning("Failed to change nickname newName=" + name + ".");
  _commands.Send<Shared::SetUserNameRequest>(name);
  _user.Name().SetValue(name);

  const auto chosen = std::ranges::find_if(_entries, [](const auto* entry) { return entry->Selected.Value(); });
  if (chosen == _entries.end()) return;
  if (const std::string& id = (*chosen)->AvatarId.Value(); Framework::Utf16Length(id) <= longestAvatarId) {
    _commands.Send<Shared::SetUserAvatarRequest>(id);
    _user.Avatar().SetValue(id);
  }
  Close();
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
  window.InputField->AddValidator(*this);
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

char32_t EditProfileView::Validate(std::string_view, std::size_t, char32_t added) {
  return TextBeautifyHelper::Beautify(Instance().InputField->Font(), added);
}

}  // namespace Zendrik::Game
