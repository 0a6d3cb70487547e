#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Pvp/Arena/PvpSceneRoot.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"

// The arena is loaded for each encounter, beside the board's scene.
namespace Zendrik::Game {

class PvpLoader : public IStateSceneLoader<PvpSceneRoot> {
 public:
  PvpLoader(SceneManager& scenes, Shared::IUser& user);
  ~PvpLoader() override;

  Awaiter<PvpSceneRoot*> Load(CancellationToken token, LoadProgress progress) override;
  Awaiter<> Unload() override;

  // The copy of the character that was last dressed by it goes on reading it.
  Shared::CharacterCustomizeData& EnemyStyle() const { return *_enemyStyle; }

 private:
  SceneManager& _scenes;
  Shared::IUser& _user;
  AssetManagement::AssetLoader<Engine::Object> _assetLoader;
  Ref<PathAreaViewDescription> _area;
  std::unique_ptr<Shared::CharacterCustomizeData> _enemyStyle;
};

struct PvpSceneProvider : SceneProvider<PvpLoader, PvpSceneRoot> {
  explicit PvpSceneProvider(PvpLoader& loader) : SceneProvider(loader) {}
};

}  // namespace Zendrik::Game
