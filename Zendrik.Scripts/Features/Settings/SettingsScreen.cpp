/*
 * Runs the main settings window: it shows the current settings, changes the simple ones itself,
 * and opens other windows for the rest. Fill connects the buttons, subscribes to changes, and then
 * writes the first values into the model. A tap on a switch goes through Toggle, which flips the
 * setting, applies the volumes, saves, and refreshes the buttons. Quality and frame rate belong to
 * DeviceQualitySettingModel, while a task looks at the social network in each frame.
 */
#include "Zendrik.Scripts/Features/Settings/SettingsScreen.h"

#include <fmt/format.h>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/Settings/GameSettings.h"
#include "Zendrik.Scripts/Features/Hud/MenuTargets.h"
#include "Zendrik.Scripts/Features/Profile/EditProfile.h"
#include "Zendrik.Scripts/Features/Settings/AccountWindows.h"
#include "Zendrik.Scripts/Features/Settings/GraphicsWindow.h"
#include "Zendrik.Scripts/Features/Settings/LanguageWindow.h"
#include "Zendrik.Scripts/Features/Settings/LegalWindow.h"
#include "Zendrik.Scripts/Features/Social/SocialFacade.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/Session/Support/SupportChatModel.h"

namespace Zendrik::Game {
namespace {

// Lets the menu open this window under the name "Settings".
struct SettingsMenuTarget : MenuTarget {
  explicit SettingsMenuTarget(SettingsViewModel& screen) : MenuTarget("Settings"), Screen(screen) {}
  void Open() override { Screen.Show(); }

  SettingsViewModel& Screen;
};

const Services<SettingsViewModel, SettingsMenuTarget> services;

// The place in this array is the number that the Fps button sends and that FpsState holds: 0 is
// 30, 1 is 45 and 2 is 60 frames per second. A change of the order changes what the button means.
constexpr std::array FrameRates{TargetFrameRate::FPS_30, TargetFrameRate::FPS_45, TargetFrameRate::FPS_60};

const char* GetGraphicLocalizationTermByType(QualityTier tier) {
  constexpr std::array terms{"graphics_option_min", "graphics_option_low", "graphics_option_med",
                             "graphics_option_high", "graphics_option_ultra"};
  // The value of the tier is used as the index, so the terms must stand in the order of the enum.
  // For a value of 5 or more, at() throws std::out_of_range.
  return terms.at(static_cast<std::size_t>(tier));
}

}  // namespace

SettingsViewModel::SettingsViewModel(UICommander& commander, IUIFeedbackContext& feedback, Shared::IUser& user,
                                     GameSettings& settings, FacebookSocialFacade& social,
                                     DeviceQualitySettingModel& quality, AudioManager& audio,
                                     EditProfileWindowProvider& profile, SupportChatModel& support,
                                     LanguageViewModel& language, AccountManageViewModel& account,
                                     LegacyViewModel& legal, GraphicSettingsViewModel& graphics)
    : SettingsWindow(commander, feedback),
      _user(user),
      _settings(settings),
      _social(social),
      _quality(quality),
      _audio(audio),
      _profile(profile),
      _support(support),
      _language(language),
      _account(account),
      _legal(legal),
      _graphics(graphics),
      _name(std::make_unique<Shared::SharedDataObserver>(user.Name(), [this] { UpdateProfile(); })),
      _avatar(std::make_unique<Shared::SharedDataObserver>(user.Avatar(), [this] { UpdateProfile(); })) {}

// Defined here because a unique_ptr needs the full type of SharedDataObserver to destroy it, and
// this file includes that type.
SettingsViewModel::~SettingsViewModel() = default;

void SettingsViewModel::ConnectButtons() {
  SettingsModel& model = Model();

  // Buttons that change a setting.
  OnCommand(model.Vibration, [this] { Toggle(_settings.Settings.Vibration); });
  // The setting says that the sound is muted, so a tap that makes it true turns the sound off. The
  // same holds for the music.
  OnCommand(model.Sound, [this] { Toggle(_settings.Settings.Audio.IsMuteSound); });
  OnCommand(model.Music, [this] { Toggle(_settings.Settings.Audio.IsMuteMusic); });
  OnCommand(model.Notify, [this] { Toggle(_settings.Settings.Notify); });
  // This command carries a number, the index of the chosen frame rate, so it needs a handler with
  // a parameter.
  Keep(model.Fps.Listen(On<&SettingsViewModel::FpsCommandHandler>(this)));

  // Buttons that open another window.
  OnCommand(model.Language, [this] { _language.Show(); });
  OnCommand(model.AccountManage, [this] { _account.Show(); });
  OnCommand(model.Legacy, [this] { _legal.Show(); });  // the terms and the privacy policy
  OnCommand(model.EditGraphic, [this] { _graphics.Show(); });
  OnCommand(model.Support, [this] { _support.ShowFaQs(); });
  OnCommand(model.EditProfile, [this] { _profile.Show(); });
  OnCommand(model.ExecuteFacebookAction, [this] { _social.FacebookCommandHandler(); });
}

void SettingsViewModel::Fill() {
  ConnectButtons();

  Keep(Engine::Localization::LanguageChanged().Listen(On<&SettingsViewModel::UpdateLanguageText>(this)));
  Follow(_quality.Profile(), [this](const DeviceQualityProfile*) { UpdateGraphicText(); });
  // The subscriptions report later changes, so these three calls write the values that the window
  // opens with.
  UpdateViewButtons();
  UpdateProfile();
  UpdateLanguageText();

  // This must be set before FollowSocialNetwork starts, because the task reads it to decide
  // whether the Facebook button can be pressed. It isn't updated while the window stays open.
  Model().TutorialCompleted.SetValue(IsTutorialComplete(_user));
  Model().FacebookBlocked.SetValue(!_social.IsAvailable());
  _accountTooltip.SetRewardObserver(_social.ObserveConnectionReward());
  StartTask(FollowSocialNetwork());
}

void SettingsViewModel::SetInstanceIsActive(bool isActive) {
  SettingsWindow::SetInstanceIsActive(isActive);
  // The tooltip is switched on and off together with the window.
  _accountTooltip.SetIsActive(isActive);
}

// `setting` must refer to a field inside `_settings`, because SaveModel and UpdateViewButtons work
// on that object and would miss a change to a copy.
void SettingsViewModel::Toggle(bool& setting) {
  setting = !setting;

  // The settings have volumes from 0 to 1, the AudioManager from 0 to 100.
  const AudioSettings& audio = _settings.Settings.Audio;
  // Muting leaves the stored volume as it is, so it comes back later: a SoundVolume of 0.5 gives
  // 50, 0 while muted, and 50 again afterwards. The volumes are also set after a change of
  // vibration or notifications, which leaves them the same.
  _audio.SetVolumes(audio.IsMuteSound ? 0 : audio.SoundVolume * 100, audio.IsMuteMusic ? 0 : audio.MusicVolume * 100);
  _settings.SaveModel();
  UpdateViewButtons();
}

// 0 is on, and 1 is off.
void SettingsViewModel::UpdateViewButtons() {
  const GameSettingsModel& settings = _settings.Settings;
  // Vibration and Notify are true when on, so they are negated, while the mute flags are true when
  // off and fit as they are. Vibration true gives 0, and IsMuteSound true gives 1.
  Model().VibrationState.SetValue(!settings.Vibration);
  Model().SoundState.SetValue(settings.Audio.IsMuteSound);
  Model().MusicState.SetValue(settings.Audio.IsMuteMusic);
  Model().NotifyState.SetValue(!settings.Notify);
}

// The observers of the name and of the avatar both call this, so a change of one writes both
// again. A missing value is shown as an empty text.
void SettingsViewModel::UpdateProfile() {
  Model().NicknameText.SetValue(_user.Name().Value().value_or(""));
  Model().AvatarId.SetValue(_user.Avatar().Value().value_or(""));
}

void SettingsViewModel::UpdateLanguageText() {
  // This is the key of a text and not the text itself: the code "en" gives "language_en".
  Model().LanguageText.SetValue("language_" + Engine::Localization::CurrentLanguage().Code);
}

// The frame rate also depends on the quality.
void SettingsViewModel::UpdateGraphicText() {
  // The quality is written first, so it is right even if the frame rate below isn't found.
  Model().GraphicText.SetValue(GetGraphicLocalizationTermByType(_quality.CurrentProfile().QualityTier));
  const auto rate = std::ranges::find(FrameRates, _quality.TargetFrameRate());
  if (rate == FrameRates.end()) {
    Engine::Logger::LogError(
        fmt::format("Cannot find correct stateIndex for frame rate {0}", static_cast<int>(_quality.TargetFrameRate())));
    // FpsState keeps its last value, since there is no index for this frame rate.
    return;
  }
  // The distance from the start is the index, so 45 frames per second gives 1.
  Model().FpsState.SetValue(static_cast<int>(rate - FrameRates.begin()));
}

void SettingsViewModel::FpsCommandHandler(const int& index) {
  // A negative index becomes a huge number here, so the one comparison below rejects it as well as
  // an index of 3 or more.
  const auto place = static_cast<std::size_t>(index);
  if (place >= FrameRates.size()) {
    Engine::Logger::LogError(
        fmt::format("Cannot get correct target frame rate for new FpsState state index: {0}", index), "client");
    return;
  }
  // Fill follows the quality profile and not the frame rate, so the button's state is set here
  // directly.
  Model().FpsState.SetValue(index);
  _quality.SetTargetFrameRate(FrameRates[place]);
}

Awaiter<> SettingsViewModel::FollowSocialNetwork() {
  while (true) {  // until the window closes
    Model().FacebookAuth.SetValue(_social.IsConnected());
    // The button stays blocked until the tutorial is complete, even if the social network is
    // ready.
    Model().FacebookButtonInteractable.SetValue(Model().TutorialCompleted && _social.CanBePressed());
    // The wait gives control back to the game; without it, the loop would never let the frame end.
    co_await Engine::NextFrame();
  }
}

}  // namespace Zendrik::Game
