#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/Session/Scenes/OverlaySceneLoader.h"

namespace Engine {
class Sprite;
}

namespace Zendrik::Game {

class UILayerStackManager;

// The top of "ChanceDialog". While it is active the camera stands still in front of the cards, and the HUD is away.
class ChanceCardsSceneRoot : public Engine::Component, public ISceneRoot {
 public:
  // That of the frozen frame. The board is still there, on other layers.
  static constexpr const char* Layer = "Dynamic3D";

  Ref<Game::CameraSettings> CameraSettings;
  Ref<Engine::Object> CameraTransform, GraphicsRoot;

  void SetCardBack(Engine::Sprite* sprite) const;

  Engine::Object& RootObject() const override { return Owner(); }
  const Game::CameraSettings* GetCameraSettings() const override { return CameraSettings.Get(); }
  void Activate(const SceneStage& stage) override;
  // The camera stays until another root takes it.
  void Deactivate() override;
  void OnDestroyed() override { RestoreHud(); }

  using Self = ChanceCardsSceneRoot;
  static constexpr Members<&Self::CameraSettings, &Self::CameraTransform, &Self::GraphicsRoot> DeclareFields{};

 private:
  void RestoreHud();

  Ref<UILayerStackManager> _layersWithoutHud;
};

struct CardChanceSceneLoader : OverlaySceneLoader<ChanceCardsSceneRoot> {
  CardChanceSceneLoader(SceneManager& scenes, const SceneStage& stage)
      : OverlaySceneLoader(scenes, stage, SceneKeys::CardChance) {}
};

struct CardChanceSceneProvider : SceneProvider<CardChanceSceneLoader, ChanceCardsSceneRoot> {
  explicit CardChanceSceneProvider(CardChanceSceneLoader& loader) : SceneProvider(loader) {}
};

}  // namespace Zendrik::Game
