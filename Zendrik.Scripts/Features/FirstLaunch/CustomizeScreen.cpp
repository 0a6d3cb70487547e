#include "Zendrik.Scripts/Features/FirstLaunch/CustomizeScreen.h"

#include <fmt/format.h>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Descriptions/Consts.h"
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

namespace Actions = Shared::Consts::Actions;

const Services<CustomizeScreenViewModel> services;

}  // namespace

CustomizeSlotViewModel::CustomizeSlotViewModel(const UIBindingBrainPropertyAsset& view, Shared::IUser& user,
                                               std::span<const std::string_view> actions)
    : ChildMultipleViewModel(view), _user(user), _actions(actions.begin(), actions.end()) {
  Model().IconColor.SetValue(Engine::Color{1, 1, 1, 1});
}

void CustomizeSlotViewModel::SetupCurrentIndex(std::size_t index, bool hasChoice) {
  _current = index;
  Model().CanClickNext.SetValue(hasChoice && FindChoice(/*step=*/1));
  Model().CanClickPrev.SetValue(hasChoice && FindChoice(/*step=*/-1));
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
  const Shared::ActionDescription* const action = _user.Metadata().Actions.TryGet(_actions.at(_current));
  if (action) action->Make(_user);
  CustomizeActionTrigger.Raise();
}

// Returns the next choice (`step` is 1) or the previous one (-1). Leaves out those that the configuration doesn't have.
std::optional<std::size_t> CustomizeSlotViewModel::FindChoice(int step) const {
  for (int i = static_cast<int>(_current) + step; i >= 0 && i < std::ssize(_actions); i += step) {
    if (_user.Metadata().Actions.TryGet(_actions[i])) return i;
  }
  return std::nullopt;
}

void CustomizeSlotViewModel::Next() {
  if (!Model().CanClickNext.Value()) return;
  SetupCurrentIndex(FindChoice(/*step=*/1).value());
  DoCurrentAction();
}

void CustomizeSlotViewModel::Prev() {
  if (!Model().CanClickPrev.Value()) return;
  SetupCurrentIndex(FindChoice(/*step=*/-1).value());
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
      _beardStyle(Model().BeardStyleSlot, user, Actions::CHANGE_BEARD_STYLE),
      _hairColor(Model().HairColorSlot, user, Actions::CHANGE_HAIR_COLOR),
      _hairStyle(Model().HairStyleSlot, user, Actions::CHANGE_HAIR_STYLE),
      _skinColor(Model().SkinColorSlot, user, Actions::CHANGE_SKIN_COLOR) {
  // The screen shows this name while it opens.
  Model().NickName.SetValue(fmt::format("New Player {0}", user.PublicId().Value()));
}

void CustomizeScreenViewModel::Show(Completion completion) {
  _isShown = true;
  if (!_stateMachine.StateMachineModel().IsIn<CharacterCustomizationState>()) {
    _stateMachine.SwitchToCharacterCustomization();
  }
  SingletonViewModel::Show([this, completion = std::move(completion)] {
    if (completion) completion();
    FollowProfile();  // shows the player's name and picture; until now, the screen says "New Player"
  });
}

void CustomizeScreenViewModel::Hide(Completion completion) {
  const bool wasShown = std::exchange(_isShown, false);
  SingletonViewModel::Hide([this, wasShown, completion = std::move(completion)] {
    if (completion) completion();
    // Choose the present beard once more, which changes nothing. So the server and the analytics hear of at least one
    // choice, even from players who have kept the look that they were given. In the data, women have a beard too.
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
    if (_isShown) _editProfileWindowProvider.Show();  // not while the screen is closing
  });
  for (CustomizeSlotViewModel* row : {&_beardStyle, &_hairColor, &_hairStyle, &_skinColor}) {
    Listen(row->CustomizeActionTrigger, [this] {
      // This screen only opens at the first start of the game, which belongs to the tutorial in the analytics.
      if (_totalCustomizeActionCount == 0) _analytics.SendTutorialSkinChange();
      ++_totalCustomizeActionCount;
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
  const bool isStillChosen = _user.Avatar().Value() == id;  // the player may have chosen another picture meanwhile
  if (loaded.IsLeft() || !isStillChosen) co_return;
  _avatar = loaded.AsRight();
  Model().AvatarSprite.SetValue(_avatar.get());
}

void CustomizeScreenViewModel::ShowChoices() {
  const Shared::CharacterCustomizeData& look = _user.Customization();
  const bool isMale = look.GetGender() == Shared::GenderType::Male;
  Model().IsMaleGender.SetValue(isMale);
  _beardStyle.SetupCurrentIndex(look.BeardStyleIndex(), /*hasChoice=*/isMale);
  _hairColor.SetupCurrentIndex(look.HairColorIndex.Value());
  _hairStyle.SetupCurrentIndex(look.HairStyleIndex());
  _skinColor.SetupCurrentIndex(look.SkinColorIndex.Value());

  // The pictures and colours of the choices may still be loading.
  if (!_styles) return;
  _beardStyle.EnableChangeSprite(_styles->BeardStyleData);
  _hairColor.EnableChangeColor(_styles->HaircutColorsUI);
  _hairStyle.EnableChangeSprite(isMale ? _styles->MaleHairStyleData : _styles->FemaleHairStyleData);
  _skinColor.EnableChangeColor(_styles->SkinColorsUI);
}

void CustomizeScreenViewModel::ChangeGender() {
  _user.Metadata().Actions.Get(Actions::CHANGE_GENDER).Make(_user);
  ShowChoices();
  // Give the character what the rows now show for the new gender.
  for (CustomizeSlotViewModel* row : {&_beardStyle, &_hairColor, &_hairStyle}) row->DoCurrentAction();
}

}  // namespace Zendrik::Game
