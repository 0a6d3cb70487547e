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

// The bar over the player's character in a fight on the board. It drops with each hit, and afterwards fills up again
// and closes by itself.
class PlayerHealthBarViewModel : public SingletonViewModel<PlayerHealthBarModel>,
                                 public IAvailableForPopupView,
                                 public Engine::IAsyncStartable,
                                 public IStateDeActivatePopUpUIHandler<PathState> {
 public:
  PlayerHealthBarViewModel(Shared::IUser& user, PathSceneProvider& pathSceneProvider, AudioManager& audioManager,
                           UIManager& uiManager);
  ~PlayerHealthBarViewModel() override;

  // It then stays on the screen when it has filled up.
  Tools::Property<bool> IsHideLockedByTutorial{false};

  Awaiter<> StartAsync(CancellationToken token) override;
  // With full health.
  void Show(Completion completion = {}) override;
  void Hide(Completion completion = {}) override;
  void OnDeactivate() override { Hide(); }
  void PlayHealthRestore();
  // Over when it has filled up and closed, or when that was called off by another show.
  Awaiter<> ShowRestoreAfterPvp(std::int64_t pvpHealth);

 private:
  bool HideOnBackButton() const override { return false; }
  void HandleInstanceCreation() override { Prepare(); }
  void HandleInstanceRelease() override;

  float HealthPercentage() const;
  void ShowWith(std::int64_t health, Completion completion);
  void Prepare();
  void EndFight();
  Awaiter<> PlayHealthRestoreAsync();
  void CancelRestore();

  Shared::IUser& _user;
  PathSceneProvider& _pathSceneProvider;
  AudioManager& _audioManager;
  Ref<PlayerHealthBarViewDescription> _settings;
  std::optional<AnimatedProgressComponent> _bars;
  FollowingComponent _follower;
  Bindings _fight;  // while hits count, and it stays over its character
  std::int64_t _currentHealth = 0, _currentMaxHealth = 0;
  Framework::CancellationSource _restore;
  Ref<UserCharacterMono> _healed;  // while the effect plays
};

}  // namespace Zendrik::Game
