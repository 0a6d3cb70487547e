/*
 * Plays a combat scenario frame by frame against fighters that record their orders instead of
 * animating. Begin casts one fighter for each side with a scripted list of events and starts the
 * scenario; Run then moves the game one frame at a time and ticks the fight until it ends. Each
 * order passes through the fighter's Note into the shared Notes, stamped with Frame, so that a
 * test compares plain lines such as "10 hero attacks". Begin has to come before Run, since it
 * creates Fight and both fighters.
 */
#include <fmt/format.h>

#include "Orvane.Local.Shared/Combats/CombatCharacterData.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/CombatScreen.h"
#include "Zendrik.Scripts/Features/Board/Fights/CombatScenario.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {
namespace {

// Writes down what it is told to do, with the number of the frame.
struct ScriptedFighter : Engine::Component, ICharacterObject {
  // Has to be set before the fight gives its first order, since calling an empty std::function
  // throws.
  std::function<void(std::string)> Note;
  // A test sets it by hand to stand for an animation that is still going.
  bool IsBusy = false;

  Engine::Object& LandingObjectTransform() const override { return Owner(); }
  Vector3 HitPoint() const override { return {}; }
  bool IsCurrentProcess() const override { return IsBusy; }
  void SpeedUp() override {}
  void SetDeathAnimationSettings(DeathAnimationSettings*) override {}
  void SetActive(bool, AudioManager*, NavigationSystem*) override { Note("spawns"); }
  void Move(NavigationSystem&, const Vector3& to, float time) override {
    Note(fmt::format("goes to {:.1f} in {:.1f}", to.Z, time));
  }
  void Attack(ICharacterObject&, bool skips, AudioManager*) override { Note(skips ? "attacks at once" : "attacks"); }
  void GetHit(const Vector3&, std::int64_t damage, std::int64_t) override { Note(fmt::format("loses {}", damage)); }
  void Death(ICharacterObject*, Shared::SharedAwardResult, AudioManager*, Engine::Camera*) override { Note("dies"); }
  void Idle() override { Note("rests"); }
};

class CombatPlaybackTest : public GameTest {
 protected:
  using Event = Shared::CombatEvent;

  CombatPlaybackTest() { Start(); }

  // A tick lasts a little less than a frame.
  void Begin(std::vector<Event> hero, std::vector<Event> zombie, bool isOnBoard = true) {
    Frame = 0;
    Notes.clear();
    // With these rates a move of {150, 30} covers 150 × 0.01 = 1.5 and lasts 30 × 0.033 = 0.99,
    // which the note rounds to 1.0.
    Fight = Get<ScenarioFactory>().CreateCombatScenario(
        {.Center = {0, 0, -2},
         .Parameters = {.TimeRate = 0.033f, .DistanceRate = 0.01f},
         .FirstTeam = {Cast(Hero, "hero", CharacterType::Player, std::move(hero))},
         .SecondTeam = {Cast(Zombie, "zombie", CharacterType::Default, std::move(zombie))},
         .Screen = Get<LandingCombatScreenUIPresenter>(),
         .Board = isOnBoard ? Get<PathSceneProvider>().Root() : nullptr});
    Fight->Start();
  }

  // Whether it has finished within so many frames.
  bool Run(int frames) {
    while (frames-- > 0) {
      // The frame passes and is counted before the tick, so the notes of the first tick carry the
      // number 1.
      Player.Frames(1);
      ++Frame;
      if (Fight->EvaluateTick()) return true;
    }
    return false;
  }

  ScenarioPtr Fight;
  ScriptedFighter *Hero = nullptr, *Zombie = nullptr;
  std::vector<std::string> Notes;
  int Frame = 0;

 private:
  ScenariosCharacterData Cast(ScriptedFighter*& fighter, std::string name, CharacterType type,
                              std::vector<Event> events) {
    fighter = &Application->World().FirstScene().Add(name).Add<ScriptedFighter>();
    fighter->Owner().SetPosition({0, 0, 9});
    fighter->Note = [this, name](std::string what) { Notes.push_back(fmt::format("{} {} {}", Frame, name, what)); };
    return {.Character = fighter,
            .Result = {std::make_shared<Shared::CombatCharacterData>(), std::move(events)},
            .CharacterType = type,
            .PositionShift = {0, 0, 2}};
  }
};

TEST_F(CombatPlaybackTest, BeginsEventsAtTheirTicksOneAFrameAndWaitsOnlyForTheDead) {
  Get<LandingCombatScreenUIPresenter>().ShowView();
  Player.Wait("CombatScreen");  // it has the enemies' health bars
  Begin({{10, Event::Attack{0}}, {10, Event::DealDamage{0, 9, 9}}, {10, Event::DealDamage{0, 9, 0}}},
        {{0, Event::Spawn{}}, {0, Event::Move{150, 30}}, {20, Event::Died{0}}});
  // Both stay busy for 30 frames, yet the events begin on time. At the end the busy zombie, which
  // has died, holds the fight open, while the busy hero does not.
  Hero->IsBusy = Zombie->IsBusy = true;
  EXPECT_FALSE(Run(30));
  Zombie->IsBusy = false;
  EXPECT_TRUE(Run(1));
  // The three events of tick 10 take the frames 10, 11 and 12; the first blow leaves no note.
  EXPECT_THAT(Notes, testing::ElementsAre("1 zombie spawns", "2 zombie goes to 1.5 in 1.0", "10 hero attacks",
                                          "12 zombie loses 9", "20 zombie dies", "31 hero rests"));
  EXPECT_FALSE(Player.Shown("Bars/HealthBar")) << "the zombie has no health left";
}

TEST_F(CombatPlaybackTest, BetweenPlayersTheClockWaitsForOneWhoIsBusy) {
  // The hero begins at frame 11, as soon as he is free, and the zombie at 13: the ticks 3 and 5
  // stay two apart.
  Begin({{3, Event::Attack{0}}}, {{5, Event::Attack{0}}}, false);
  Hero->IsBusy = true;
  EXPECT_FALSE(Run(10));
  Hero->IsBusy = false;
  EXPECT_TRUE(Run(4));
  EXPECT_THAT(Notes, testing::IsSupersetOf({"11 hero attacks", "13 zombie attacks"}));
}

TEST_F(CombatPlaybackTest, SkipsToTheDecidingBlow) {
  // A won fight jumps to the blow at tick 110: what came earlier is done at once and the death
  // follows a frame later. When the hero dies, the jump goes no further than the zombie's attack
  // at 100, so the blow lands at frame 10 and the death comes at 11.
  const Event move{50, Event::Move{150, 30}}, attack{100, Event::Attack{0}}, hit{110, Event::DealDamage{0, 9, 0}},
      death{111, Event::Died{0}};
  const struct {
    const char* Name;
    std::vector<Event> Hero, Zombie;
    std::vector<std::string> Expected;
  } cases[] = {
      {"won", {attack, hit}, {move, death}, {"1 hero attacks at once", "1 zombie goes to 1.5 in 0.0", "2 zombie dies"}},
      {"lost", {death}, {attack, hit}, {"1 zombie attacks", "10 hero loses 9", "11 hero dies"}},
      {"both die", {attack, hit, death}, {attack, hit, death}, {"1 zombie attacks", "11 hero dies", "11 zombie dies"}},
  };
  for (const auto& each : cases) {
    Begin(each.Hero, each.Zombie);
    Fight->SpeedUp();
    EXPECT_TRUE(Run(12)) << each.Name;
    EXPECT_THAT(Notes, testing::IsSupersetOf(each.Expected)) << each.Name;
  }
}

}  // namespace
}  // namespace Zendrik::Game
