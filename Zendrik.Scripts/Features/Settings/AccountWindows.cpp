/*
 * Fills the two account windows and connects their buttons. While the account window is open, a
 * task copies the state of the social network into its model in each frame.
 */
#include "Zendrik.Scripts/Features/Settings/AccountWindows.h"

#include "Engine/Frames/Waits.h"
#include "Zendrik.Scripts/Features/Social/SocialFacade.h"

namespace Zendrik::Game {
namespace {

const Services<DeleteAccountViewModel, AccountManageViewModel> services;

}  // namespace

void DeleteAccountViewModel::Fill() {
  OnCommand(Model().Success, [this] { Hide(); });
}

void AccountManageViewModel::Fill() {
  OnCommand(Model().Facebook, [this] { _social.FacebookCommandHandler(); });
  // The deletion window opens on top of this step only; nothing is deleted by the tap.
  OnCommand(Model().Delete, [this] { _deletion.Show(); });
  _rewardTooltip.SetRewardObserver(_social.ObserveConnectionReward());
  StartTask(FollowSocialNetwork());
}

void AccountManageViewModel::SetInstanceIsActive(bool isActive) {
  SettingsWindow::SetInstanceIsActive(isActive);
  // The tooltip follows the state of the window, so it isn't left active when the window is
  // switched off.
  _rewardTooltip.SetIsActive(isActive);
}

Awaiter<> AccountManageViewModel::FollowSocialNetwork() {
  while (true) {  // until the window closes
    Model().FacebookConnectionState.SetValue(_social.IsConnected());
    Model().InteractableFacebookSync.SetValue(_social.CanBePressed());
    co_await Engine::NextFrame();
  }
}

}  // namespace Zendrik::Game
