/*
 * Follows one singleton component through its life: it is found before its own creation, displaces
 * a second copy, outlasts its scene and is replaced by a temporary one after its destruction. The
 * instance and IsTemporaryInstance are static, so they carry over from one step to the next.
 */
#include "Zendrik.Scripts/Common/Application/ComponentSingleton.h"

#include <gmock/gmock.h>

namespace Zendrik::Game {
namespace {

struct Music : ComponentSingleton<Music> {
  int Inits = 0;
  void OnInit() override { ++Inits; }
};
// Uses the music before that is created.
struct Dancer : Engine::Component {
  void OnCreated() override { EXPECT_EQ(Music::Instance().Inits, 1); }
};

TEST(ComponentSingleton, TheFirstOneStays) {
  Music::IsTemporaryInstance = false;  // as at the start of the game, also where this test is repeated
  Engine::World world;
  Engine::Scene& ball = world.OpenScene("ball");
  auto hall = std::make_unique<Engine::Object>("hall");
  // The dancer is added before the music, so that its OnCreated asks for the instance first.
  // OnInit must then run early, and not a second time.
  hall->Add<Dancer>();
  Music& first = hall->Add<Music>();
  Music& second = hall->AddChild("corner").Add<Music>();
  ball.Add(std::move(hall));
  EXPECT_EQ(&Music::Instance(), &first);
  EXPECT_EQ(first.Inits, 1);
  EXPECT_TRUE(second.IsDestroyed());
  // The surplus component is destroyed without being initialized.
  EXPECT_EQ(second.Inits, 0);
  world.CloseScene(ball);
  EXPECT_EQ(&Music::Instance(), &first) << "it outlasts its scene";
  EXPECT_FALSE(Music::IsTemporaryInstance);

  DestroyNow(first.Owner());
  // With no instance left, asking for one creates it and initializes it at once.
  Music& temporary = Music::Instance();
  EXPECT_TRUE(Music::IsTemporaryInstance);
  EXPECT_EQ(temporary.Inits, 1);
  EXPECT_THAT(temporary.Name(), testing::MatchesRegex("Temp Instance of Zendrik::Game::.*Music"));
}

}  // namespace
}  // namespace Zendrik::Game
