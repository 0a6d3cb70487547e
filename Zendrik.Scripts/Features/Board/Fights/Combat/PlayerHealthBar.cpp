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
  return _currentMaxHealth > 0 ? static_cast<float>(_currentHealth) / static_cast<float>(_currentMaxHealth) : 1;
}

void PlayerHealthBarViewModel::Show(Completion completion) {
  ShowWith(_user.GetStat("health").GetAmount(), std::move(completion));
}

void PlayerHealthBarViewModel::ShowWith(std::int64_t health, Completion completion) {
  CancelRestore();
  _currentHealth = health;
  _currentMaxHealth = _user.GetStat("health").GetAmount();
  _fight.ClearBindings();
  if (const Ref<UserCharacterMono> character = _pathSceneProvider.Character()) {
    _fight.Listen(character->DamageReceived, [this](std::int64_t, std::int64_t healthLeft) {
      _currentHealth = healthLeft;
      if (_bars) _bars->ModifyProgress(HealthPercentage());
    });
  }
  // After the camera has moved.
  _fight.Listen(Engine::FrameLoop::Current().At(Engine::FramePoint::AfterLateUpdate), [this] {
    if (!_bars || !HasTemplateInstance()) return;
    _follower.Reposition();
    _bars->Animate();
  });
  Prepare();
  SingletonViewModel::Show(std::move(completion));
}

void PlayerHealthBarViewModel::Prepare() {
  if (!HasTemplateInstance() || !_settings) return;
  _bars.emplace(Model().HpFill.Value(), Model().DmgFill.Value());
  _bars->SetSpeed(_settings->DamageAnimationSpeed);
  _bars->SetProgress(HealthPercentage());
  _follower.SetFollower(Model().RectTransform.Value()).SetOffset(_settings->Offset);
  if (const Ref<UserCharacterMono> character = _pathSceneProvider.Character())
    _follower.SetTarget(character->LandingObjectTransform());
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

void PlayerHealthBarViewModel::EndFight() {
  _fight.ClearBindings();
  _currentHealth = _currentMaxHealth;
}

void PlayerHealthBarViewModel::CancelRestore() {
  if (const Ref<UserCharacterMono> character = std::exchange(_healed, {})) character->StopHeal();
  std::exchange(_restore, {}).Cancel();
}

void PlayerHealthBarViewModel::PlayHealthRestore() {
  Forget(PlayHealthRestoreAsync());
}

Awaiter<> PlayerHealthBarViewModel::ShowRestoreAfterPvp(std::int64_t pvpHealth) {
  ShowWith(pvpHealth, {});
  co_await Engine::WasCancelled(PlayHealthRestoreAsync());
}

Awaiter<> PlayerHealthBarViewModel::PlayHealthRestoreAsync() {
  CancelRestore();
  const CancellationToken token = _restore.Token();
  if (HealthPercentage() < 1) {
    co_await Engine::Seconds(_settings->WaitBeforeRestoreSeconds, token);
    if (IsLoading()) co_await Engine::Until([this] { return !IsLoading(); }, token);
    if ((_healed = _pathSceneProvider.Character())) _healed->PlayHeal();
    _audioManager.Play(AudioGroupType::Additional,
                       _audioManager.References.AdditionalMusicAudioDescription.CharacterHealSound);
    if (_bars) {
      _bars->SetSpeed(_settings->RestoreAnimationSpeed);
      _bars->RestoreHealth();
    }
    co_await Engine::Until([this] { return !HasTemplateInstance() || Model().HpFill.Value()->FillAmount() >= 1; },
                           token);
    if (const Ref<UserCharacterMono> character = std::exchange(_healed, {})) character->StopHeal();
  }
  if (IsHideLockedByTutorial.Value()) co_return EndFight();
  co_await Engine::Seconds(_settings->AutoCloseAfterRestoreSeconds, token);
  Hide();
}

}  // namespace Zendrik::Game
