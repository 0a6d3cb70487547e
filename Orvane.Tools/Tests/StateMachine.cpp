/*
 * Drives a small traffic light through the state machine, first by clock and conditions, then by
 * setting states directly. The fixture shares one Model: System moves it according to Description,
 * Wanted and Now, while Controller watches it and runs the behaviour of the current state.
 * Behaviour and controller append to Place.Notes, so comparing that string checks which steps ran
 * and in what order.
 */
#include <gtest/gtest.h>

#include <functional>
#include <string>

#include "Orvane.Framework/Time/Now.h"
#include "Orvane.Tools/Awaiting/Waits.h"
#include "Orvane.Tools/StateMachine/StateMachineRunners.h"

namespace Tools::StateMachine {
namespace {

enum class Light { Off, Red, Green, Broken };

struct Wishes {
  bool Off = false;
  bool Green = false;
};
struct Context {
  Trigger Pressed;
};
// WhenRedEnds starts as a function that does nothing, because calling an empty std::function would
// throw in OnExit.
struct Street {
  std::string Notes;
  std::function<void()> WhenRedEnds = [] {};
};

struct NotingController : IController {
  Street& Place;
  explicit NotingController(Street& street) : Place(street) {}
  void Activate() override { Place.Notes += "+"; }
  void Deactivate() override { Place.Notes += "-"; }
};

// Leaves a trace of its life in Notes: "+" and "-" come from its controller, the words from the
// behaviour itself.
struct RedBehavior : BaseBehavior<Context, Street, const Wishes> {
  Controllers CreateControllers(Context&, Street& street, const Wishes&) override {
    return MakeControllers(std::make_unique<NotingController>(street));
  }
  void OnExit(Context&, Street& street, const Wishes&) override {
    street.Notes += "exit ";
    street.WhenRedEnds();
  }
  // Waits for the same trigger twice, so a run that outlived its state would show up in Notes as
  // "pressed " or "again " at the next press.
  Framework::Awaiter<> RunAsync(Context& context, Street& street, const Wishes&, AwaitComponent& waiter) override {
    street.Notes += "run ";
    co_await WaitForTrigger(waiter, context.Pressed);
    street.Notes += "pressed ";
    co_await WaitForTrigger(waiter, context.Pressed);
    street.Notes += "again ";
  }
};

struct StateMachineTest : testing::Test {
  Context Button;
  Street Place;
  Wishes Wanted;
  Framework::SetNow Now;
  StateMachineModel<Light> Model;
  StateMachineDescription<Light, Context, Street, const Wishes> Description;
  // Members are initialised in the order of declaration, so System and Controller must stay below
  // what they are given. Description is still empty here; the constructor body fills it
  // afterwards.
  StateMachineSystem<Light, Context, Street, const Wishes> System{Model, Description, Wanted, Now};
  StateMachineController<Light, Context, Street, const Wishes> Controller{Button, Place, Wanted, Model, Description};

  StateMachineTest() {
    Description.AddAnyStateCondition(Light::Off, [](const Wishes& wishes) { return wishes.Off; });
    Description.AddState(Light::Off).SetExitTime(Light::Red, 10);
    Description.AddState(Light::Red)
        .SetBehaviour<RedBehavior>()
        .AddCondition(Light::Green, [](const Wishes& wishes) { return wishes.Green; })
        .AddCondition(Light::Broken, [](const Wishes& wishes) { return wishes.Green; });
    Description.AddState(Light::Green);
  }

  // The update gets a delta of 0, so time reaches the system through Now alone. A state must have
  // been set before.
  Light StateAt(std::int64_t time) {
    Now.Set(time);
    System.Update(0);
    return Model.State().Value();
  }
};

TEST_F(StateMachineTest, StepsByTheFirstConditionThatHoldsOrByTime) {
  Model.SetState(Light::Off, 100);
  // Off began at 100 and lasts 10, so it still holds at 109 and ends at 110.
  EXPECT_EQ(StateAt(109), Light::Off);
  EXPECT_EQ(StateAt(110), Light::Red);
  EXPECT_EQ(Model.StateStartTs(), 110);
  EXPECT_EQ(StateAt(500), Light::Red);
  EXPECT_EQ(Model.StateStartTs(), 110);

  Wanted = {.Off = true, .Green = true};
  // Both wishes hold, yet the condition for any state wins over Red's own condition for Green.
  EXPECT_EQ(StateAt(501), Light::Off);
  // A condition that keeps holding keeps the exit time from elapsing.
  EXPECT_EQ(StateAt(600), Light::Off);
  Wanted.Off = false;
  // The 10 units count from 600, the last update at which the Off wish held: 9 have passed at 609,
  // and 10 at 610.
  EXPECT_EQ(StateAt(609), Light::Off);
  EXPECT_EQ(StateAt(610), Light::Red);
  // One update takes one step. Green was already wished for at 610, but that update went from Off
  // to Red.
  EXPECT_EQ(StateAt(611), Light::Green);
}

TEST_F(StateMachineTest, LeavesTheOldStateWholeBeforeItEntersTheNew) {
  Model.SetState(Light::Red, 0);
  Controller.Activate();
  Button.Pressed.Call();
  // Setting the state that is already current changes nothing, so no exit is noted. ForceSetState
  // below does leave Red and enter it again.
  Model.SetState(Light::Red, 1);
  EXPECT_EQ(Place.Notes, "+run pressed ");

  Place.Notes.clear();
  Model.ForceSetState(Light::Red, 2);
  EXPECT_EQ(Place.Notes, "-exit +run ");
  Model.ForceSetState(Light::Green, 3);
  // Red has ended, so its pending wait must be gone and this press must add nothing.
  Button.Pressed.Call();
  EXPECT_EQ(Place.Notes, "-exit +run -exit ");

  Place.Notes.clear();
  Model.SetState(Light::Red, 4);
  Controller.Deactivate();
  // An inactive controller ignores changes of the model. The next Activate then starts with the
  // state it finds, which is Red.
  Model.ForceSetState(Light::Red, 5);
  Button.Pressed.Call();
  EXPECT_EQ(Place.Notes, "+run -exit ");

  Place.Notes.clear();
  Controller.Activate();
  // Changes the state from within OnExit, while Deactivate is still under way. Red must still be
  // left just once.
  Place.WhenRedEnds = [this] { Model.SetState(Light::Green, 6); };
  Controller.Deactivate();
  EXPECT_EQ(Place.Notes, "+run -exit ");
}

TEST_F(StateMachineTest, AnExitTimeOfMinusOneIsNone) {
  Wishes wishes;
  // The fixture leaves Broken undescribed, so it can be added here.
  EXPECT_EQ(Description.AddState(Light::Broken).SetExitTime(Light::Off, -1).TryGetNext(wishes, 1000), std::nullopt);
}

TEST_F(StateMachineTest, RefusesWhatIsDescribedTwiceOrNotAtAll) {
  EXPECT_THROW(Description.AddState(Light::Red), Framework::DuplicateKeyError);
  auto& broken = Description.AddState(Light::Broken).SetBehaviour<RedBehavior>().SetExitTime(Light::Off, 1);
  EXPECT_THROW(broken.SetBehaviour<RedBehavior>(), Framework::ArgumentError);
  EXPECT_THROW(broken.SetExitTime(Light::Red, 1), Framework::ArgumentError);
  // The cast gives a value that none of the enumerators has, and so no description either.
  EXPECT_THROW(Description.GetState(static_cast<Light>(9)), Framework::KeyNotFoundError);
}

}  // namespace
}  // namespace Tools::StateMachine
