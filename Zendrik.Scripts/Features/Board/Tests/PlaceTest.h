/*
 * Builds a session scope around a new user and, on request, a board scope inside it, so that tests
 * work with real services. The constructor prepares the user, a navigation object and the sounds,
 * then hands them to the session. Open loads the scene, creates the child scope Path and runs its
 * loader and starter, so a test has to call it before Root or Views. Asynchronous steps go through
 * Await, which holds the test until they are completed.
 */
#pragma once

#include <gmock/gmock.h>

#include "Engine/Application/Application.h"
#include "Engine/Navigation/NavMeshSurface.h"
#include "Engine/Play/Player.h"
#include "Engine/Scopes/Scope.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "LocalGame/GameConfiguration.h"
#include "LocalGame/NewPlayer.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Features/Board/Loading/ChangePathModel.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathDataProvider.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/World/Navigation/NavigationSystem.h"

namespace Zendrik::Game {

// The game's own board around a new player, without anybody on it and without a screen. A logged error fails the test.
class PlaceTest : public testing::Test {
 protected:
  PlaceTest() {
    LocalGame::SetUpNewPlayer(User, 3, 1'800'000'000'000);
    User.ActivateAll();
    Engine::Object& ground = Application.World().FirstScene().Add("Navigation");
    ground.Add<Engine::NavMeshSurface>();
    Navigation = ground.Add<NavigationSystem>();
    Await(Sounds.Load());
    // Built last, because the builder dereferences Navigation, which is set just above.
    Session.emplace("Session", [this](Engine::ScopeBuilder& builder) {
      builder.AddInstance(User);
      builder.AddInstance(*Navigation);
      builder.AddInstance(Audio);
      builder.AddInstance(Client);
      AddAll(builder, {"SceneManager", "ScenariosService", "PublicIdProvider", "PathLoader", "PathSceneProvider",
                       "PathDataProvider", "ChangePathModel"});
    });
  }
  ~PlaceTest() override {
    // The session ends first, while the user, the audio and the navigation that it was given still
    // exist.
    Session->Dispose();
    Player.Frames(1);
    ViewDescriptionManager::ReleaseAll();
    User.DeactivateAll();
  }

  static void AddAll(Engine::ScopeBuilder& builder, std::initializer_list<std::string_view> names) {
    // The result of Find is dereferenced unchecked, so each name must belong to a registered
    // service class.
    for (const std::string_view name : names) builder.Add(*Engine::ServiceClass::Find(name));
  }
  void Await(const Awaiter<>& load) {
    Player.WaitUntil([&] { return load.IsCompleted(); }, "a load");
    load.GetResult();
  }

  // As at a start of the client, or after a change of path.
  void Open() {
    auto& scene = Session->Resolve<PathSceneProvider>();
    // Path is null on the first call, so there is nothing to unload. Later, the old scope ends
    // before the scene that it worked on is unloaded.
    if (Path) {
      Path->Dispose();
      Await(scene.Unload());
    }
    Session->Resolve<ChangePathModel>().IsBoardStale = false;
    Await(scene.Load());
    Path = Session->CreateChild("Path", [](Engine::ScopeBuilder& builder) {
      AddAll(builder, {"TileSelector", "PathRootProvider", "TileViewStatesProvider", "PathAreaViewDescriptionProvider",
                       "PoolManagerInitializer", "ChunkFactory", "TileViewFactory", "ChunksManager", "PathViewManager",
                       "PathSplineProvider", "EnemiesViewService", "RuntimePoolManager", "RuntimePropsGenerator",
                       "ChunkViewFactory", "PathScopeLoader"});
    });
    // The starter runs only after the loader has completed.
    Await(Path->Resolve<IScopeLoader<PathInstaller>>().ScopeLoadAsync({}));
    Await(Path->Resolve<IScopeStarter<PathInstaller>>().ScopeStartAsync({}));
    for (const Ref<Engine::Object>& shown : Root().RootObjects) shown->SetActive(true);
    // The result is dropped: this call just has the view manager resolved before Open returns.
    Views();
  }

  PathSceneRoot& Root() { return *Session->Resolve<PathSceneProvider>().Root(); }
  PathViewManager& Views() { return Path->Resolve<PathViewManager>(); }
  Shared::PathGraphData& Graph() { return User.CurrentPath().GraphData; }

  // Members are destroyed in reverse order, so the folder outlives the application that uses it.
  Engine::TemporaryFolder Data;
  Engine::Application Application{{Data, "Content"}};
  Engine::Player Player;
  std::unique_ptr<Shared::Metadata> Configuration = LocalGame::LoadConfiguration();
  Shared::UserClientData User{*Configuration};
  AudioReferences Sounds;
  AudioManager Audio{Sounds};
  ClientData Client;
  Ref<NavigationSystem> Navigation;
  // Empty until the constructor body fills it, since it needs the members above.
  std::optional<Engine::Scope> Session;
  Ref<Engine::Scope> Path;
};

}  // namespace Zendrik::Game
