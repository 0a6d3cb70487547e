/*
 * Tests the screens and widgets of fights: the enemy icon and power, the health bars, and the boss
 * screen from its opening to its reward. Apart from the plain icon test, they run in a started
 * game and check what the player can see, frame by frame. Tests that need a saved boss quit the
 * game, change the server's user and start again. The others work with the running game directly.
 */
#include "Engine/Interface/Image.h"
#include "Engine/Rendering/Camera.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Zendrik.Scripts/Features/Board/Fights/Boss/BossFightScreenEntry.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/PvpCombatScreen.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/ZombiePowerWidget.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Interface/HealthBars/HealthBars.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

using testing::HasSubstr;

class FightScreensTest : public GameTest {
 protected:
  // The game is already running when a test begins, so a test that prepares saved data must call
  // Quit first.
  void SetUp() override { Start(); }

  // Anybody will do for an enemy.
  UserCharacterMono& Fighter() { return *Get<PathSceneProvider>().Root()->Character; }
  // Waits for the bar to appear. The result is a share of the full bar, so 150 of 200 health gives
  // 0.75.
  float Fill(std::string_view name) { return Player.Wait(name).Find<Engine::Image>()->FillAmount(); }
  // Two rolls at the bets 2 and 3, and then the boss.
  static Shared::BossData& MeetBoss(Shared::IUser& user, bool isKilled) {
    // The average of the two bets is (2 + 3) / 2, which the boss screen shows as ×2.50.
    Shared::StageStatisticsData& stage = user.CurrentPath().StageStatisticsData;
    stage.TrackStand(2);
    stage.TrackStand(3);
    stage.TrackDamage(1500);
    Shared::BossData& boss = user.GetBoss("boss_butcher");
    // An active boss is one whose fight hasn't been closed yet. Closing the boss screen sets this
    // back to false.
    boss.Active.SetValue(true);
    boss.Killed.SetValue(isKilled);
    return boss;
  }
};

TEST(ZombiePowerWidget, ItsIconGoesByTheBossThenTheTileThenTheNumber) {
  using enum EnemyIcon;
  // In the first case the flag wins over an ordinary tile, and in the third the tile makes a boss
  // although the flag is false. The tile box_0 names no enemy, so there the number decides: 0, 2
  // and 7 give three different icons.
  const std::tuple<bool, std::string_view, int, EnemyIcon> cases[] = {
      {true, "npc_0", 1, Boss},    {false, "npc_1", 4, Enemy2}, {false, "boss_idle", 1, Boss},
      {false, "box_0", 0, Enemy1}, {false, "box_0", 2, Enemy2}, {false, "box_0", 7, Enemy3}};
  for (const auto& [isBoss, tile, count, icon] : cases)
    EXPECT_EQ(GetEnemyIcon(isBoss, tile, count), icon) << tile << count;
}

TEST_F(FightScreensTest, ThePowerCountsUpFromNothingEachTime) {
  auto& widget = Get<ZombiePowerWidgetController>();
  // The second round shows that the count starts at 0 again and not at the 2,500 left from the
  // first.
  for (const bool isBoss : {false, true}) {
    widget.Show(2500, isBoss, 1);
    EXPECT_EQ(Player.TextOf("ZombiePowerWidget"), isBoss ? "Boss power 0" : "Enemy power 0");
    Player.Frames(200);
    EXPECT_EQ(Player.TextOf("EnemyPower"), "2,500");
    widget.Hide();
    Player.WaitUntilGone("ZombiePowerWidget");
  }
}

TEST_F(FightScreensTest, AnEmptiedBarStaysUntilItsDamageHasDrained) {
  auto& screen = Get<LandingCombatScreenUIPresenter>();
  screen.ShowView();
  Player.Wait("CombatScreen");
  // Creating a bar twice for the same fighter must leave only one on the screen.
  for (int twice = 0; twice < 2; ++twice) screen.CreatePveHealthBar(Fighter(), false, 10, {});
  EXPECT_EQ(screen.View()->Root->Children().size(), 1);
  screen.SetHealth(Fighter(), 200, 200);
  // The health bar drops to 150 / 200 at once, while the damage bar behind it is still full and
  // drains later.
  screen.ModifyHealth(Fighter(), 150, 200);
  EXPECT_EQ(Fill("Bars/HealthBar"), 0.75f);
  EXPECT_EQ(Fill("Bars/DamageBar"), 1);
  screen.ModifyHealth(Fighter(), 0, 200);
  Player.Frames(3);
  EXPECT_TRUE(Player.Shown("Bars/DamageBar"));
  Player.WaitUntilGone("Bars/DamageBar");

  // The player's bar outlasts only a hide with animation.
  screen.HideView(true);
  // No frame passes between hiding and this check, so the bar is still there only because of the
  // animation. Below, the hide without animation removes it at once.
  EXPECT_TRUE(Player.Shown("HpFill"));
  Player.WaitUntilGone("HpFill");
  EXPECT_THAT(screen.View()->Root->Children(), testing::IsEmpty());
  screen.ShowView();
  screen.HideView(false);
  EXPECT_FALSE(Player.Shown("HpFill"));
}

TEST_F(FightScreensTest, ARivalsBarKeepsWhatWasSetWhileItLoaded) {
  auto& screen = Get<PvpCombatScreenUIPresenter>();
  screen.CreatePvpHealthBar(Fighter(), "Rita", 420);
  // The health is set before the test waits for the bar to appear, so the values have to be kept
  // until then.
  screen.SetHealth(Fighter(), 60, 80);
  screen.EnableBar(Fighter());
  Player.Wait("Nickname");
  EXPECT_THAT(Player.TextOf("HealthBar"), testing::AllOf(HasSubstr("Rita"), HasSubstr("420"), HasSubstr("60/80")));
  screen.HideView();
  EXPECT_EQ(Get<HealthBarManager<PvpState>>().TryGetHealthBar(&Fighter()), nullptr);
}

TEST_F(FightScreensTest, ABossLeftOpenComesBackAtTheNextStartAndPaysWhenItIsClosed) {
  Quit();
  // Changes the server's user while the game is closed, so that the next start finds the boss
  // still open.
  MeetBoss(ServerUser(), true);
  Start();
  Player.Wait("Stamp/Defeated");
  Player.Frames(300);
  EXPECT_EQ(Player.TextOf("BossReward"), "1,000");
  EXPECT_EQ(Player.TextOf("DamageDealt"), "1,500");
  EXPECT_EQ(Player.TextOf("AverageRate"), "×2.50");
  EXPECT_FALSE(Player.Shown("DiceButton"));
  // The reward is already on the screen, but it's paid only when the screen is closed.
  EXPECT_EQ(User().GetCounter("supply").Amount(), 0);
  const Engine::Color morningSky = Engine::Camera::Main()->Background;

  Player.Back();
  Player.Wait("DiceButton");
  Player.Frames(30);
  EXPECT_NE(Engine::Camera::Main()->Background, morningSky);
  EXPECT_EQ(Player.TextOf("Supply"), "1,000");
  // The player's own data changes first, so the server's copy can be checked only after it has
  // caught up.
  WaitForServer();
  EXPECT_FALSE(ServerUser().GetBoss("boss_butcher").Active.Value());
}

TEST_F(FightScreensTest, ABossScreenThatIsLeftHearsNoTapWhileItFadesAndMayComeBackMeanwhile) {
  Quit();
  MeetBoss(ServerUser(), true);
  Start();
  Player.Wait("Stamp/Defeated");
  Player.Frames(60);
  auto& board = Get<BossFightScreenEntryService>();
  board.StateDeactivate();
  // This tap comes while the screen fades out and must not count: 60 frames later the boss is
  // still active. The same tap works once the screen is back.
  Player.Click("ContinueButton");
  // Isn't awaited, because the test itself has to move the frames forward while the screen comes
  // back.
  Forget(board.StateActivateAsync({}));
  Player.Frames(60);
  EXPECT_TRUE(User().GetBoss("boss_butcher").Active.Value());
  Player.Click("ContinueButton");
  Player.WaitUntilGone("BossFightScreen");
  Player.Wait("DiceButton");
  EXPECT_FALSE(User().GetBoss("boss_butcher").Active.Value());
}

TEST_F(FightScreensTest, UnderAutoRollTheScreenOfALostFightClosesByItselfAndTheCharacterIsRevived) {
  // The game is already running here, so the boss has to be entered for both the server's user and
  // the player's.
  MeetBoss(ServerUser(), false);
  const Shared::BossData& boss = MeetBoss(User(), false);
  Get<ClientData>().IsAutoDiceRoll.SetValue(true);
  Get<ScenariosService>().Enqueue(Get<BossFightScreenEntryService>().CreateEnterScenario(boss.Description));
  Player.Wait("Stamp/Escaped");
  EXPECT_FALSE(Player.Shown("ContinueButton"));
  // The reward moves in steps. It must stand still at 80 for some frames before it becomes 200,
  // and not run through the numbers between.
  for (const char* reward : {"80", "200"}) {
    Player.WaitUntil([&] { return Player.TextOf("BossReward") == reward; }, reward);
    Player.Frames(3);
    EXPECT_EQ(Player.TextOf("BossReward"), reward);
  }
  Get<ClientData>().IsAutoDiceRoll.SetValue(false);
  // Waits for the fader to appear first, since otherwise the wait for its end could succeed before
  // the revival begins.
  Player.Wait("ScreenFader");
  Player.WaitUntilGone("ScreenFader");
  Player.WaitUntil([&] { return !boss.Active.Value(); }, "the reward");
  // Only the last amount shown is paid, not the sum of 80 and 200.
  EXPECT_EQ(User().GetCounter("supply").Amount(), 200);
}

}  // namespace
}  // namespace Zendrik::Game
