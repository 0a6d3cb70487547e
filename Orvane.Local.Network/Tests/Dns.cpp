/*
 * Tests how host lookups choose an address, try again and time out, and how the session's waits
 * end. ScriptedDns answers DnsModel by hand under a clock that the test sets. EngineDns runs for
 * real on a FrameLoop, with getaddrinfo replaced so that lookups of one name last as long as the
 * test wants. Two atomics tie these lookups to the test: begun tells it how many have started, and
 * mayEnd lets them go in the order of their numbers.
 */
#include <dlfcn.h>
#include <gmock/gmock.h>
#include <netdb.h>

#include <atomic>
#include <queue>
#include <string_view>

#include "Engine/Frames/FrameLoop.h"
#include "Orvane.Local.Network/Dns/DnsModel.h"
#include "Orvane.Local.Network/Tests/TestLog.h"
#include "Orvane.Local.Network/Waits/SessionWaits.h"
#include "Orvane.Tools/Awaiting/FrameworkAwaitModel.h"
#include "Orvane.Tools/Awaiting/MixedWaits.h"

namespace {

// `begun` counts the lookups of "slow.test". Each waits until `mayEnd` reaches its number. The first finds no address.
std::atomic<int> begun = 0, mayEnd = 0;

}  // namespace

// Takes the place of the system's.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** result) {
  // RTLD_NEXT finds the definition after this one, so the call doesn't come back here.
  static const auto system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  // A numeric-only question for the slow name goes to the system, which refuses it at once, so it
  // neither counts nor waits.
  const bool isSlow = name && std::string_view(name) == "slow.test" && !(hints->ai_flags & AI_NUMERICHOST);
  if (!isSlow) return system(name, service, hints, result);

  const int number = ++begun;
  begun.notify_all();
  // wait returns when the value is no longer `ended`. With mayEnd at 1, lookup 1 goes on and
  // lookup 2 keeps waiting.
  for (int ended = mayEnd; ended < number; ended = mayEnd) mayEnd.wait(ended);
  if (number == 1) return EAI_AGAIN;
  addrinfo numeric = *hints;
  // The address is already in numbers, so the system needs no network for it.
  numeric.ai_flags = AI_NUMERICHOST;
  return system("127.0.0.1", service, &numeric, result);
}

namespace Network {
namespace {

using Framework::IpAddress;

std::vector<IpAddress> Addresses(const std::vector<std::string>& texts) {
  std::vector<IpAddress> addresses;
  for (const std::string& text : texts) addresses.push_back(IpAddress::Parse(text).value());
  return addresses;
}

class ScriptedDns final : public IDns {
 public:
  Framework::Awaiter<HostAddresses> GetHostAddresses(std::string host) override {
    Asked.push_back(std::move(host));
    return Answers.emplace().GetAwaiter();
  }
  void Answer(HostAddresses answer) {
    // The oldest question leaves the queue before it is answered, because Complete can run the
    // model on to its next host, which adds a question to Answers.
    Framework::Deferred<HostAddresses> next = std::move(Answers.front());
    Answers.pop();
    next.Complete(std::move(answer));
  }

  std::vector<std::string> Asked;
  std::queue<Framework::Deferred<HostAddresses>> Answers;
};

TEST(Dns, GoesThroughTheHostsUntilOneHasAnAddress) {
  TestLog log;
  Framework::SetNow now;
  Framework::Timers timers(now);
  NetworkErrorsModel errors(log);
  ScriptedDns dns;
  DnsModel model(dns, timers, errors);
  Tools::AwaitComponent waiter;

  const auto found = model.GetAddress(std::vector<std::string>{"a", "b"}, waiter);
  dns.Answer(Framework::Left(std::string("timeout")));
  // An empty list is a failure too, so both hosts have failed now. The model starts again with "a"
  // at 1000, and 999 is still too early.
  dns.Answer(Framework::Right(Addresses({})));
  // Gives false because the model has added the same error already.
  EXPECT_FALSE(errors.Add(NetworkError::Dns::NoResponse("timeout")));
  now.Set(999);
  timers.Update();
  EXPECT_THAT(dns.Asked, testing::ElementsAre("a", "b"));
  now.Set(1000);
  timers.Update();
  dns.Answer(Framework::Left(std::string("timeout")));
  dns.Answer(Framework::Right(Addresses({"1.2.3.4", "::5", "::6", "5.6.7.8"})));
  // The first IPv6 address is taken, although an IPv4 address stands before it.
  EXPECT_EQ(found.GetResult().first.ToString(), "::5");
  EXPECT_EQ(found.GetResult().second, "b");
  // Nothing is left to remove: finding an address has cleared the errors of this source.
  EXPECT_FALSE(errors.Remove(NetworkSource::Dns));

  const auto abandoned = model.GetAddress("c", waiter);
  waiter.Dispose();
  dns.Answer(Framework::Right(Addresses({"1.2.3.4", "5.6.7.8"})));
  EXPECT_FALSE(abandoned.IsCompleted());
  EXPECT_EQ(SelectAddress(Addresses({"1.2.3.4", "5.6.7.8"}))->ToString(), "5.6.7.8");
}

TEST(Dns, AsksTheSystemInTheBackground) {
  Engine::FrameLoop loop;
  const Framework::RealNow now;
  const auto ask = [&](const char* host, int timeout) {
    EngineDns dns(timeout, now);
    const auto answer = dns.GetHostAddresses(host);
    while (!answer.IsCompleted()) loop.Step(std::chrono::milliseconds(1));
    return answer.GetResult();
  };
  EXPECT_EQ(ask("127.0.0.1", 5000).AsRight(), Addresses({"127.0.0.1"}));
  EXPECT_EQ(ask("::1", 5000).AsRight(), Addresses({"::1"}));
  EXPECT_NE(ask("a name of no host", 5000).AsLeft(), "timeout");
  // A lookup may be done before anybody looks at the clock.
  HostAddresses late = ask("localhost", 0);
  // A lookup that was quicker than the clock is asked again, up to 100 times.
  for (int i = 0; i < 100 && late.IsRight(); ++i) late = ask("localhost", 0);
  EXPECT_EQ(late.AsLeft(), "timeout");
}

TEST(Dns, TakesWhatAnEarlierLookupHasFound) {
  Engine::FrameLoop loop;
  const Framework::RealNow now;
  EngineDns dns(20, now);
  const auto ask = [&] {
    const auto answer = dns.GetHostAddresses("slow.test");
    while (!answer.IsCompleted()) loop.Step(std::chrono::milliseconds(1));
    return answer.GetResult();
  };
  const auto letEnd = [](int count) {
    mayEnd = count;
    mayEnd.notify_all();
  };
  for (int tries = 0; tries < 6; ++tries) EXPECT_EQ(ask().AsLeft(), "timeout");
  // Lookups start in the background, so the test waits for the fourth. Six questions lead to no
  // more than four lookups.
  for (int count = begun; count < 4; count = begun) begun.wait(count);
  EXPECT_EQ(begun, 4) << "each keeps a thread";
  letEnd(1);
  EXPECT_EQ(ask().AsLeft(), "timeout") << "the others may still find it";
  letEnd(2);
  HostAddresses found = ask();
  // The second lookup needs a moment to end after letEnd(2), so some questions may still time out
  // before one gets its address.
  for (int tries = 0; tries < 100 && found.IsLeft(); ++tries) found = ask();
  EXPECT_EQ(found.AsRight(), Addresses({"127.0.0.1"}));
  // Lets the remaining lookups end, so that no thread stays blocked on mayEnd.
  letEnd(1000);
}

TEST(SessionWaits, EndWithTheFirstOfTwo) {
  Framework::SetNow now;
  Framework::Timers timers(now);
  Tools::AwaitComponent waiter;
  EXPECT_TRUE(WaitTime(waiter, timers, 0).IsCompleted());
  {
    auto& pause = WaitTime(waiter, timers, 10);
    // The component holds one unfinished wait at a time; a second one is an error until the first
    // completes.
    EXPECT_THROW(WaitTime(waiter, timers, 10), Framework::Error);
    now.Set(10);
    timers.Update();
    EXPECT_TRUE(pause.IsCompleted());
  }

  Framework::Deferred<int> first;
  Framework::Deferred<std::string> second;
  const auto race = [&] {
    return std::make_unique<Tools::OrAwaitModel2<int, std::string>>(
        std::make_unique<Tools::FrameworkAwaitModel<int>>(first.GetAwaiter()),
        std::make_unique<Tools::FrameworkAwaitModel<std::string>>(second.GetAwaiter()));
  };
  auto& early = waiter.Create(race());
  second.Complete("second");
  // Comes too late for `early`, which keeps the result of the second awaiter.
  first.Complete(1);
  EXPECT_EQ(early.GetResult()->AsRight(), "second");
  // Both have completed by now, and then the first one wins.
  EXPECT_EQ(waiter.Create(race()).GetResult()->AsLeft(), 1);
}

}  // namespace
}  // namespace Network
