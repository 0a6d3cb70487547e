/*
 * Tests the coroutine type Awaiter and its completing side, Deferred. Completing resumes the
 * waiting coroutines inside the call itself, so most tests keep a log and compare the exact order
 * of events. They also cover who may be destroyed in the middle of this: the Deferred, the owner
 * of a Tasks, or another waiter. The rest is about errors, repeated completion, waiting for
 * several operations and cancelling.
 */
#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "Orvane.Framework/Promises/Cancellation.h"
#include "Orvane.Framework/Promises/Together.h"

namespace Framework {
namespace {

using Log = std::vector<std::string>;

// Writes its text when it is destroyed, which shows when a coroutine's locals go. The log has to
// outlive the coroutine.
struct Noted {
  Log& To;
  std::string Text;
  ~Noted() { To.push_back(Text); }
};

Awaiter<int> Add(Awaiter<int> a, int b, Log& log) {
  Noted local{log, "locals gone"};
  // co_await binds tighter than the plus, so b is added to the result.
  const int sum = co_await a + b;
  log.push_back("resumed");
  co_return sum;
}

TEST(Promise, ResumesInsideTheCompletingCallAfterTheLocalsAreGone) {
  Log log;
  Deferred<int> deferred;
  Awaiter<int> inner = Add(deferred.GetAwaiter(), 1, log);
  auto outer = [&]() -> Awaiter<int> {
    const int value = co_await inner;
    log.push_back("outer");
    co_return value;
  };
  Awaiter<int> result = outer();
  EXPECT_FALSE(result.IsCompleted());
  EXPECT_THROW(result.GetResult(), Error);

  deferred.Complete(4);
  // Add gives up its locals before it resumes the one waiting for it, so "locals gone" comes
  // before "outer".
  EXPECT_EQ(log, (Log{"resumed", "locals gone", "outer"}));
  EXPECT_EQ(result.GetResult(), 5);
}

TEST(Promise, DroppedDeferredEndsEverybodyWhoWaits) {
  Log log;
  auto deferred = std::make_unique<Deferred<int>>();
  Awaiter<int> first = Add(deferred->GetAwaiter(), 1, log);
  Awaiter<int> second = Add(first, 1, log);
  // With the Deferred gone nobody can complete the first coroutine. It is destroyed where it
  // waits, and that ends the second in turn. Neither reaches "resumed", and their awaiters stay
  // incomplete.
  deferred.reset();
  EXPECT_EQ(log, (Log{"locals gone", "locals gone"}));
  EXPECT_FALSE(second.IsCompleted());

  // Coming too late ends a coroutine at once.
  Awaiter<int> late = Add(second, 1, log);
  EXPECT_EQ(log.size(), 3u);
  EXPECT_FALSE(late.IsCompleted());
}

TEST(Promise, OwnerMayEndWhileItsCoroutineWaitsOrRuns) {
  struct Owner {
    Log& To;
    Tasks Running = {};
    Awaiter<> Work(Awaiter<> wait, std::function<void()> then) {
      Noted local{To, "released"};
      co_await wait;
      // then() may destroy the Owner, and with it the member To. The reference is taken before,
      // while the Owner surely exists, and lives in the coroutine itself.
      Log& log = To;
      then();
      log.push_back("still running");
      co_await wait;  // complete already: goes on
      Deferred<> never;
      co_await never.GetAwaiter();
      log.push_back("never");
    }
  };
  Log log;
  Deferred<> deferred;
  auto waiting = std::make_unique<Owner>(log);
  waiting->Running.Start(waiting->Work(deferred.GetAwaiter(), [] {}));
  waiting.reset();
  EXPECT_EQ(log, (Log{"released"}));

  auto running = std::make_unique<Owner>(log);
  // The callback destroys the Owner while its coroutine is running. The coroutine carries on to
  // its next real wait, the one for never, and is released there.
  running->Running.Start(running->Work(deferred.GetAwaiter(), [&] { running.reset(); }));
  deferred.Complete();
  EXPECT_EQ(log, (Log{"released", "still running", "released"}));
}

TEST(Promise, WaiterMayDestroyTheOthersAndTheCompletingSide) {
  Log log;
  auto deferred = std::make_unique<Deferred<>>();
  auto second = std::make_unique<Tasks>();
  // A coroutine made from a lambda reads the captures from the lambda object, so note and destroy
  // are kept in variables that outlive the calls.
  auto note = [&log](Awaiter<> wait, std::string text) -> Awaiter<> {
    co_await wait;
    log.push_back(text);
  };
  auto destroy = [&](Awaiter<> wait) -> Awaiter<> {
    co_await wait;
    second.reset();
    deferred.reset();
  };
  // The waiters resume in the order they came. This one goes first and removes the second waiter
  // and the Deferred, while Complete is still at work; the third must be resumed all the same.
  Forget(destroy(deferred->GetAwaiter()));
  second->Start(note(deferred->GetAwaiter(), "second"));
  Forget(note(deferred->GetAwaiter(), "third"));
  deferred->Complete();
  EXPECT_EQ(log, (Log{"third"}));
}

TEST(Promise, FailureReachesWhoeverReadsAndAForgottenOneTheHandler) {
  auto fail = [](Awaiter<> wait) -> Awaiter<int> {
    co_await wait;
    throw FormatError("broken");
  };
  auto pass = [](Awaiter<int> wait) -> Awaiter<int> { co_return co_await wait; };
  EXPECT_THROW(pass(fail(ToAsync())).GetResult(), FormatError);

  std::string seen;
  SetForgottenErrorHandler([&](const std::exception_ptr& error) { seen += Describe(error); });
  Deferred<> deferred;
  Forget(fail(deferred.GetAwaiter()));
  // A cancelled operation that was forgotten isn't reported, so only "broken" reaches the handler.
  Forget([](Awaiter<> wait) -> Awaiter<> {
    co_await wait;
    throw CancelledError();
  }(deferred.GetAwaiter()));
  deferred.Complete();
  // The handler refers to the local seen, so it has to be removed before the test ends.
  SetForgottenErrorHandler(nullptr);
  EXPECT_EQ(seen, "broken");
}

TEST(Promise, HandsItsResultOnWithoutACopyWhileNobodyElseCanReadIt) {
  const auto make = [](Awaiter<> wait) -> Awaiter<std::shared_ptr<int>> {
    co_await wait;
    co_return std::make_shared<int>(1);
  };
  long alone = 0, shared = 0;
  const auto count = [](Awaiter<std::shared_ptr<int>> made, long& owners) -> Awaiter<> {
    // Moving the awaiter in tells it that this is the last reader. Then the result can be moved
    // out and has one owner; while kept exists it is copied and has two.
    const std::shared_ptr<int> result = co_await std::move(made);
    owners = result.use_count();
  };
  Deferred<> deferred;
  Forget(count(make(deferred.GetAwaiter()), alone));
  const Awaiter<std::shared_ptr<int>> kept = make(deferred.GetAwaiter());
  Forget(count(kept, shared));
  deferred.Complete();
  EXPECT_EQ(alone, 1);
  EXPECT_EQ(shared, 2);
}

TEST(Promise, CompletesAgainForThoseWhoCameSince) {
  Log log;
  Deferred<int> deferred;
  const Awaiter<int> awaiter = deferred.GetAwaiter();
  awaiter.OnCompleted([&] { log.push_back("first"); });
  deferred.Complete(1);
  awaiter.OnCompleted([&] { log.push_back("second"); });
  EXPECT_EQ(awaiter.GetResult(), 1);
  deferred.Complete(2);
  EXPECT_EQ(awaiter.GetResult(), 2);
  deferred.ThrowException(std::make_exception_ptr(Error("late")));
  // A later result replaces an earlier one, but not an error: the 3 has no effect. Each callback
  // ran just once over all these completions.
  deferred.Complete(3);
  EXPECT_THROW(awaiter.GetResult(), Error);
  EXPECT_EQ(log, (Log{"first", "second"}));
}

TEST(Promise, SeveralAreWaitedForTogether) {
  std::vector<Deferred<int>> deferred(3);
  std::vector<Awaiter<int>> operations;
  for (const Deferred<int>& one : deferred) operations.push_back(one.GetAwaiter());
  const Awaiter<> all = AllOf(operations);
  const Awaiter<std::size_t> first = FirstOf(operations);

  deferred[1].ThrowException(std::make_exception_ptr(FormatError("broken")));
  // A failure counts as an end too, so FirstOf gives the index 1 rather than throwing.
  EXPECT_EQ(first.GetResult(), 1u);
  EXPECT_EQ(FirstOf(operations).GetResult(), 1u);
  deferred[0].Complete(1);
  // AllOf waits for the remaining operations even though one has failed already, and passes the
  // error on at the end.
  EXPECT_FALSE(all.IsCompleted());
  deferred[2].Complete(3);
  EXPECT_THROW(all.GetResult(), FormatError);
}

TEST(Promise, CancellingEndsTheWaitAndNotTheOperation) {
  Deferred<int> deferred;
  CancellationSource source;
  const Awaiter<int> cancelled = OrCancelled(deferred.GetAwaiter(), source.Token());
  // An empty token never cancels, so this wait lasts until the operation itself is complete.
  const Awaiter<int> served = OrCancelled(deferred.GetAwaiter(), {});
  source.Cancel();
  EXPECT_THROW(cancelled.GetResult(), CancelledError);
  deferred.Complete(4);
  EXPECT_EQ(served.GetResult(), 4);
}

}  // namespace
}  // namespace Framework
