/*
 * Plays the board by its rules and checks that the scene shown for it agrees: road, chests,
 * scenery, walk splines, dice numbers, tile effects, enemies and pools. A test that needs a
 * certain spot first plays there with PlayUntil, which changes the state behind User and Graph,
 * then calls Open and looks at Views, Root or the services resolved from Path. Play may go on
 * after Open, and the views then follow the player. The checks of the road build on each other:
 * ExpectRoadAhead asks for room for a chest at each tile, which measures distances and compares
 * boxes taken from the prop templates.
 */
#include <array>
#include <map>
#include <set>

#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/RenderQueue.h"
#include "Engine/Rendering/Sprite.h"
#include "LocalGame/RandomMoves.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Zendrik.Scripts/Features/Board/Actors/Chests.h"
#include "Zendrik.Scripts/Features/Board/Areas/EnemiesViewService.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescriptionProvider.h"
#include "Zendrik.Scripts/Features/Board/Chunks/ChunkContainer.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathSplineProvider.h"
#include "Zendrik.Scripts/Features/Board/Steps/PathMovement.h"
#include "Zendrik.Scripts/Features/Board/Tests/PlaceTest.h"
#include "Zendrik.Scripts/Features/Board/Tiles/DrawPath.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TilePushMono.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileViewFactory.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

namespace Zendrik::Game {
namespace {

using Shared::ChunkType;
using testing::ElementsAre;
using testing::HasSubstr;

// Googletest makes a new fixture for each test, so Moves starts from the same arguments every time
// and the boxes kept in _parts are not shared between tests.
struct WalkedPlaceTest : PlaceTest {
  WalkedPlaceTest() {
    const auto chest = Application.Assets().Load<Engine::Object>("ChestCommon");
    Player.WaitUntil([&] { return chest.IsDone(); }, "the chest");
    // A clone goes into the scene, so the loaded template stays as it was while
    // ExpectRoomForAChest moves this one chest from tile to tile.
    Chest = Application.World().FirstScene().Add(chest.Result()->Clone()).Find<ChestCommonMono>();
  }
  // Plays by the rules alone, on the path that the player is on, until it holds.
  void PlayUntil(const std::function<bool()>& isThere) {
    // The condition is asked once before each move, so nothing is played if it holds already, and
    // it may itself do checks along the way. The limit turns a spot that can't be reached into an
    // error instead of an endless loop.
    for (int moves = 0; !isThere(); ++moves) {
      if (moves == 20'000) throw std::runtime_error("The player never got there");
      // Filled up before every choice, so that a long game doesn't stall for want of energy.
      User.GetCounter("energy").SetAmount(30);
      const Shared::ActionDescription& action = *Moves.Choose(User);
      // Actions named start_ lead to another path, as the first test uses them. One that is chosen
      // is dropped, but still counts as a move towards the limit.
      if (!action.Id().starts_with("start_")) action.Make(User);
    }
  }
  int Ahead(int steps, int side = 0) {
    int tile = Graph().CurrentTileId();
    for (; steps > 0; --steps) {
      const auto& children = Graph().Tiles[tile].Children;
      // A side beyond the last child is cut down to it: side 1 takes the second way at a fork and
      // the single child elsewhere. Each tile passed must have a child, or the index would be -1.
      tile = children[std::min(side, children.Count() - 1)].Value();
    }
    return tile;
  }
  bool IsAhead(ChunkType type, int steps) {
    return std::ranges::any_of(Graph().GetTilesForwardWithDistance(steps), [&](const Shared::TileAhead& tile) {
      // The list also holds the tiles nearer than this, hence the test for the exact distance.
      // Behind a fork, a match on either way is enough.
      return tile.Distance == steps && tile.Tile->ChunkType == type;
    });
  }
  // The boxes around the parts of a template, in its own axes.
  const std::vector<Engine::Matrix>& PartsOf(const std::string& address) {
    // An address counts as known even if it gave no boxes. The references handed out stay valid
    // while others are added, since a std::map doesn't move its elements.
    const auto [known, isNew] = _parts.try_emplace(address);
    std::vector<Engine::Matrix>& parts = known->second;
    if (!isNew) return parts;
    const auto load = Application.Assets().Load<Engine::Object>(address);
    Player.WaitUntil([&] { return load.IsDone(); }, address);
    Engine::Object& thing = *load.Result();
    Engine::RenderQueue queue;
    queue.Begin(EyeOver(thing.Position()));
    // Takes out the place that the template itself has, so that a caller can put the boxes
    // anywhere by multiplying with a matrix of its own.
    const Engine::Matrix toThing = thing.ToWorld().Inverse();
    thing.ForTree([&](Engine::Object& part) {
      for (const auto& component : part.Components()) {
        if (const auto* shown = dynamic_cast<const Engine::Renderer*>(component.get())) {
          shown->Draw(queue, part.ToWorld());
        }
      }
    });
    // The parts are drawn into a queue instead of being asked for their meshes, which works alike
    // for whatever kind of renderer they have. What isn't drawn as opaque gets no box.
    for (const Engine::Drawn& part : queue.Opaque()) {
      const Engine::Bounds& box = part.Mesh->Bounds();
      // Read from right to left: the cube of edge 1 becomes the box of the mesh, then goes to
      // where the part was drawn, then into the axes of the template.
      parts.push_back(toThing * part.ToWorld * Engine::Matrix(Engine::Placement{box.Center, {}, box.Size}));
    }
    return parts;
  }
  // Each matrix makes a box of the cube of edge 1. None of the first one's sides stands between them.
  static bool ReachesInto(const Engine::Matrix& box, const Engine::Matrix& other) {
    // Seen from the first box, that box is the cube from -0.5 to 0.5, so plain comparisons along
    // three axes will do. It needs a size other than 0 on each axis to have an inverse.
    const Engine::Matrix seen = box.Inverse() * other;
    return std::ranges::all_of(std::array{&Vector3::X, &Vector3::Y, &Vector3::Z}, [&](float Vector3::* axis) {
      const float reach = std::abs(seen.X.*axis) + std::abs(seen.Y.*axis) + std::abs(seen.Z.*axis);
      // Half the cube plus half of the other's extent is the least distance between centres that
      // keeps them apart. With a reach of 0.5 that is 0.75; at exactly 0.75 they touch, which
      // doesn't count.
      return std::abs(seen.Origin.*axis) < (1 + reach) / 2;
    });
  }
  // Whatever the area may put there.
  void ExpectClearOfAChest(const ChunkView& chunk, const Placeholder& place, int tile) {
    // The box spans 0.65 - 0.55 = 0.1 to 0.65 + 0.55 = 1.2 in height, so what lies flatter than
    // 0.1 above the chest's origin is no obstacle.
    const Engine::Matrix openChest = Chest->LandingObjectTransform().ToWorld() *
                                     Engine::Matrix(Engine::Placement{{0, 0.65f, 0.18f}, {}, {1.46f, 1.1f, 1.46f}});
    const Engine::Matrix there =
        chunk.Container()->Owner().ToWorld() *
        Engine::Matrix(Engine::Placement{place.Position, Engine::Rotation::FromEuler(place.Rotation), place.Scale});
    const auto& area = *Path->Resolve<PathAreaViewDescriptionProvider>().AreaViewDescription();
    const auto& lists = area.Rules->DescriptionSpawnProps->Props;
    // Goes through all the templates listed for this kind of place, not just the one that stands
    // there now, as another seed may pick another. The name has to be among the lists, since the
    // result of the search is used directly.
    for (const TemplateReference& prop :
         std::ranges::find(lists, place.Name, &Props::NamePosition)->ReferencePropsObject) {
      EXPECT_TRUE(std::ranges::none_of(PartsOf(prop.Key),
                                       [&](const Engine::Matrix& part) {
                                         // Asked both ways, because a turned box can seem to
                                         // overlap along the sides of one while a side of the
                                         // other stands between them. Boxes that are kept apart
                                         // solely across their edges still count as overlapping,
                                         // so the check errs on the strict side.
                                         return ReachesInto(openChest, there * part) &&
                                                ReachesInto(there * part, openChest);
                                       }))
          << prop.Key << " at " << place.Position.X << ", " << place.Position.Z << " of " << chunk.Container()->Name()
          << " reaches into the chest of tile " << tile;
    }
  }
  // What lies beside the road is another matter where it is large: it stands far off.
  void ExpectRoomForAChest(const TileView& tile) {
    // Init puts the shared chest at this tile. It has to come first, as the checks below read the
    // place of the chest from its transform.
    Chest->Init({.TargetTransform = &tile.GetTransform(), .NavigationSystem = Navigation.Get()});
    const auto expectAway = [&](Vector3 thing, float least, const std::string& name) {
      const Vector3 way = thing - Chest->LandingObjectTransform().Position();
      // Height is left out, so a thing far above or below still counts as near. A failed ASSERT
      // leaves just this lambda, and the remaining things are still checked.
      ASSERT_GT(std::hypot(way.X, way.Z), least) << name << " is in the way of the chest of tile " << tile.TileId();
    };
    for (const ChunkView* chunk : Views().CurrentChunkViews()) {
      // The walkable ground has coarse edges, which may push a chest by some centimetres.
      for (const TileViewPtr& other : chunk->GetTiles()) expectAway(other->Position(), 1.48f, "another tile");
      for (const Placeholder& prop : chunk->Container()->PlaceholdersProps) {
        if (prop.Name != "Grove" && prop.Name != "Tall") ExpectClearOfAChest(*chunk, prop, tile.TileId());
        // A tree hides what stands under it.
        if (prop.Name == "Tall") expectAway(chunk->Position() + prop.Position, 2, prop.Name);
      }
    }
  }
  // Looks straight down from 40 above. Each call adds one more camera to the first scene and
  // leaves it there.
  Engine::Camera& EyeOver(Vector3 place) {
    auto& eye = Application.World().FirstScene().Add("Eye").Add<Engine::Camera>();
    eye.Owner().SetPosition(place + Vector3{0, 40, 0});
    eye.Owner().SetRotation(Engine::Rotation::FromEuler({90, 0, 0}));
    return eye;
  }
  // The counter holds the steps of a roll that are still to be walked.
  bool Stands() { return User.GetCounter("step").Amount() == 0; }

  // Every tile that a roll can reach is shown one step from the one before, on ground that can be walked on.
  void ExpectRoadAhead() {
    std::vector<int> tiles{Views().GetCurrentTileView()->TileId()};
    for (const Shared::TileAhead& tile : Graph().GetTilesForwardWithDistance(5)) tiles.push_back(tile.TileId);
    for (const int tile : tiles) {
      ExpectRoomForAChest(*Views().GetTileView(tile));
      // The children of a tile 5 ahead are 6 ahead, so views are needed up to there.
      for (const auto& next : Graph().Tiles[tile].Children) {
        const Vector3 step = Views().GetTileView(next.Value())->Position() - Views().GetTileView(tile)->Position();
        ASSERT_NEAR(Length(step), 3, 0.35) << "after tile " << tile;
        // The length alone would allow a step sideways or back. With at most 3.35 in all and more
        // than 2 forward, a step goes less than 2.7 aside.
        ASSERT_GT(step.Z, 2);
      }
    }
  }
  int CountObjects() {
    int count = 0;
    Root().Owner().ForTree([&](Engine::Object&) { ++count; });
    return count;
  }

  LocalGame::RandomMoves Moves{1, LocalGame::RandomMoves::Bets::Lowest};
  Ref<ChestCommonMono> Chest;

 private:
  // Kept by address, because the road is checked anew on each tile and the same props come up
  // again and again.
  std::map<std::string, std::vector<Engine::Matrix>> _parts;
};

TEST_F(WalkedPlaceTest, TheRoadIsLaidAheadAndTakenUpBehindInEachArea) {
  for (const char* path : {"stage_1", "stage_2", "stage_3", "stage_4"}) {
    if (User.CurrentPath().Path().Id() != path) {
      // The path is changed between two walks, on a supply tile, and not in the middle of a roll.
      PlayUntil([&] { return Stands() && User.GetCurrentTile().Id() == "supply"; });
      User.GetCounter("last_open_path").SetAmount(3);
      Session->Resolve<ChangePathModel>().IsBoardStale = true;
      Configuration->Actions.Get(std::string("start_") + path).Make(User);
      ASSERT_EQ(User.CurrentPath().Path().Id(), path);
    }
    Open();
    // The scene of the path before must be gone, not just hidden behind the new one.
    ASSERT_EQ(Session->Resolve<SceneManager>().LoadedScenes().size(), 1u);
    std::set<ChunkType> met;
    int steps = 0, tile = Graph().CurrentTileId(), objectsAtHalf = 0;
    // The condition doubles as the check along the way, since PlayUntil asks it before every move.
    PlayUntil([&] {
      if (std::exchange(tile, Graph().CurrentTileId()) == tile) return false;
      ExpectRoadAhead();
      EXPECT_LE(Views().CurrentChunkViews().size(), 4u);
      met.insert(Graph().GetChunkType(tile));
      if (++steps == 150) objectsAtHalf = CountObjects();
      // Stops at the first failure, which would otherwise be reported again for hundreds of tiles.
      return steps == 300 || HasFailure();
    });
    // A std::set is sorted, so this is the order of the enum's values and not the order in which
    // the chunks were met.
    EXPECT_THAT(met, ElementsAre(ChunkType::Boss, ChunkType::Crossroad, ChunkType::Default));
    // The second 150 tiles may add less than a tenth to the objects counted after the first 150; a
    // road that kept its old chunks would grow far more.
    EXPECT_LT(CountObjects(), objectsAtHalf * 1.1) << "what lies behind is used again";
    const Vector3 onTheRoad = Views().GetCurrentTileView()->Position() + Vector3{0, 0, 1};
    EXPECT_LT(Distance(Navigation->GetNavMeshPoint(onTheRoad), onTheRoad), 0.4);
  }
}

TEST_F(WalkedPlaceTest, StartsAgainJustPastAForkThatFollowsAFork) {
  PlayUntil([&] {
    // The list starts with the tile stood on, so index 1 is the tile just left and the last one is
    // the farthest back that is remembered.
    const std::vector<int> behind = Graph().GetPathBehindReversed();
    return behind.size() > 2 && Graph().GetTile(behind[1])->AsFork() && Graph().GetTile(behind.back())->AsFork();
  });
  Open();
  ExpectRoadAhead();
}

TEST_F(WalkedPlaceTest, StartsAgainAtTheExitThatWasTaken) {
  // The game's two ways meet again; here they don't.
  const auto crossroad = Application.Assets().Load<LandingChunkContainer>("CrossroadChunk");
  Player.WaitUntil([&] { return crossroad.IsDone(); }, "the chunk");
  // This changes the loaded template and must come before Open, which builds the road from it.
  // With the first exit 50 aside, a road laid on from the wrong exit would miss the 3 units
  // expected below by far.
  crossroad.Result()->EndPointChunk[0]->SetLocalPosition({-50, 0, 20});

  PlayUntil([&] {
    const std::vector<int> behind = Graph().GetPathBehindReversed();
    const Shared::TileNodeData* fork = behind.size() > 7 ? &Graph().Tiles[behind[7]] : nullptr;
    // The fork lies 7 tiles back, and the tile after it must be its second child, the one whose
    // exit was not moved.
    return fork && fork->Children.Count() == 2 && fork->Children[1].Value() == behind[6];
  });
  Open();
  const TileViewPtr before = Views().GetTileView(Graph().GetPathBehindReversed()[1]);
  EXPECT_NEAR(Distance(before->Position(), Views().GetCurrentTileView()->Position()), 3, 0.35);
}

TEST_F(WalkedPlaceTest, ThePlayerFindsTheSameSceneryAgain) {
  const auto scenery = [&] {
    std::vector<std::string> seen;
    for (const ChunkView* chunk : Views().CurrentChunkViews()) {
      seen.push_back(chunk->Container()->Name());
      for (const auto& prop : chunk->Container()->Owner().Children()) {
        // The count of components tells apart things that have the same name.
        seen.push_back(prop->Name() + std::to_string(prop->Components().size()));
      }
    }
    return seen;
  };
  Open();
  const auto first = scenery();
  Open();
  EXPECT_EQ(scenery(), first);
  // Nobody has moved, so the seed alone makes the difference.
  User.GetCounter("path_area_seed").Add(1);
  Open();
  EXPECT_NE(scenery(), first);
}

TEST_F(WalkedPlaceTest, TheGroundShowsEachChannelThatHasATexture) {
  Open();
  const ChunkContainer& chunk = *Views().CurrentChunkViews().front()->Container();
  // Read before the new look is applied, to tell at the end whether this colour is still in use.
  const Engine::Color verge = chunk.GroundMeshRender->OwnMaterial().GetColor("_GTint"), red{1, 0, 0, 1};
  Engine::Texture pebbles;
  pebbles.Size = {2, 1};
  pebbles.Pixels = {255, 255, 255, 255, 200, 200, 200, 255};
  CustomizationChunkData look;
  look.RChannel = {red, pebbles, {2, 3}};
  // A tint without a texture. It must change nothing, so the ground is still drawn once in the
  // colour read above.
  look.GChannel.TintColor = red;
  ChunkMaterialSystem::ApplyCustomizationToChunk(chunk, look);

  Engine::RenderQueue queue;
  queue.Begin(EyeOver(chunk.Owner().Position() + Vector3{0, 0, 9}));
  chunk.GroundMeshRender->Draw(queue, chunk.GroundMeshRender->Owner().ToWorld());
  queue.End();
  const auto isRoad = [&](const Engine::Drawn& drawn) { return drawn.Surface.Picture == &pebbles; };
  const auto road = std::ranges::find_if(queue.Opaque(), isRoad);
  ASSERT_NE(road, queue.Opaque().end());
  EXPECT_EQ(road->Surface.Color, red);
  EXPECT_EQ(road->Surface.Window, (Engine::Vector4{0, 0, 2, 3}));
  EXPECT_EQ(std::ranges::count(queue.Opaque(), verge, [](const auto& drawn) { return drawn.Surface.Color; }), 1);
}

TEST_F(WalkedPlaceTest, ALoadThatIsCalledOffLeavesNoScene) {
  Framework::CancellationSource source;
  const Awaiter<PathSceneRoot*> load = Session->Resolve<PathLoader>().Load(source.Token(), {});
  // Makes sure that the cancellation meets a load that is still under way.
  ASSERT_FALSE(load.IsCompleted());
  source.Cancel();
  Player.WaitUntil([&] { return load.IsCompleted(); }, "the load");
  // A load that was called off ends with a null result, not with an exception, and some frames may
  // pass before it does.
  EXPECT_EQ(load.GetResult(), nullptr);
  EXPECT_EQ(Application.World().Find<PathSceneRoot>(), nullptr);
}

TEST_F(WalkedPlaceTest, AWalkEndsAtAForkAndGoesOnDownTheChosenSide) {
  // Nobody walks on from what is still open.
  const auto canRoll = [&] { return Configuration->Actions.Get("dice_roll").Requirement->IsMet(User); };
  PlayUntil(
      [&] { return Stands() && canRoll() && IsAhead(ChunkType::Default, 1) && IsAhead(ChunkType::Crossroad, 2); });
  Open();
  auto& splines = Path->Resolve<PathSplineProvider>();
  const auto& walk = splines.SplineData();
  splines.UpdateSpline();
  EXPECT_EQ(walk.Value()->Length, 0);
  // Even with no step to go there is a spline, so its knots say nothing about the length of the
  // walk.
  EXPECT_EQ(walk.Value()->PathSpline.Knots().size(), 4u);

  User.GetCounter("step").SetAmount(5);
  splines.UpdateSpline();
  // Of the 5 steps just 2 are walked, as the fork lies 2 ahead and no way is chosen yet.
  EXPECT_EQ(walk.Value()->Length, 2);
  EXPECT_EQ(walk.Value()->LastStepTile->TileId(), Ahead(2));
  EXPECT_EQ(Views().GetLastVisibleTile(Views().GetCurrentTileView(), 4)->TileId(), Ahead(2));
  // At the fork itself, the camera looks between the two ways.
  const Vector3 left = Views().GetTileView(Ahead(3, 0))->Position(),
                right = Views().GetTileView(Ahead(3, 1))->Position();
  EXPECT_LT(Distance(Views().GetPointAhead(Views().GetTileView(Ahead(2)), 4), (left + right) / 2), 0.01);
  // Who comes to meet the character is on a road, too, where none is chosen yet.
  const std::vector<Vector3> wayTo = Views().GetWayTo(*Views().GetCurrentTileView(), 5, 13);
  ASSERT_EQ(wayTo.size(), 3u);
  // The way runs towards the character, from the tile 4 ahead down to the fork 2 ahead, and takes
  // the first branch.
  EXPECT_EQ(wayTo.front(), Views().GetTileView(Ahead(4, 0))->Position());
  EXPECT_EQ(wayTo.back(), Views().GetTileView(Ahead(2))->Position());
  const Vector3 start = walk.Value()->PathSpline.Position(walk.Value()->StartPosValue);
  EXPECT_LT(Distance(start, Views().GetCurrentTileView()->Position()), 0.01);

  // Two steps lead to the fork and 5 - 2 = 3 are left for the way on the right. The spline follows
  // the choice without a call of UpdateSpline.
  for (const char* action : {"make_step", "make_step", "path_decision_right"})
    Configuration->Actions.Get(action).Make(User);
  EXPECT_EQ(walk.Value()->Length, 3);
  EXPECT_EQ(walk.Value()->LastStepTile->TileId(), Ahead(3, 1));
}

TEST_F(WalkedPlaceTest, AWalkEndsAtABossAndGoesOnFromThere) {
  // A boss right ahead cuts the 4 steps to 1. Once the player stands there, the other 3 are laid
  // out with no choice to be made.
  PlayUntil([&] { return Stands() && User.GetCurrentTile().Id() == "supply" && IsAhead(ChunkType::Boss, 1); });
  Open();
  auto& splines = Path->Resolve<PathSplineProvider>();
  User.GetCounter("step").SetAmount(4);
  splines.UpdateSpline();
  EXPECT_EQ(splines.SplineData().Value()->Length, 1);

  Configuration->Actions.Get("make_step").Make(User);
  splines.UpdateSpline();
  EXPECT_EQ(splines.SplineData().Value()->Length, 3);
}

TEST_F(WalkedPlaceTest, NumbersLieOnBothBranchesUntilOneIsChosen) {
  const auto shown = [&] {
    std::string numbers;
    const DrawPath& drawer = *Root().PathDrawer;
    for (const auto* values : {&drawer.DiceFirstVariantValues, &drawer.DiceSecondVariantValues}) {
      // Gives twelve characters, six for each branch: the digit where a number is shown, a dot
      // where it is hidden.
      for (std::size_t i = 0; i < values->size(); ++i) numbers += (*values)[i]->IsShown() ? char('1' + i) : '.';
    }
    return numbers;
  };
  PlayUntil([&] { return Stands() && IsAhead(ChunkType::Default, 1) && IsAhead(ChunkType::Crossroad, 2); });
  Open();
  Root().UpdatePathDiceValues(Views(), User, Graph().CurrentTileId());
  // The tiles 1 and 2 ahead belong to both ways, so their numbers are shown once and the second
  // row starts with 3.
  EXPECT_EQ(shown(), "123456..3456") << "on the way to the fork";

  PlayUntil([&] { return User.GetCurrentTile().AsFork(); });
  Open();
  Root().UpdatePathDiceValues(Views(), User, Graph().CurrentTileId());
  EXPECT_EQ(shown(), "123456123456");
  const Vector3 fourth = Root().PathDrawer->DiceSecondVariantValues[3]->Owner().Position();
  EXPECT_LT(Distance(fourth, Views().GetTileView(Ahead(4, 1))->Position()), 1.5);
  // Hides all but the 3 on both branches; then HidePathFork(0) takes the first branch away and
  // leaves the other as it is.
  Root().HideDiceNumbers(3);
  EXPECT_EQ(shown(), "..3.....3...");
  Root().HidePathFork(0);
  EXPECT_EQ(shown(), "........3...");

  Configuration->Actions.Get("path_decision_right").Make(User);
  Root().UpdatePathDiceValues(Views(), User, Graph().CurrentTileId());
  EXPECT_EQ(shown(), "......123456");

  // The player still stands on the fork, so side 0 is the way not taken. All of it up to 6 ahead
  // counts as passed, while the chosen way stays open.
  Views().DisableTilesAfter(true, Ahead(1, 0));
  EXPECT_TRUE(Views().GetTileView(Ahead(6, 0))->IsPassed().Value());
  EXPECT_FALSE(Views().GetTileView(Ahead(1, 1))->IsPassed().Value());
}

TEST_F(WalkedPlaceTest, APassedTileStaysFadedAndComesBackFromThePoolFresh) {
  Open();
  const auto iconOf = [](const TileViewPtr& tile) {
    return tile->GetTransform().Find<TilePushMono>()->TileIconRenderer;
  };
  const TileViewPtr passed = Views().GetTileView(Ahead(1)), stoodOn = Views().GetTileView(Ahead(2));
  const TileViewPtr waiting = Views().GetTileView(Ahead(3));
  passed->SetPass(false);
  ASSERT_TRUE(stoodOn->TrySetViewState(TileView::State::Default, "box_2"));
  Await(stoodOn->PlayStand());
  EXPECT_EQ(dynamic_cast<Engine::SpriteRenderer&>(*iconOf(stoodOn)).Sprite->Name(), "ChestPicture");

  Views().Hide();
  // Fading takes some frames, so the colours are read after it has run its course.
  Player.Frames(15);
  EXPECT_EQ(iconOf(waiting)->Color.A, 0);
  Views().Show();
  Player.Frames(15);
  EXPECT_EQ(iconOf(waiting)->Color.A, 1);
  // Showing the board again must not bring back the icons of tiles that are done with.
  EXPECT_EQ(iconOf(passed)->Color.A, 0);
  EXPECT_EQ(iconOf(stoodOn)->Color.A, 0);

  // Held apart from the view, which is disposed when the tile falls behind, while its object
  // returns for another tile. Being active again shows that it is in use once more.
  const Ref<Engine::Renderer> icon = iconOf(passed);
  PlayUntil([&] { return passed->IsDisposed() && icon->IsActiveInScene(); });
  Player.Frames(15);
  EXPECT_EQ(icon->Color.A, 1);
  EXPECT_THAT([&] { passed->SetPass(true); }, testing::ThrowsMessage<Framework::Error>(HasSubstr("tile 0:")));
}

// The least that a tile effect needs: it runs until it is disabled, so a test can see when its
// tile ends it.
struct NotedTileEffect : LandingZoneObject {
  static constexpr Members<> DeclareFields{};
  bool IsCurrentProcess() const override { return !_isDisabled; }
  void SpeedUp() override {}
  void Death(ICharacterObject*, Shared::SharedAwardResult, AudioManager*, Engine::Camera*) override {}
};

TEST_F(WalkedPlaceTest, EffectsComeAndGoWithTheStatesOfTheirTile) {
  using enum TileStateType;
  Open();
  Engine::Object effect("Effect");
  effect.Add<NotedTileEffect>();
  auto& pools = Path->Resolve<PoolManager>();
  pools.Warm("Effect", effect, 0);
  const TileViewPtr tile = Views().GetTileView(Ahead(1));
  auto& look = const_cast<TileViewState&>(Path->Resolve<TileViewStatesProvider>().LookOf(tile->Tile()));
  look.TileVFXPrefabs = {};
  // The idle effect names Stand as the state that ends it, and its last flag lets it outlast
  // ClearLandingZoneObjects(false). The effect for Stand has neither.
  look.TileVFXPrefabs.Set(Idle, {{"Effect"}, 0, Stand, true});
  look.TileVFXPrefabs.Set(Stand, {{"Effect"}});

  // No effect is set for Dead, so there is nothing to spawn.
  EXPECT_FALSE(tile->TrySpawnVFX(Dead, pools, true));
  ASSERT_TRUE(tile->TrySpawnVFX(Idle, pools, true));
  const LandingZoneObject& idle = *tile->GetRentVFX(Idle);
  EXPECT_LT(Distance(idle.Owner().Position(), tile->Position()), 0.001);
  EXPECT_TRUE(idle.IsCurrentProcess());
  ASSERT_TRUE(tile->TrySpawnVFX(Stand, pools, true));
  EXPECT_FALSE(idle.IsCurrentProcess());

  const LandingZoneObject& first = *tile->GetRentVFX(Stand);
  tile->TrySpawnVFX(Stand, pools, true);
  EXPECT_FALSE(first.IsActiveInScene()) << "the second takes its place";

  tile->ClearLandingZoneObjects(false);
  EXPECT_EQ(tile->GetRentVFX(Stand), nullptr);
  EXPECT_EQ(tile->GetRentVFX(Idle), &idle);
  tile->ClearLandingZoneObjects(true);
  EXPECT_FALSE(idle.IsActiveInScene());
}

TEST_F(WalkedPlaceTest, EnemiesLookAsTheStageAndThePlayersMemoryAllow) {
  Open();
  NpcsTypeConfiguration type;
  type.Ids = {"npc"};
  const auto look = [](const char* key, bool firstShow, int weight = 1) {
    NpcViewConfiguration made;
    made.Template.Key = key;
    made.FirstShow = firstShow;
    made.Weight = weight;
    return made;
  };
  NpcsPoolConfiguration pool;
  pool.Type = type;
  // The lists add up: stage 2 has just the one from 0, stage 3 has both. A weight of 0 keeps an
  // entry from being drawn.
  pool.Stages = {{0, {look("plain", false), look("never", true, 0), look("", true)}}, {3, {look("new", true)}}};
  NpcsContainer npcs;
  npcs.Pools = {pool};
  Path->Resolve<PathAreaViewDescriptionProvider>().AreaViewDescription()->NpcsContainer = npcs;
  auto& enemies = Path->Resolve<EnemiesViewService>();
  // Has to follow the change of the description, from which the service takes its pools.
  enemies.Load();

  EXPECT_EQ(enemies.GetRandomNpcViewConfiguration("npc", true, 2)->Template.Key, "plain");
  EXPECT_EQ(enemies.GetRandomNpcViewConfiguration("npc", true, 3)->Template.Key, "new");
  // At stage 3 the new one is held back when the second argument is false, until the player's data
  // lists it as shown.
  EXPECT_EQ(enemies.GetRandomNpcViewConfiguration("npc", false, 3)->Template.Key, "plain");
  EXPECT_THROW(enemies.GetRandomBossViewConfiguration("other", 3), Framework::Error);

  Client.ZombiesData.AddShownZombie("new");
  std::set<std::string> seen;
  PlayUntil([&] {
    const NpcViewConfiguration* picked = enemies.GetRandomNpcViewConfiguration("npc", false, 3);
    // Two calls on the same tile must agree, so the pick can't be a fresh roll per call. It still
    // varies along the road, where both kinds turn up.
    EXPECT_EQ(enemies.GetRandomNpcViewConfiguration("npc", true, 3), picked);
    seen.insert(picked->Template.Key);
    return Graph().CurrentTileId() > 30;
  });
  EXPECT_THAT(seen, ElementsAre("new", "plain"));
}

TEST_F(WalkedPlaceTest, APoolLastsAsLongAsOneOfItsIds) {
  Engine::Object& root = Application.World().FirstScene().Add("Pools");
  Engine::Object first("First"), second("Second");
  PoolManager pools(root);
  pools.Warm("a", first, 2);
  pools.Warm("b", first, 1);
  const Ref<Engine::Object> idle = root.FindChild("[Pool] First");
  // Ids with the same template share one pool, which holds the larger number asked for, 2, and not
  // the sum of 3.
  EXPECT_EQ(idle->Children().size(), 2u);
  pools.Warm("a", second, 1);
  // The id b still uses the old pool. When b moves on as well, the pool is destroyed, which a Ref
  // shows by turning false.
  EXPECT_TRUE(idle);
  pools.Warm("b", second, 1);
  EXPECT_FALSE(idle);
  EXPECT_EQ(pools.Rent<Engine::Component>("b", true).Instance->Name(), "Second");
  EXPECT_THAT([&] { pools.Rent<Engine::Component>("c", true); },
              testing::ThrowsMessage<Framework::KeyNotFoundError>("id not found c"));
}

}  // namespace
}  // namespace Zendrik::Game
