#pragma once

#include <cstdint>
#include <memory>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

namespace Zendrik::Game {

class AudioManager;
struct PathSceneProvider;
struct PlayerHealthBarViewDescription;

struct PlayerHealthBarModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  SingleReactivePropertyAsset HpFillAmount, DmgFillAmount;
  RectTransformReactivePropertyAsset RectTransform;

  using Self = PlayerHealthBarModel;
  static constexpr Members<&Self::IsActive, &Self::HpFillAmount, &Self::DmgFillAmount, &Self::RectTransform>
      DeclareFields;
};

// The bar over the player's character in a fight on the board. It drops with each hit, and afterwards fills up again
// and closes by itself.
class PlayerHealthBarViewModel : public SingletonViewModel<PlayerHealthBarModel>,
                                 public IAvailableForPopupView,
                                 public Engine::IAsyncStartable {
 public:
  PlayerHealthBarViewModel(Shared::IUser& user, PathSceneProvider& pathSceneProvider, AudioManager& audioManager);
  ~PlayerHealthBarViewModel() override;

  // It then stays on the screen when it has filled up.
  Tools::Property<bool> IsHideLockedByTutorial{false};

  Awaiter<> StartAsync(CancellationToken token) override;
  // With full health.
  void Show(Completion completion = {}) override;
  void Hide(Completion completion = {}) override;
  void PlayHealthRestore();
  // Over when it has filled up and closed, or when that was called off by another show.
  Awaiter<> ShowRestoreAfterPvp(std::int64_t pvpHealth);
};

}  // namespace Zendrik::Game
