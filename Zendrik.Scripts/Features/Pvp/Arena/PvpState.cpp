/*
 * Opens and closes the scene of a duel, and prepares the opponent's character. PvpLoader builds
 * the arena while its scene is hidden. PvpScopeLoader waits for the opponent's data, rebuilds the
 * character from it, and then lets the finished arena place both characters. The two loaders share
 * one style object, which belongs to PvpLoader and is overwritten for each opponent.
 */
#include "Zendrik.Scripts/Features/Pvp/Arena/PvpState.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Streams/BinaryReadStream.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescriptionProvider.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollUIPresenter.h"
#include "Zendrik.Scripts/Features/Pvp/PvpExtensions.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/States/SceneState.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizeBuilderFacade.h"

namespace Zendrik::Game {

PvpLoader::PvpLoader(SceneManager& scenes, Shared::IUser& user)
    : _scenes(scenes), _user(user), _enemyStyle(std::make_unique<Shared::CharacterCustomizeData>(user.Metadata())) {}

PvpLoader::~PvpLoader() {
  // Unload doesn't release the area's description, so the last one is still held here. It is null
  // if no load got far enough to fetch one.
  if (_area) ViewDescriptionManager::Release(_area);
}

namespace {

// Called when the load of the arena was cancelled.
Awaiter<PvpSceneRoot*> CloseUnneededArena(SceneManager& scenes, SceneContainer scene) {
  // Waits until the scene has been closed, so the caller gets its null only after that.
  co_await scenes.CloseSceneAsync(scene);
  co_return nullptr;
}

}  // namespace

// Returns the root of the finished arena, or null if the load was cancelled. The token is checked
// after each of the three waits, because the player may have left during any of them.
Awaiter<PvpSceneRoot*> PvpLoader::Load(CancellationToken token, LoadProgress progress) {
  const SceneContainer scene =
      co_await _scenes.OpenScene(SceneDescriptions::GetPvpSceneDescription(), /*activateOnLoad=*/true, progress);
  if (token.IsCancelled()) co_return co_await CloseUnneededArena(_scenes, scene);
  const Ref<PvpSceneRoot> root = scene.SceneInstance ? scene.SceneInstance->Find<PvpSceneRoot>() : nullptr;
  // The scene stays hidden until the arena is ready. If it has no PvpSceneRoot, `->` throws an error.
  root->Deactivate();

  // `_area` still has the description of the last encounter's area.
  const auto area = co_await PathAreaViewDescriptionHelper::GetCurrentPathAreaViewDescription(_user);
  // The swap comes before the check of the token. So even after a cancelled load `_area` holds the
  // new description, and the next load or the destructor releases it.
  if (_area) ViewDescriptionManager::Release(_area);
  _area = area;
  if (token.IsCancelled()) co_return co_await CloseUnneededArena(_scenes, scene);

  const auto timeOfDay = ToLandingZoneDayCycleType(_user.CurrentPath().EnvironmentData.CurrentTimeOfDay());
  co_await root->InitPvpChunk(_assetLoader, _area, timeOfDay);
  if (token.IsCancelled()) co_return co_await CloseUnneededArena(_scenes, scene);
  co_return root.Get();
}

Awaiter<> PvpLoader::Unload() {
  _scenes.CloseSceneByIdAndForget(SceneKeys::Pvp);
  // Gives back what InitPvpChunk has loaded through this loader. `_area` is kept until the next
  // load.
  _assetLoader.ReleaseAll();
  co_return;
}

class PvpSceneRootController : public SceneRootController<PvpSceneProvider> {
 public:
  PvpSceneRootController(const SceneStage& stage, PvpSceneProvider& provider, ClientData& clientData,
                         DiceRollUIPresenter& dice)
      : SceneRootController(stage, provider), _clientData(clientData), _dice(dice) {}

 private:
  // The rebuild runs on its own, and the activation doesn't wait for it.
  void OnActivate(PvpSceneRoot&) override { Forget(_clientData.SelfCustomizationBuilder->FullRebuildCharacter()); }
  void OnDeactivate(PvpSceneRoot&) override {
    // The dice may have no view at this moment, and then there is no button to enable.
    if (_dice.HasViewInstance()) _dice.SetGoButtonEnabled(true);
  }

  ClientData& _clientData;
  DiceRollUIPresenter& _dice;
};

// Adds only the name of the scope to SceneState. The type also marks what belongs to the arena, as
// in IStateActivatable<PvpState>.
class PvpState final : public SceneState<PvpSceneProvider> {
 public:
  PvpState(PvpSceneProvider& scene, PvpSceneRootController& root, SelfScopeManagerStateStrategy& strategy)
      : SceneState(scene, root, strategy, ScopeNames::Pvp) {}
};

// Waits until the server has said who the other player is, and makes the other character look like them.
class PvpScopeLoader : public IScopeLoader<PvpInstaller> {
 public:
  PvpScopeLoader(PvpLoader& loader, PvpSceneProvider& scene, Shared::IUser& user, ClientData& clientData,
                 Network::NetworkModel& network, IConnectionTimeoutController& timeout)
      : _style(loader.EnemyStyle()),
        _scene(scene),
        _user(user),
        _clientData(clientData),
        _network(network),
        _timeout(timeout) {}

  // Needs a finished arena, because the last step uses the root of its scene. The dialog is shown
  // at most once for each call, and the loop then looks for the opponent's data once per frame,
  // however long that takes.
  Awaiter<> ScopeLoadAsync(CancellationToken token) override {
    // The server can't say who the other player is while there is no connection.
    if (!_network.UserPeer.IsConnected().Value()) _timeout.ShowDialog();
    while (!PvpExtensions::GetEnemyPvpUserInfo(_user)) co_await Engine::NextFrame(token);

    const Shared::PvpUserInfo& enemy = *PvpExtensions::GetEnemyPvpUserInfo(_user);
    // If there is no data on the looks, an empty list of bytes is read instead.
    const Framework::Bytes looks = enemy.CustomizeData.Value().value_or(Framework::Bytes());
    Framework::BinaryReadStream stream(looks);
    const bool isReadable = _style.ReadImage(stream);
    // Unreadable looks don't stop the duel: the character is still built, with the opponent's
    // equipment.
    if (!isReadable) {
      Engine::Logger::LogError("The opponent's looks can't be read.");
      _style.ReadValue({});  // some of the looks would be those of the opponent before
    }

    CharacterCustomizeBuilderFacade& builder = *_clientData.EnemyCustomizationBuilder;
    builder.Provider.SetStyle(_style, enemy.Equipments);
    co_await builder.FullRebuildCharacter(token);
    // After a cancellation the arena may be gone already, so its root must not be used.
    if (!token.IsCancelled()) _scene.Root()->InitCharacters();
  }

 private:
  // Belongs to PvpLoader, which therefore has to outlive this object.
  Shared::CharacterCustomizeData& _style;
  PvpSceneProvider& _scene;
  Shared::IUser& _user;
  ClientData& _clientData;
  Network::NetworkModel& _network;
  IConnectionTimeoutController& _timeout;
};

const Services<PvpLoader, PvpSceneProvider, PvpSceneRootController, PvpState, PvpScopeLoader> services;

}  // namespace Zendrik::Game
