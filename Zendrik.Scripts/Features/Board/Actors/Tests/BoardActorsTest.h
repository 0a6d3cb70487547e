/*
 * Fixture for tests that put actors on the board of a running game. SetUp starts the game and
 * moves the character's landing point to the current tile. A test then takes an actor from the
 * pools with Rent, which initialises it with a context from OnTile, and lets frames run with Pass.
 */
#pragma once

#include "Engine/Frames/Time.h"
#include "Engine/Rendering/Camera.h"
#include "Orvane.Local.Shared/Albums/CollectionsService.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/Pools/PoolManager.h"
#include "Zendrik.Scripts/Features/Board/Actors/Chests.h"
#include "Zendrik.Scripts/Features/Board/Actors/Enemies.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileView.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Navigation/NavigationSystem.h"

namespace Zendrik::Game {

// The running game with its own content; the test plays the part of the scenarios.
class BoardActorsTest : public GameTest {
 protected:
  void SetUp() override {
    // This has to come first, because Character and Tile look up objects of the running game.
    Start();
    Character().LandingObjectTransform().SetPosition(Tile().Position());
  }

  UserCharacterMono& Character() const { return *Get<PathSceneProvider>().Root()->Character; }
  Engine::Object& Tile() const { return Get<PathViewManager>().GetCurrentTileView()->GetTransform(); }
  LandingZoneObjectContext OnTile(float distance = 0) const {
    return {&Tile(), &Get<AudioManager>(), &Get<NavigationSystem>(), distance};
  }
  // The check is for exactly EnemyCommonMono, so a class derived from it would be rented with
  // true.
  template <class T>
  T& Rent(std::string_view address, const LandingZoneObjectContext& context) {
    // As in a fight, an enemy has to switch itself on.
    T& rented = *Get<PoolManager>().Rent<T>(std::string(address), !std::is_same_v<T, EnemyCommonMono>).Component;
    rented.Init(context);
    return rented;
  }
  Shared::SharedAwardResult Supply(std::int64_t amount) const {
    // An amount of 5 gives a result with 100 and 105.
    return std::make_shared<Shared::CounterReward::Result::Long>(User().Metadata().Counters.Get("supply"), 100,
                                                                 100 + amount);
  }
  // Runs whole frames, so it may overshoot by part of one; with zero seconds it runs none.
  void Pass(double seconds) {
    for (const double end = Engine::Time::Now() + seconds; Engine::Time::Now() < end;) Player.Frames(1);
  }
};

}  // namespace Zendrik::Game
