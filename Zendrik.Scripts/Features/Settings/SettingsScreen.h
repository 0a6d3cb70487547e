/*
 * Declares the data behind the main settings window and the view model that works on it.
 * SettingsModel holds the reactive properties that a view can show and the commands that it can
 * send. SettingsWindow sets the order of events: whenever it has created the view, it connects
 * Close and then calls Fill, and it gives the view up when the window hides.
 */
#pragma once

#include "Zendrik.Scripts/Features/Settings/SettingsWindow.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipRewardUpdater.h"

namespace Zendrik::Shared {
class SharedDataObserver;
}

namespace Zendrik::Game {

class AccountManageViewModel;
class AudioManager;
class DeviceQualitySettingModel;
class EditProfileWindowProvider;
class FacebookSocialFacade;
class GameSettings;
class GraphicSettingsViewModel;
class LanguageViewModel;
class LegacyViewModel;
class SupportChatModel;

struct SettingsModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  Int32ReactivePropertyAsset VibrationState, SoundState, MusicState, NotifyState;  // 0 is on, 1 is off
  Int32ReactivePropertyAsset FpsState;
  StringReactivePropertyAsset AvatarId, NicknameText;
  StringReactivePropertyAsset LanguageText, GraphicText;  // keys of the texts
  TooltipInstancerReactivePropertyAsset AccauntTooltip;
  BooleanReactivePropertyAsset FacebookBlocked, TutorialCompleted, FacebookAuth, FacebookButtonInteractable;
  VoidCommandAsset Close, Vibration, Sound, Music, Notify, Language, AccountManage, Legacy, Support, EditProfile,
      EditGraphic, ExecuteFacebookAction;
  Int32CommandAsset Fps;

  using Self = SettingsModel;
  // Lists each property and command declared above, so a new one has to be added in both places.
  static constexpr Members<
      &Self::IsActive, &Self::VibrationState, &Self::SoundState, &Self::MusicState, &Self::NotifyState, &Self::FpsState,
      &Self::AvatarId, &Self::NicknameText, &Self::LanguageText, &Self::GraphicText, &Self::AccauntTooltip,
      &Self::FacebookBlocked, &Self::TutorialCompleted, &Self::FacebookAuth, &Self::FacebookButtonInteractable,
      &Self::Close, &Self::Vibration, &Self::Sound, &Self::Music, &Self::Notify, &Self::Language, &Self::AccountManage,
      &Self::Legacy, &Self::Support, &Self::EditProfile, &Self::EditGraphic, &Self::ExecuteFacebookAction, &Self::Fps>
      DeclareFields;
};

// The main window of the settings.
class SettingsViewModel : public SettingsWindow<SettingsModel, BlockerSingletonViewModel<SettingsModel>> {
 public:
  SettingsViewModel(UICommander& commander, IUIFeedbackContext& feedback, Shared::IUser& user, GameSettings& settings,
                    FacebookSocialFacade& social, DeviceQualitySettingModel& quality, AudioManager& audio,
                    EditProfileWindowProvider& profile, SupportChatModel& support, LanguageViewModel& language,
                    AccountManageViewModel& account, LegacyViewModel& legal, GraphicSettingsViewModel& graphics);
  // Has to be defined where SharedDataObserver is complete: it is only declared here, and the
  // std::unique_ptr members need the full type to delete it.
  ~SettingsViewModel() override;

 private:
  // Runs anew for each view that is created, so whatever it sets up must bear being set up again.
  void Fill() override;
  void SetInstanceIsActive(bool isActive) override;
  void ConnectButtons();
  void Toggle(bool& setting);
  void UpdateViewButtons();
  void UpdateProfile();
  void UpdateLanguageText();
  void UpdateGraphicText();
  void FpsCommandHandler(const int& index);
  Awaiter<> FollowSocialNetwork();

  Shared::IUser& _user;
  GameSettings& _settings;
  FacebookSocialFacade& _social;
  DeviceQualitySettingModel& _quality;
  AudioManager& _audio;
  EditProfileWindowProvider& _profile;
  SupportChatModel& _support;
  // Held by their common base type. The constructor can convert its arguments to it only where
  // these classes are fully defined, which they aren't in this header.
  BindingViewModel &_language, &_account, &_legal, &_graphics;
  // The base classes are constructed before this member, so Model() can already be used here.
  TooltipRewardUpdater _accountTooltip{Model().AccauntTooltip};
  std::unique_ptr<Shared::SharedDataObserver> _name, _avatar;
};

}  // namespace Zendrik::Game
