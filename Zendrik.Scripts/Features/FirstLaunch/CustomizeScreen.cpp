#include "Zendrik.Scripts/Features/FirstLaunch/CustomizeScreen.h"

#include <fmt/format.h>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarsService.h"
#include "Zendrik.Scripts/Features/Profile/EditProfile.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Characters/CharacterViewDescriptions.h"

namespace Zendrik::Game {
namespace {

const Services<CustomizeScreenViewModel> services;

std::vector<std::string> WithNumbered(std::vector<std::string> actions, const std::string& name, int first, int last) {
  for (int number = first; number <= last; ++number) actions.push_back(name + std::to_string(number));
  return actions;
}

}  // namespace

CustomizeSlotViewModel::CustomizeSlotViewModel(const UIBindingBrainPropertyAsset& view, Shared::IUser& user,
                                               std::vector<std::string> actions)
    : ChildMultipleViewModel(view), _user(user), _actions(std::move(actions)) {
  Model().IconColor.SetValue(Engine::Color{1, 1, 1, 1});
}

void CustomizeSlotViewModel::SetupCurrentIndex(std::size_t index, bool hasChoice) {
  _current = index;
  Model().CanClickNext.SetValue(hasChoice && index + 1 < _actions.size());
  Model().CanClickPrev.SetValue(hasChoice && index > 0);
  ShowChoice();
}

void CustomizeSlotViewModel::EnableChangeColor(const std::vector<Engine::Color>& colors) {
  _colors = colors;
  for (Engine::Color& color : _colors) color.A = 1;
  ShowChoice();
}

void CustomizeSlotViewModel::EnableChangeSprite(const std::vector<StyleData>& styles) {
  _sprites.clear();
  for (const StyleData& style : styles) _sprites.push_back(style.Icon);
  ShowChoice();
}

void CustomizeSlotViewModel::ShowChoice() {
  if (_current < _colors.size()) Model().IconColor.SetValue(_colors[_current]);
  if (_current < _sprites.size()) Model().Icon.SetValue(_sprites[_current]);
}

void CustomizeSlotViewModel::DoCurrentAction() {
  _user.Metadata().Actions.Get(_actions.at(_current)).Make(_user);
  CustomizeActionTrigger.Raise();
}

void CustomizeSlotViewModel::Next() {
  if (!Model().CanClickNext.Value()) return;
  SetupCurrentIndex(_current + 1);
  DoCurrentAction();
}

void CustomizeSlotViewModel::Prev() {
  if (!Model().CanClickPrev.Value()) return;
  SetupCurrentIndex(_current - 1);
  DoCurrentAction();
}

CustomizeScreenViewModel::CustomizeScreenViewModel(Shared::IUser& user, AvatarsService& avatars,
                                                   EditProfileWindowProvider& editProfile,
                                                   ZendrikStateMachine& stateMachine, AnalyticsModel& analytics)
    : _user(user),
      _avatars(avatars),
      _editProfileWindowProvider(editProfile),
      _stateMachine(stateMachine),
      _analytics(analytics),
      _beardStyle(Model().BeardStyleSlot, user, WithNumbered({"shave_beard"}, "change_beard_style_", 1, 7)),
      _hairColor(Model().HairColorSlot, user,
                 {"change_hair_color_dark", "change_hair_color_blonde", "change_hair_color_dark_blond",
                  "change_hair_color_light_brown", "change_hair_color_red", "change_hair_color_grey"}),
      _hairStyle(Model().HairStyleSlot, user, WithNumbered({}, "change_hair_style_", 0, 11)),
      _skinColor(Model().SkinColorSlot, user,
                 {"change_skin_color_white", "change_skin_color_grey", "change_skin_color_brown"}) {
  Model().NickName.SetValue(fmt::format("New Player {0}", user.PublicId().Value()));
}

void CustomizeScreenViewModel::Show(Completion completion) {
  _isShown = true;
  if (!_stateMachine.StateMachineModel().IsIn<CharacterCustomizationState>()) {
    _stateMachine.SwitchToCharacterCustomization();
  }
  SingletonViewModel::Show([this, completion = std::move(completion)] {
    if (completion) completion();
    FollowProfile();
  });
}

void CustomizeScreenViewModel::Hide(Completion completion) {
  const bool wasShown = std::exchange(_isShown, false);
  SingletonViewModel::Hide([this, wasShown, completion = std::move(completion)] {
    if (completion) completion();
    if (wasShown) _beardStyle.DoCurrentAction();
  });
}

void CustomizeScreenViewModel::Dispose() {
  _isShown = false;
  _observers.clear();
  if (_styles) ViewDescriptionManager::Release(std::exchange(_styles, {}));
  SingletonViewModel::Dispose();
}

void CustomizeScreenViewModel::HandleInstanceCreation() {
  OnCommand(Model().Close, [this] { Close(); });
  OnCommand(Model().ChangeGender, [this] { ChangeGender(); });
  OnCommand(Model().EditProfile, [this] {
    if (_isShown) _editProfileWindowProvider.Show();
  });
  for (CustomizeSlotViewModel* row : {&_beardStyle, &_hairColor, &_hairStyle, &_skinColor}) {
    Listen(row->CustomizeActionTrigger, [this] {
      if (_totalCustomizeActionCount++ == 0) _analytics.SendTutorialSkinChange();
    });
  }
  ShowChoices();
  if (!_styles) StartTask(LoadStyles());
}

void CustomizeScreenViewModel::FollowProfile() {
  const auto showName = [this] { Model().NickName.SetValue(_user.Name().Value().value_or("")); };
  const auto showAvatar = [this] { StartTask(LoadAvatar()); };
  _observers.clear();
  _observers.emplace_back(_user.Name(), showName);
  _observers.emplace_back(_user.Avatar(), showAvatar);
  showName();
  showAvatar();
}

Awaiter<> CustomizeScreenViewModel::LoadStyles() {
  _styles = co_await ViewDescriptionManager::GetViewDescription<CharacterStyleViewDescription>(
      CharacterStyleViewDescription::ViewDescriptionId);
  ShowChoices();
}

Awaiter<> CustomizeScreenViewModel::LoadAvatar() {
  const std::string id = _user.Avatar().Value().value_or("");
  const LoadedAvatar loaded = co_await _avatars.Load(id);
  if (loaded.IsRight() && _user.Avatar().Value() == id) Model().AvatarSprite.SetValue(loaded.AsRight());
}

void CustomizeScreenViewModel::ShowChoices() {
  const Shared::CharacterCustomizeData& look = _user.Customization();
  const bool isMale = look.GetGender() == Shared::GenderType::Male;
  Model().IsMaleGender.SetValue(isMale);
  _beardStyle.SetupCurrentIndex(look.BeardStyleIndex(), isMale);
  _hairColor.SetupCurrentIndex(look.HairColorIndex.Value());
  _hairStyle.SetupCurrentIndex(look.HairStyleIndex());
  _skinColor.SetupCurrentIndex(look.SkinColorIndex.Value());
  if (!_styles) return;
  _beardStyle.EnableChangeSprite(_styles->BeardStyleData);
  _hairColor.EnableChangeColor(_styles->HaircutColorsUI);
  _hairStyle.EnableChangeSprite(isMale ? _styles->MaleHairStyleData : _styles->FemaleHairStyleData);
  _skinColor.EnableChangeColor(_styles->SkinColorsUI);
}

void CustomizeScreenViewModel::ChangeGender() {
  _user.Metadata().Actions.Get("change_gender").Make(_user);
  ShowChoices();
  for (CustomizeSlotViewModel* row : {&_beardStyle, &_hairColor, &_hairStyle}) row->DoCurrentAction();
}

}  // namespace Zendrik::Game
