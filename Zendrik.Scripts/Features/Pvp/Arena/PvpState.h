#pragma once

#include <optional>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Pvp/Arena/PvpSceneRoot.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"

// The arena is loaded for each encounter, beside the board's scene.
namespace Zendrik::Game {

struct ClientData;

class PvpLoader : public IStateSceneLoader<PvpSceneRoot> {
 public:
  PvpLoader(SceneManager& scenes, Shared::IUser& user, ClientData& clientData);
  ~PvpLoader() override;

  Awaiter<PvpSceneRoot*> Load(CancellationToken token, LoadProgress progress) override;
  Awaiter<> Unload() override;

  // As the server has described them by now. Once their clothes are loaded, it takes no time.
  Awaiter<> DressOpponent(CancellationToken token);

 private:
  SceneManager& _scenes;
  Shared::IUser& _user;
  ClientData& _clientData;
  AssetManagement::AssetLoader<Engine::Object> _assetLoader;
  // What is shown in the arena at once. Nobody waits for them, so they may go while they load.
  std::optional<AssetManagement::AssetLoader<Engine::Object>> _screens;
  Ref<PathAreaViewDescription> _area;
  // The copy of the character that was last dressed by it goes on reading it.
  std::unique_ptr<Shared::CharacterCustomizeData> _enemyStyle;
};

struct PvpSceneProvider : SceneProvider<PvpLoader, PvpSceneRoot> {
  explicit PvpSceneProvider(PvpLoader& loader) : SceneProvider(loader) {}
};

}  // namespace Zendrik::Game
