#include "Zendrik.Scripts/Features/Board/Fights/Combat/PlayerHealthBar.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Image.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Scene/BoardWidgets.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {
namespace {

const Services<PlayerHealthBarViewModel> services;

}  // namespace

PlayerHealthBarViewModel::PlayerHealthBarViewModel(Shared::IUser& user, PathSceneProvider& pathSceneProvider,
                                                   AudioManager& audioManager, UIManager& uiManager)
    : _user(user), _pathSceneProvider(pathSceneProvider), _audioManager(audioManager) {
  uiManager.Add(Views::PlayerHealthBar, *this);
}

PlayerHealthBarViewModel::~PlayerHealthBarViewModel() {
  ViewDescriptionManager::Release(_settings);
}

Awaiter<> PlayerHealthBarViewModel::StartAsync(CancellationToken) {
  _settings =
      co_await ViewDescriptionManager::GetViewDescription<PlayerHealthBarViewDescription>("character_health_bar");
}

float PlayerHealthBarViewModel::HealthPercentage() const {
  if (_currentMaxHealth <= 0) return 1;  // the health bar hasn't been shown yet
  return static_cast<float>(_currentHealth) / static_cast<float>(_currentMaxHealth);
}

// The character is healthy before each fight.
void PlayerHealthBarViewModel::Show(Completion completion) {
  ShowWith(_user.GetStat("health").GetAmount(), std::move(completion));
}

void PlayerHealthBarViewModel::ShowWith(std::int64_t health, Completion completion) {
  CancelRestore();  // the bar may still be filling up after the fight before
  _currentHealth = health;
  _currentMaxHealth = _user.GetStat("health").GetAmount();
  FollowFight();
  Prepare();
  SingletonViewModel::Show(std::move(completion));
}

// From now on, the health bar reacts to hits, and stays over the character.
void PlayerHealthBarViewModel::FollowFight() {
  _fight.ClearBindings();  // stops what the bar has listened to in the fight before

  const Ref<UserCharacterMono> character = _pathSceneProvider.Character();
  if (character) {
    _fight.Listen(character->DamageReceived, [this](std::int64_t /*damage*/, std::int64_t healthLeft) {
      _currentHealth = healthLeft;
      if (_bars) _bars->ModifyProgress(HealthPercentage());
    });
  }

  // Place the health bar over the character at the end of each frame, when the camera has already moved.
  _fight.Listen(Engine::FrameLoop::Current().At(Engine::FramePoint::AfterLateUpdate), [this] {
    if (!_bars || !HasTemplateInstance()) return;
    _follower.Reposition();
    _bars->Animate();
  });
}

// Does nothing while the bar is still being loaded. Prepare is called again when the bar is there.
void PlayerHealthBarViewModel::Prepare() {
  if (!HasTemplateInstance() || !_settings) return;

  // There are two bars, one behind the other: the health that is left, and the damage of the last hit.
  _bars.emplace(Model().HpFill.Value(), Model().DmgFill.Value());
  _bars->SetSpeed(_settings->DamageAnimationSpeed);
  _bars->SetProgress(HealthPercentage());

  _follower.SetFollower(Model().RectTransform.Value()).SetOffset(_settings->Offset);
  const Ref<UserCharacterMono> character = _pathSceneProvider.Character();
  if (character) _follower.SetTarget(character->LandingObjectTransform());
  _follower.Reposition();
}

void PlayerHealthBarViewModel::Hide(Completion completion) {
  CancelRestore();
  EndFight();
  SingletonViewModel::Hide(std::move(completion));
}

void PlayerHealthBarViewModel::HandleInstanceRelease() {
  CancelRestore();
  EndFight();
  _bars.reset();
}

// After a fight, the character counts as healthy again.
void PlayerHealthBarViewModel::EndFight() {
  _fight.ClearBindings();
  _currentHealth = _currentMaxHealth;
}

// The health bar may be filling up after a fight (PlayHealthRestoreAsync).
void PlayerHealthBarViewModel::CancelRestore() {
  StopHealingEffect();
  // A cancellation source can't be used again after Cancel, so the next run gets a new one.
  std::exchange(_restore, {}).Cancel();
}

void PlayerHealthBarViewModel::StopHealingEffect() {
  const Ref<UserCharacterMono> character = std::exchange(_healed, {});
  if (character) character->StopHeal();
}

void PlayerHealthBarViewModel::PlayHealthRestore() {
  Forget(PlayHealthRestoreAsync());
}

Awaiter<> PlayerHealthBarViewModel::ShowRestoreAfterPvp(std::int64_t pvpHealth) {
  ShowWith(pvpHealth, {});
  // If Show or Hide is called meanwhile, PlayHealthRestoreAsync is cancelled, and throws an error. WasCancelled catches
  // this error.
  co_await Engine::WasCancelled(PlayHealthRestoreAsync());
}

// Lets the health bar fill up after a fight, and then hides it. Show and Hide cancel this.
Awaiter<> PlayerHealthBarViewModel::PlayHealthRestoreAsync() {
  CancelRestore();  // an earlier call may still be running
  const CancellationToken token = _restore.Token();

  const bool isWounded = HealthPercentage() < 1;
  if (isWounded) co_await FillUp(token);

  // While the tutorial explains the health bar, the bar stays on the screen. The tutorial hides it later.
  if (IsHideLockedByTutorial.Value()) {
    EndFight();  // from now on, the bar doesn't react to hits
    co_return;
  }
  co_await Engine::Seconds(_settings->AutoCloseAfterRestoreSeconds, token);
  Hide();
}

Awaiter<> PlayerHealthBarViewModel::FillUp(CancellationToken token) {
  co_await Engine::Seconds(_settings->WaitBeforeRestoreSeconds, token);
  if (IsLoading()) co_await Engine::Until([this] { return !IsLoading(); }, token);  // the bar's view isn't there yet

  StartHealing();
  const auto isFull = [this] {
    const bool hasBar = HasTemplateInstance();  // false if the bar couldn't be loaded, or was unloaded
    return !hasBar || Model().HpFill.Value()->FillAmount() >= 1;
  };
  co_await Engine::Until(isFull, token);
  StopHealingEffect();
}

void PlayerHealthBarViewModel::StartHealing() {
  _healed = _pathSceneProvider.Character();  // until StopHealingEffect
  if (_healed) _healed->PlayHeal();
  _audioManager.Play(AudioGroupType::Additional,
                     _audioManager.References.AdditionalMusicAudioDescription.CharacterHealSound);
  if (_bars) {
    _bars->SetSpeed(_settings->RestoreAnimationSpeed);
    _bars->RestoreHealth();
  }
}

}  // namespace Zendrik::Game
