/*
 * Presses the dice button of a running game with a simulated finger, and checks what the button
 * asks of its dice and which state and title it ends with. Each run connects a new WrittenDice
 * through Initialize, which must come before the first press. Presses then travel through the
 * button and the presenter to the dice, which append a word to Calls. What real dice would report,
 * such as the end of a roll, the tests raise by hand.
 */
#include "Engine/Input/Input.h"
#include "Engine/Interface/Rectangle.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollButton.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollUIPresenter.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {
namespace {

// Writes down what it is asked for. Its auto roll is a flag of its own, so that the board's dice stay out of it.
struct WrittenDice : IDiceRollProvider {
  // Each call adds a word and a space, so expected strings need the space at their end too.
  std::string Calls;
  bool IsRolling = false;

  bool IsExecuting() const override { return IsRolling; }
  bool IsCanMakeRoll() const override { return true; }
  void Roll() override {
    Calls += "roll ";
    // Without CanExecute, the roll is written down but doesn't begin. So a second tap gives "roll
    // roll " instead of "roll skip ".
    IsRolling |= CanExecute;
  }
  // Writes nothing and leaves IsRolling alone: a roll under way still needs End.
  void DisableAuto() override { AutoDisabled.Raise(); }
  void EnableAuto() override {
    Calls += "auto ";
    IsRolling = true;
  }
  void SpeedUp() override { Calls += "skip "; }
  void End() {
    // Cleared before the event, so that a listener that asks IsExecuting already gets false.
    IsRolling = false;
    RollEnded.Raise({});
  }
};

class DiceButtonTest : public GameTest {
 protected:
  // 0.07, 0.4 and 0.6 seconds.
  static constexpr int TapFrames = 2, SlowTapFrames = 12, LongPressFrames = 18;

  void SetUp() override {
    StartAt = "board+trophy_road";
    Start();
  }

  DiceRollUIPresenter& Presenter() { return Get<DiceRollUIPresenter>(); }
  std::string Title() { return Player.TextOf("DiceButton/Title"); }
  void Press(std::string_view name, int frames, bool isLost = false) {
    Engine::Input::MovePointer(Engine::Rectangle::Of(Player.Wait(name)).ScreenArea().Center());
    Engine::Input::SetPressed(true);
    Player.Frames(frames);
    isLost ? Engine::Input::LoseFingers() : Engine::Input::SetPressed(false);
    // Lets the game handle the release before the caller checks anything.
    Player.Frames(1);
  }
  void HoldUntilHidden() {
    Engine::Input::MovePointer(Engine::Rectangle::Of(Player.Wait("DiceButton")).ScreenArea().Center());
    Engine::Input::SetPressed(true);
    Player.Frames(LongPressFrames);
    Get<UIManager>().HideViews(Views::All);
    Player.WaitUntilGone("DiceButton");
    // The finger is lifted only after the button has gone, so the button gets no OnPointerUp and
    // must end the press when it is disabled.
    Engine::Input::SetPressed(false);
    Player.Frames(1);
    Get<UIManager>().ShowHidden();
    Player.Frames(20);
  }
};

TEST_F(DiceButtonTest, TurnsTapsAndLongPressesIntoRolls) {
  using enum RollButtonState;
  // t is a tap, s a slow tap, l a long press, e the end of the roll, d the dice switching auto roll off, o running out
  // of energy, and b a tap on a blocked button of the board; h is a long press that ends while the HUD is away, and f
  // one whose finger is lost.
  const struct {
    // Without names the one thing that is switched off. Calls, State and Title are compared once,
    // after the last step. In "ltt", the long press writes "auto ", the first tap only leads to
    // RollAfterHold, and the second writes "skip " and leads to Default.
    std::string_view Without, Steps, Calls;
    RollButtonState State;
    std::string_view Title;
  } cases[] = {
      {"", "t", "roll ", Roll, "FASTER"},
      {"", "s", "roll ", Roll, "FASTER"},
      {"", "te", "roll ", Default, "ROLL"},
      {"", "tt", "roll skip ", SpeedUp, "ROLL"},
      {"", "ttet", "roll skip roll ", Roll, "FASTER"},
      {"", "le", "auto ", Held, "AUTO"},
      {"", "lt", "auto ", RollAfterHold, "FASTER"},
      {"", "ll", "auto ", RollAfterHold, "FASTER"},
      {"", "let", "auto ", Default, "ROLL"},
      {"", "ltt", "auto skip ", Default, "ROLL"},
      {"", "ltte", "auto skip ", Default, "ROLL"},
      {"", "ldet", "auto roll ", Roll, "FASTER"},
      {"", "leo", "auto ", Default, "ROLL"},
      {"", "het", "auto ", Default, "ROLL"},
      {"", "lb", "auto ", RollAfterHold, "FASTER"},
      {"auto_roll_enabled", "l", "roll ", Roll, "FASTER"},
      {"auto_roll_enabled", "f", "", Default, "ROLL"},
      {"auto_roll_enabled", "tt", "roll skip ", SpeedUp, "ROLL"},
      {"double_tap_to_skip_enabled", "ttl", "roll ", Roll, "ROLL"},
      {"double_tap_to_skip_enabled", "ltte", "auto ", Default, "ROLL"},
      {"a story's leave", "lt", "roll roll ", Roll, "FASTER"},
      {"the dice's leave", "tt", "roll roll ", Default, "ROLL"},
  };
  // A flag that stays false blocks the buttons of this group, among them the one that step b taps.
  // It is declared outside the loop because every case needs it.
  Shared::ConstFlag blocks(false);
  Get<UICommander>().AddInteractableFlagToPathUIButtons(blocks, ButtonGroup::PathTopPanel);
  for (const auto& test : cases) {
    SCOPED_TRACE(std::string(test.Steps) + " without " + std::string(test.Without));
    for (const char* counter : {"auto_roll_enabled", "double_tap_to_skip_enabled"}) {
      // Both counters are set in each case, to 0 if named in Without and otherwise to 1, so
      // nothing carries over from the case before.
      User().GetCounter(counter).SetAmount(test.Without != counter);
    }
    // Lives for one case: Calls starts empty, and the presenter loses its provider when the case
    // ends.
    WrittenDice dice;
    dice.CanExecute = test.Without != "the dice's leave";
    DiceRollButton::CanHold = test.Without != "a story's leave";
    Presenter().Initialize(dice);
    for (const char step : test.Steps) {
      if (step == 't') Press("DiceButton", TapFrames);
      if (step == 's') Press("DiceButton", SlowTapFrames);
      if (step == 'l') Press("DiceButton", LongPressFrames);
      if (step == 'f') Press("DiceButton", LongPressFrames, true);
      if (step == 'b') Press("PowerPill", 2);
      if (step == 'h') HoldUntilHidden();
      if (step == 'e') dice.End();
      if (step == 'd') dice.DisableAuto();
      if (step == 'o') dice.OnOutOfEnergyRoll.Raise();
    }
    // CanHold is shared and outlasts the case, so it is put back.
    DiceRollButton::CanHold = true;
    EXPECT_EQ(dice.Calls, test.Calls);
    EXPECT_EQ(Presenter().DiceRollButton()->State(), test.State);
    EXPECT_EQ(Title(), test.Title);
    // The hint belongs to the title "ROLL": it is expected after "tt", but not after "t", which
    // ends with "FASTER".
    const bool offersAuto = test.Title == "ROLL" && test.Without != "auto_roll_enabled";
    EXPECT_EQ(Player.Shown("Hint=Hold for AUTO") != nullptr, offersAuto);
  }

  // The last dice have gone, as they do with their board.
  Press("DiceButton", 2);
  EXPECT_EQ(Presenter().DiceRollButton()->State(), Default);
}

TEST_F(DiceButtonTest, CountsDownToAutoRollAndCollectsOnce) {
  for (const bool isTapped : {true, false}) {
    WrittenDice dice;
    Presenter().Initialize(dice);
    // Writes into the same string as the dice, which also proves that collecting comes before auto
    // roll.
    Presenter().OnAutoRoll([&] { dice.Calls += "collect "; });
    Player.Frames(30);
    EXPECT_EQ(dice.Calls, "");
    if (isTapped) {
      Press("DiceButton", 2);
      EXPECT_EQ(dice.Calls, "collect auto ");
    }
    // At 30 frames a second, 30 and 90 frames make 4 seconds, more than the default countdown of
    // 3. After a tap, the unchanged string shows that the countdown didn't collect again.
    Player.Frames(90);
    EXPECT_EQ(dice.Calls, "collect auto ");
    EXPECT_EQ(Presenter().DiceRollButton()->State(), RollButtonState::Held);
  }
}

TEST_F(DiceButtonTest, ATapForNextRollsNothing) {
  WrittenDice dice;
  Presenter().Initialize(dice);
  const Awaiter<> next = Presenter().AwaitNext();
  EXPECT_EQ(Title(), "NEXT");
  Press("DiceButton", 2);
  EXPECT_TRUE(next.IsCompleted());
  EXPECT_EQ(Title(), "ROLL");
  // The same tap would write "roll " if the button weren't waiting for "Next".
  EXPECT_EQ(dice.Calls, "");
}

}  // namespace
}  // namespace Zendrik::Game
