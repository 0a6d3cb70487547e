#pragma once

#include <cstdint>
#include <optional>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Components/FollowingComponent.h"
#include "Zendrik.Scripts/Interface/HealthBars/AnimatedProgress.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

class AudioManager;
class UIManager;
class UserCharacterMono;
struct PathSceneProvider;
struct PlayerHealthBarViewDescription;

struct PlayerHealthBarModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  ReferenceProperty<Engine::Image> HpFill, DmgFill;
  RectTransformReactivePropertyAsset RectTransform;

  using Self = PlayerHealthBarModel;
  static constexpr Members<&Self::IsActive, &Self::HpFill, &Self::DmgFill, &Self::RectTransform> DeclareFields;
};

// The health bar over the player's character during a fight on the board. After the fight, it fills up again and is
// hidden.
class PlayerHealthBarViewModel : public SingletonViewModel<PlayerHealthBarModel>,
                                 public IAvailableForPopupView,
                                 public Engine::IAsyncStartable,
                                 public IStateDeActivatePopUpUIHandler<PathState> {
 public:
  PlayerHealthBarViewModel(Shared::IUser& user, PathSceneProvider& pathSceneProvider, AudioManager& audioManager,
                           UIManager& uiManager);
  ~PlayerHealthBarViewModel() override;

  // While this is true, the bar isn't hidden when it has filled up.
  Tools::Property<bool> IsHideLockedByTutorial{false};

  Awaiter<> StartAsync(CancellationToken token) override;
  // Shows the health bar with full health.
  void Show(Completion completion = {}) override;
  void Hide(Completion completion = {}) override;
  void OnDeactivate() override { Hide(); }
  // Lets the health bar fill up, and then hides it.
  void PlayHealthRestore();
  // Shows the health that a fight against another player has left, and lets the bar fill up. Completes when the bar is
  // hidden, or when Show or Hide is called meanwhile.
  Awaiter<> ShowRestoreAfterPvp(std::int64_t pvpHealth);

 private:
  bool HideOnBackButton() const override { return false; }
  void HandleInstanceCreation() override { Prepare(); }
  void HandleInstanceRelease() override;

  float HealthPercentage() const;
  void ShowWith(std::int64_t health, Completion completion);
  void FollowFight();
  void Prepare();
  void EndFight();
  Awaiter<> PlayHealthRestoreAsync();
  Awaiter<> FillUp(CancellationToken token);
  void StartHealing();
  void StopHealingEffect();
  void CancelRestore();

  Shared::IUser& _user;
  PathSceneProvider& _pathSceneProvider;
  AudioManager& _audioManager;
  Ref<PlayerHealthBarViewDescription> _settings;
  std::optional<AnimatedProgressComponent> _bars;
  FollowingComponent _follower;
  Bindings _fight;  // lets the bar follow the character and react to its hits
  std::int64_t _currentHealth = 0, _currentMaxHealth = 0;
  Framework::CancellationSource _restore;
  Ref<UserCharacterMono> _healed;  // the character while its healing effect plays, otherwise null
};

}  // namespace Zendrik::Game
