/*
 * Drives a small state machine whose states note each enter and exit and can ask for another
 * switch from within OnEnter. Such nested switches finish before listeners are told, so a detour
 * that ends where it began is not published, although the states do see it.
 */
#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <utility>

#include "Orvane.Local.Shared/FSM/FsmStateMachine.h"

namespace FSM {
namespace {

enum class Screen { Empty, Menu, Game };

struct Machine;
struct NotingState : FsmState<Screen, Machine> {
  Screen Name;
  std::function<void()> Then = [] {};  // once

  NotingState(Machine& machine, Screen name) : FsmState(machine), Name(name) {}
  Screen Id() const override { return Name; }
  void OnEnter(FsmState* previous) override;
  void OnExit(FsmState& next) override;
};

struct Machine : FsmStateMachine<Screen, Machine> {
  std::string Notes;
  NotingState* Menu = nullptr;

  Machine() {
    auto menu = std::make_unique<NotingState>(*this, Screen::Menu);
    // The pointer is taken before the state moves into the machine, which owns it from then on.
    Menu = menu.get();
    RegisterState(std::make_unique<NotingState>(*this, Screen::Empty));
    RegisterState(std::move(menu));
    EXPECT_THROW(RegisterState(std::make_unique<NotingState>(*this, Screen::Menu)), Framework::DuplicateKeyError);
  }
};

void NotingState::OnEnter(FsmState* previous) {
  StateMachine.Notes +=
      (previous ? Framework::EnumName(previous->Id()) : "none") + ">" + Framework::EnumName(Name) + " ";
  // Then is emptied before it is called, because the call may switch states and enter this one
  // again.
  const auto then = std::exchange(Then, [] {});
  then();
}
void NotingState::OnExit(FsmState& next) {
  StateMachine.Notes += Framework::EnumName(Name) + "-" + Framework::EnumName(next.Id()) + " ";
}

TEST(FsmStateMachine, PublishesTheLastSwitch) {
  Machine machine;
  // No state has been entered yet, and Update has to cope with that.
  machine.Update();
  std::string published;
  Framework::Listener listener(machine.CurrentState().Changed, [&](Screen from, Screen to) {
    published += Framework::EnumName(from) + ">" + Framework::EnumName(to) + " ";
  });
  machine.SwitchState(Screen::Empty);
  // Entering Menu goes straight back to Empty, so the switch starts and ends at Empty and
  // publishes nothing.
  machine.Menu->Then = [&] { machine.SwitchState(Screen::Empty); };
  machine.SwitchState(Screen::Menu);
  EXPECT_EQ(published, "");
  machine.SwitchState(Screen::Menu);
  EXPECT_EQ(published, "Empty>Menu ");
  EXPECT_EQ(machine.Notes, "none>Empty Empty-Menu Empty>Menu Menu-Empty Menu>Empty Empty-Menu Empty>Menu ");

  try {
    machine.SwitchState(Screen::Game);
    FAIL();
  } catch (const Framework::NotSupportedError& error) {
    EXPECT_STREQ(error.what(), "State 'Game' not registered");
  }
}

}  // namespace
}  // namespace FSM
