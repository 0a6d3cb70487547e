#pragma once

#include <list>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

namespace Zendrik::Shared {
class IUser;
}

// The screen on which a new player chooses how their character looks. Each choice is an action, which changes the
// player's state at once.
namespace Zendrik::Game {

class AnalyticsModel;
class AvatarsService;
struct CharacterStyleViewDescription;
class EditProfileWindowProvider;
struct StyleData;
class ZendrikStateMachine;

struct CustomizeSlotModel : ModelAsset {
  BooleanReactivePropertyAsset CanClickNext, CanClickPrev;
  ColorReactivePropertyAsset IconColor;
  SpriteReactivePropertyAsset Icon;
  VoidCommandAsset Next, Prev;

  using Self = CustomizeSlotModel;
  static constexpr Members<&Self::CanClickNext, &Self::CanClickPrev, &Self::IconColor, &Self::Icon, &Self::Next,
                           &Self::Prev>
      DeclareFields{};
};

// A row with two arrows, by which the player chooses, for example, a colour of the hair.
class CustomizeSlotViewModel : public ChildMultipleViewModel<CustomizeSlotModel> {
 public:
  CustomizeSlotViewModel(const UIBindingBrainPropertyAsset& view, Shared::IUser& user,
                         std::span<const std::string_view> actions);

  // Raised each time that the player has chosen something.
  Framework::Event<> CustomizeActionTrigger;

  // If `hasChoice` is false, the player can't press the arrows.
  void SetupCurrentIndex(std::size_t index, bool hasChoice = true);
  // These let the row show its choices as colours or as pictures.
  void EnableChangeColor(const std::vector<Engine::Color>& colors);
  void EnableChangeSprite(const std::vector<StyleData>& styles);
  // Gives the character what the player has chosen in this row, such as a colour of the hair.
  void DoCurrentAction();

 private:
  void Next();
  void Prev();
  void ShowChoice();
  std::optional<std::size_t> FindChoice(int step) const;

  Shared::IUser& _user;
  const std::vector<std::string_view> _actions;
  std::size_t _current = 0;
  std::vector<Engine::Color> _colors;
  std::vector<Ref<Engine::Sprite>> _sprites;
  Subscription _next = Model().Next.Listen(On<&CustomizeSlotViewModel::Next>(this));
  Subscription _prev = Model().Prev.Listen(On<&CustomizeSlotViewModel::Prev>(this));
};

struct CustomizeScreenModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, IsMaleGender;
  StringReactivePropertyAsset NickName;
  SpriteReactivePropertyAsset AvatarSprite;
  UIBindingBrainPropertyAsset BeardStyleSlot, SkinColorSlot, HairColorSlot, HairStyleSlot;
  VoidCommandAsset ChangeGender, Close, EditProfile;

  using Self = CustomizeScreenModel;
  static constexpr Members<&Self::IsActive, &Self::IsMaleGender, &Self::NickName, &Self::AvatarSprite,
                           &Self::BeardStyleSlot, &Self::SkinColorSlot, &Self::HairColorSlot, &Self::HairStyleSlot,
                           &Self::ChangeGender, &Self::Close, &Self::EditProfile>
      DeclareFields{};
};

class CustomizeScreenViewModel final : public SingletonViewModel<CustomizeScreenModel> {
 public:
  CustomizeScreenViewModel(Shared::IUser& user, AvatarsService& avatars, EditProfileWindowProvider& editProfile,
                           ZendrikStateMachine& stateMachine, AnalyticsModel& analytics);

  // Returns true from Show until Hide, even if the view can't be loaded.
  bool IsShown() const { return _isShown; }

  // The game changes to the CharacterCustomizationState, which shows the character behind the screen.
  void Show(Completion completion = {}) override;
  void Hide(Completion completion = {}) override;
  void Dispose() override;

 private:
  bool ReleaseInstanceOnHide() const override { return true; }
  bool HideOnBackButton() const override { return false; }
  void HandleInstanceCreation() override;
  Awaiter<> LoadStyles();
  void FollowProfile();
  Awaiter<> LoadAvatar();
  void ShowChoices();
  void ChangeGender();

  Shared::IUser& _user;
  AvatarsService& _avatars;
  EditProfileWindowProvider& _editProfileWindowProvider;
  ZendrikStateMachine& _stateMachine;
  AnalyticsModel& _analytics;
  CustomizeSlotViewModel _beardStyle, _hairColor, _hairStyle, _skinColor;
  Ref<CharacterStyleViewDescription> _styles;
  std::shared_ptr<Engine::Sprite> _avatar;  // the picture that is shown
  std::list<Shared::SharedDataObserver> _observers;
  int _totalCustomizeActionCount = 0;
  bool _isShown = false;
};

}  // namespace Zendrik::Game
