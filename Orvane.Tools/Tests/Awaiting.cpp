#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Orvane.Tools/Awaiting/AwaitModelTask.h"
#include "Orvane.Tools/Awaiting/MixedWaits.h"
#include "Orvane.Tools/Awaiting/Waits.h"

namespace Tools {
namespace {

using Framework::Awaiter;
using Framework::Error;
using Log = std::vector<std::string>;

struct Noted {
  Log& To;
  std::string Text;
  ~Noted() { To.push_back(Text); }
};

// Notes the result of a wait, and the end of the coroutine's locals.
template <class T>
Awaiter<> Follow(const IDisposeModel<T>& model, Log& log) {
  Noted end{log, "end"};
  if constexpr (std::is_void_v<T>) {
    co_await model;
    log.push_back("resumed");
  } else {
    log.push_back(std::to_string(co_await model));
  }
}

std::string Thrown(const std::function<void()>& call) {
  try {
    call();
  } catch (const Error& error) {
    return std::string(error.what()) + (error.Inner() ? ": " + Framework::Describe(error.Inner()) : "");
  }
  return "nothing";
}

TEST(AwaitModel, ResumesWithTheResultOrEndsTheWaitWhenDisposed) {
  Log log;
  AwaitModel<int> completed;
  Awaiter<> early = Follow(completed, log);
  completed.CallComplete(5);
  Awaiter<> late = Follow(completed, log);
  EXPECT_EQ(log, (Log{"5", "end", "5", "end"}));

  log.clear();
  AwaitModel<int> disposed;
  auto noteDisposed = [&] {
    log.push_back("disposed");
    disposed.CallComplete(1);
  };
  disposed.Disposed.Subscribe(Framework::On(noteDisposed));
  Awaiter<> never = Follow(disposed, log);
  disposed.Dispose();
  disposed.CallComplete(2);
  disposed.Dispose();
  EXPECT_FALSE(disposed.IsCompleted());
  EXPECT_FALSE(disposed.GetResult());
  EXPECT_EQ(log, (Log{"disposed", "end", "disposed"}));

  log.clear();
  AwaitModel<> failed;
  Awaiter<> alsoNever = Follow(failed, log);
  EXPECT_EQ(Thrown([&] { failed.SetException(std::make_exception_ptr(Error("broken"))); }),
            "async operation exception: broken");
  EXPECT_EQ(log, (Log{"end"}));
}

TEST(AwaitModel, MayBeDestroyedByThoseItCompletesFor) {
  for (const bool byHandler : {true, false}) {
    Log log;
    auto model = std::make_unique<AwaitModel<std::string>>();
    auto destroy = [&](const std::string&) { model.reset(); };
    if (byHandler) model->Completed.Subscribe(Framework::On(destroy));
    auto wait = [&log, &model](const AwaitModel<std::string>& awaited) -> Awaiter<> {
      log.push_back(co_await awaited);
      model.reset();
    };
    Awaiter<> first = wait(*model);
    Awaiter<> second = wait(*model);
    model->CallComplete("a text too long to be stored in place");
    EXPECT_EQ(log.size(), 2u);
    EXPECT_EQ(log[0], log[1]);
  }
}

TEST(AndAwaitModel, CompletesWithTheLastOfItsModels) {
  EXPECT_TRUE(AndAwaitModel({}).IsCompleted());

  for (const bool disposed : {false, true}) {
    auto first = std::make_unique<AwaitModel<>>();
    auto second = std::make_unique<AwaitModel<>>();
    AwaitModel<>& a = *first;
    AwaitModel<>& b = *second;
    std::vector<std::unique_ptr<IDisposeModel<>>> models;
    models.push_back(std::move(first));
    models.push_back(std::move(second));
    AndAwaitModel all(std::move(models));
    b.CallComplete();
    EXPECT_FALSE(all.IsCompleted());
    if (disposed) all.Dispose();
    a.CallComplete();
    EXPECT_TRUE(a.IsCompleted());
    EXPECT_EQ(all.IsCompleted(), !disposed);
  }
}

TEST(AwaitComponent, HoldsOneWaitAndEndsItWithItself) {
  Log log;
  Property<int> property(3);
  auto component = std::make_unique<AwaitComponent>();
  Awaiter<> first = Follow(WaitForValue(*component, property, 5), log);
  property.SetValue(4);
  EXPECT_TRUE(component->IsAwaiting());
  EXPECT_EQ(Thrown([&] { WaitForNotValue(*component, property, 4); }),
            "waiter is started when previous is not completed");
  EXPECT_EQ(property.Changed.SubscriberCount(), 1u);

  property.SetValue(5);
  EXPECT_EQ(log, (Log{"resumed", "end"}));
  EXPECT_EQ(property.Changed.SubscriberCount(), 0u);

  // Called off, the component serves the next wait.
  log.clear();
  Awaiter<> second = Follow(WaitForValue(*component, property, 6), log);
  component->Dispose();
  property.SetValue(6);
  EXPECT_EQ(log, (Log{"end"}));
  Awaiter<> third = Follow(WaitForValue(*component, property, 7), log);
  component.reset();
  EXPECT_EQ(log, (Log{"end", "end"}));
  EXPECT_EQ(property.Changed.SubscriberCount(), 0u);
}

// The usual life of a controller: each step waits through the one component, and the last one ends everything.
TEST(AwaitComponent, ServesACoroutineStepByStep) {
  Log log;
  Property<bool> ready;
  Property<const char*> name;
  Trigger clicked;
  auto component = std::make_unique<AwaitComponent>();
  auto run = [&]() -> Awaiter<> {
    Noted end{log, "end"};
    co_await WaitForFalse(*component, ready);
    log.push_back("false");
    co_await WaitForTrue(*component, ready);
    log.push_back("true");
    co_await WaitForNotNull(*component, name);
    log.push_back(name.Value());
    co_await WaitForTrigger(*component, clicked);
    log.push_back("clicked");
    component.reset();
  };
  clicked.Call();
  Awaiter<> running = run();
  ready.SetValue(true);
  name.SetValue("name");
  EXPECT_EQ(log, (Log{"false", "true", "name"}));
  clicked.Call();
  clicked.Call();
  EXPECT_EQ(log, (Log{"false", "true", "name", "clicked", "end"}));
}

TEST(TriggerAwaitModel, CompletesWithTheFirstPayloadThatPasses) {
  Trigger1<int> trigger;
  const auto any = CreateAwaitModel(trigger);
  const auto three = CreateAwaitModel(trigger, 3);
  const auto big = CreateAwaitModel(trigger, [](int value) { return value > 10; });
  for (const int value : {2, 3, 11, 12}) trigger.Call(value);
  EXPECT_EQ(any->GetResult(), 2);
  EXPECT_EQ(three->GetResult(), 3);
  EXPECT_EQ(big->GetResult(), 11);
}

AwaitModelTask<int> Divide(int a, int b, const AwaitModel<>* wait, Log& log) {
  Noted end{log, "end"};
  if (wait) co_await *wait;
  if (b == 0) throw Error("division by zero");
  co_return a / b;
}

TEST(AwaitModelTask, FailureLeavesTheCallThatMadeTheBodyGoOn) {
  Log log;
  EXPECT_EQ(Thrown([&] { Divide(1, 0, nullptr, log).GetResult(); }), "division by zero");
  EXPECT_EQ(Divide(6, 3, nullptr, log).GetResult(), 2);
  EXPECT_EQ(log, (Log{"end", "end"}));

  log.clear();
  AwaitModel<> wait;
  auto follow = [&](AwaitModelTask<int> task) -> AwaitModelTask<> {
    Noted end{log, "caller's end"};
    log.push_back(std::to_string(co_await task));
  };
  AwaitModelTask<> good = follow(Divide(6, 2, &wait, log));
  AwaitModelTask<> bad = follow(Divide(6, 0, &wait, log));
  EXPECT_EQ(Thrown([&] { wait.CallComplete(); }), "async operation exception: division by zero");
  EXPECT_EQ(log, (Log{"end", "3", "caller's end", "end", "caller's end"}));
  EXPECT_TRUE(good.IsCompleted());
  EXPECT_FALSE(bad.IsCompleted());
}

TEST(MixedWaits, EndWithAllOrWithAny) {
  Trigger one, two;
  Property<int> left, right;
  AwaitComponent waiter;
  const std::function<void()> steps[] = {[&] { one.Call(); }, [&] { left.SetValue(1); }, [&] { two.Call(); },
                                         [&] { right.SetValue(2); }};
  const auto stepsTaken = [&](const IDisposeModel<>& wait) {
    std::size_t taken = 0;
    while (!wait.IsCompleted() && taken < std::size(steps)) steps[taken++]();
    EXPECT_TRUE(wait.IsCompleted());
    left.SetValue(0);
    right.SetValue(0);
    return taken;
  };
  EXPECT_EQ(stepsTaken(WaitTriggerAndValue(waiter, two, left, 1)), 3u);
  EXPECT_EQ(stepsTaken(WaitTriggerOrValue(waiter, two, left, 1)), 2u);
  EXPECT_EQ(stepsTaken(WaitValueOrValue(waiter, left, 5, right, 2)), 4u);
  EXPECT_EQ(stepsTaken(WaitAllValues<int>(waiter, {{left, 1}, {right, 2}})), 4u);
  EXPECT_EQ(stepsTaken(WaitAnyValues<int>(waiter, {{left, 1}, {right, 0}})), 0u);
  EXPECT_EQ(stepsTaken(WaitAllTriggers(waiter, {&one, &two})), 3u);
  EXPECT_EQ(stepsTaken(WaitAnyTriggers(waiter, {&one, &two})), 1u);

  Trigger1<int> numbers;
  Trigger1<std::string> words;
  const auto& filtered = WaitAnyTriggers(waiter, numbers, words, [](int number) { return number > 5; }, "stop");
  numbers.Call(1);
  words.Call("go");
  words.Call("stop");
  numbers.Call(9);
  EXPECT_EQ(filtered.GetResult()->AsRight(), "stop");
  const auto& any = WaitAnyTriggers(waiter, numbers, words);
  numbers.Call(1);
  EXPECT_EQ(any.GetResult()->AsLeft(), 1);
}

}  // namespace
}  // namespace Tools
