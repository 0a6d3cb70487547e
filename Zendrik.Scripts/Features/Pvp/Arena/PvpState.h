#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Pvp/Arena/PvpSceneRoot.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"

// The arena as a state of the game. Its scene is loaded for each encounter with another survivor. Meanwhile, the scene
// of the board stays loaded.
namespace Zendrik::Game {

// Loads the scene of the arena.
class PvpLoader : public IStateSceneLoader<PvpSceneRoot> {
 public:
  PvpLoader(SceneManager& scenes, Shared::IUser& user);
  ~PvpLoader() override;

  Awaiter<PvpSceneRoot*> Load(CancellationToken token, LoadProgress progress) override;
  Awaiter<> Unload() override;

  // The other player's gender, colours and skins. They are kept between encounters, because EnemyCustomizationBuilder,
  // which builds the other character, still reads them.
  Shared::CharacterCustomizeData& EnemyStyle() const { return *_enemyStyle; }

 private:
  SceneManager& _scenes;
  Shared::IUser& _user;
  AssetManagement::AssetLoader<Engine::Object> _assetLoader;
  Ref<PathAreaViewDescription> _area;
  std::unique_ptr<Shared::CharacterCustomizeData> _enemyStyle;
};

// Root returns null if the arena isn't loaded.
struct PvpSceneProvider : SceneProvider<PvpLoader, PvpSceneRoot> {
  explicit PvpSceneProvider(PvpLoader& loader) : SceneProvider(loader) {}
};

}  // namespace Zendrik::Game
