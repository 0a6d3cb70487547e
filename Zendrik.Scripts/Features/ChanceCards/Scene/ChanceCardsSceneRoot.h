#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/Session/Scenes/OverlaySceneLoader.h"

namespace Engine {
class Sprite;
}

namespace Zendrik::Game {

class UILayerStackManager;

// While the scene "ChanceDialog" is active, the camera stands still in front of the chance cards, and the buttons of
// the board are hidden.
class ChanceCardsSceneRoot : public Engine::Component, public ISceneRoot {
 public:
  // The camera sees only the objects on this layer: the cards, and the still picture of the board behind them.
  static constexpr const char* Layer = "Dynamic3D";

  Ref<Game::CameraSettings> CameraSettings;
  Ref<Engine::Object> CameraTransform, GraphicsRoot;

  void SetCardBack(Engine::Sprite* sprite) const;

  Engine::Object& RootObject() const override { return Owner(); }
  const Game::CameraSettings* GetCameraSettings() const override { return CameraSettings.Get(); }
  void Activate(const SceneStage& stage) override;
  // The camera stays where it is until another scene is activated.
  void Deactivate() override;
  void OnDestroyed() override { RestoreHud(); }

  using Self = ChanceCardsSceneRoot;
  static constexpr Members<&Self::CameraSettings, &Self::CameraTransform, &Self::GraphicsRoot> DeclareFields{};

 private:
  void RestoreHud();

  Ref<UILayerStackManager> _layersWithoutHud;  // set while this scene hides the board's buttons
};

struct CardChanceSceneLoader : OverlaySceneLoader<ChanceCardsSceneRoot> {
  CardChanceSceneLoader(SceneManager& scenes, const SceneStage& stage)
      : OverlaySceneLoader(scenes, stage, SceneKeys::CardChance) {}
};

struct CardChanceSceneProvider : SceneProvider<CardChanceSceneLoader, ChanceCardsSceneRoot> {
  explicit CardChanceSceneProvider(CardChanceSceneLoader& loader) : SceneProvider(loader) {}
};

}  // namespace Zendrik::Game
