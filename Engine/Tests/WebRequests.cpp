/*
 * Sends web requests to small servers on this computer and checks what comes back, above all when
 * an answer is broken, late or missing. A `RawServer` answers one connection on its own thread
 * with the bytes that the test chooses, while `Wait` steps the frame loop on the test's thread
 * until the awaiter is completed. Name lookups pass through a replaced `getaddrinfo`, which can be
 * made to hang for one name. Several tests destroy the `WebRequests` early, to see that it ends
 * while work is still running.
 */
#include "Engine/Web/WebRequests.h"

#include <dlfcn.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <netdb.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <future>
#include <thread>

#include "Engine/Frames/FrameLoop.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "Engine/Web/EngineHttpTransport.h"
#include "Engine/Web/Ping.h"
#include "Orvane.Framework/Tests/NoFreeFiles.h"

namespace {

// While it is set, the lookup of "slow.test" doesn't end.
std::atomic<bool> isResolverStuck = false;

}  // namespace

// Takes the place of the system's.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** result) {
  if (name && std::string_view(name) == "slow.test") {
    // Blocks only while the flag is true. Whoever clears it must also notify, or this thread may
    // sleep on.
    isResolverStuck.wait(true);
    return EAI_AGAIN;
  }
  // RTLD_NEXT finds the definition after this one, which is the system's. Calling `getaddrinfo` by
  // name would lead back here without end.
  static const auto system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  return system(name, service, hints, result);
}

namespace Engine {
namespace {

using namespace std::literals;
using testing::HasSubstr;

// Takes one connection, reads the request's head and lets the test say what comes back.
class RawServer {
 public:
  explicit RawServer(std::function<void(RawServer&)> answer) : _listener(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    // The port is still 0, so the system picks a free one, and `getsockname` below tells which.
    // The socket listens before the thread starts, so a client can connect even before `accept` is
    // reached.
    bind(_listener, reinterpret_cast<sockaddr*>(&address), size);
    listen(_listener, 1);
    getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size);
    Url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
    _thread = std::thread([this, answer] {
      _connection = accept(_listener, nullptr, nullptr);
      char buffer[4096];
      // Reads up to the blank line that ends the head. If `accept` failed, `recv` fails too and
      // the loop ends; `answer` still runs then, but its `Say` returns false.
      while (Request.find("\r\n\r\n") == Request.npos) {
        const ssize_t read = recv(_connection, buffer, sizeof buffer, 0);
        if (read <= 0) break;
        Request.append(buffer, static_cast<std::size_t>(read));
      }
      answer(*this);
      close(_connection);
    });
  }
  ~RawServer() {
    shutdown(_listener, SHUT_RDWR);  // ends the wait for a connection that never came
    // The thread uses the sockets and the members, so it has to end before they go.
    Join();
    close(_listener);
  }

  // Returns false once the other side has hung up, which ends the endless answers below. Without
  // MSG_NOSIGNAL, the process would get SIGPIPE instead.
  bool Say(std::string_view bytes) { return send(_connection, bytes.data(), bytes.size(), MSG_NOSIGNAL) > 0; }
  // Blocks until the other side closes the connection, or sends another byte.
  void AwaitCut() {
    char byte;
    (void)recv(_connection, &byte, 1, 0);
  }
  void Join() {
    if (_thread.joinable()) _thread.join();
  }

  // The server's thread fills `Request`, so a test may read it only after `Join`.
  std::string Url, Request;

 private:
  int _listener, _connection = -1;
  std::thread _thread;
};

class Web : public testing::Test {
 protected:
  template <class T>
  T Wait(const Framework::Awaiter<T>& awaiter) {
    // Nothing else steps the loop in these tests, so it has to go on here. After 20 seconds the
    // exception fails the test instead of letting it hang.
    for (const auto start = std::chrono::steady_clock::now(); !awaiter.IsCompleted();) {
      if (std::chrono::steady_clock::now() - start > 20s) throw std::runtime_error("no end");
      std::this_thread::sleep_for(1ms);
      _loop.Step(1ms);
    }
    return awaiter.GetResult();
  }

  FrameLoop _loop;
  // Held by a pointer so that a test can destroy it early. Declared after the loop, it is
  // otherwise destroyed before it.
  std::unique_ptr<WebRequests> _web = std::make_unique<WebRequests>();
};

TEST_F(Web, SendsWhatItIsToldAndTakesEveryStatus) {
  // The body holds a zero byte, which counts towards the 4 and must not end the text. A status of
  // 404 is still an answer, not an error.
  RawServer server([](RawServer& self) { self.Say("HTTP/1.1 404 Gone\r\nContent-Length: 4\r\n\r\nno\0!"sv); });
  const WebResponse response = Wait(
      _web->Send({.Method = "POST", .Url = server.Url + "a?b=c", .Headers = {{"X-First", "1"}, {"X-Second", "2"}}}));
  server.Join();
  EXPECT_EQ(response.Code, 404);
  EXPECT_EQ(response.Body, std::string("no\0!", 4));
  EXPECT_THAT(server.Request, testing::StartsWith("POST /a?b=c HTTP/1.1\r\n"));
  EXPECT_THAT(server.Request, HasSubstr("X-First: 1\r\nX-Second: 2\r\n"));
  EXPECT_THAT(server.Request, HasSubstr("Content-Length: 0\r\n"));
  EXPECT_THAT(server.Request, testing::Not(HasSubstr("Content-Type")));
}

TEST_F(Web, BrokenAnswersBecomeErrors) {
  const struct {
    const char* What;
    std::function<void(RawServer&)> Answer;
  } cases[] = {
      {"nothing", [](RawServer&) {}},
      {"no HTTP", [](RawServer& self) { self.Say("hello\r\n\r\n"); }},
      {"half a body", [](RawServer& self) { self.Say("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\n{\"a"); }},
      {"a length that is no number",
       [](RawServer& self) { self.Say("HTTP/1.1 200 OK\r\nContent-Length: -5\r\n\r\n{}"); }},
      {"a broken chunk",
       [](RawServer& self) { self.Say("HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\nzz\r\n{}"); }},
      {"headers without end",
       [](RawServer& self) {
         self.Say("HTTP/1.1 200 OK\r\n");
         while (self.Say("X-More: " + std::string(5000, 'x') + "\r\n")) continue;
       }},
      {"a body without end",
       [](RawServer& self) {
         self.Say("HTTP/1.1 200 OK\r\nContent-Length: 999999999999\r\n\r\n");
         while (self.Say(std::string(50'000, 'x'))) continue;
       }},
      {"too late", [](RawServer& self) { std::this_thread::sleep_for(1500ms), self.Say("HTTP/1.1 200 OK\r\n\r\n"); }},
  };
  for (const auto& [what, answer] : cases) {
    RawServer server(answer);
    // The limit is 1,048,576 bytes, far below the 999,999,999,999 that one case announces. The
    // last case answers after 1.5 seconds, past the timeout of 1.
    const WebResponse response = Wait(_web->Send({.Url = server.Url, .TimeoutSeconds = 1, .MaxBytes = 1 << 20}));
    EXPECT_EQ(response.Code, 0) << what;
    EXPECT_NE(response.Error, "") << what;
    // What came before the failure is dropped, such as the `{"a` of the half body.
    EXPECT_EQ(response.Body, "") << what;
  }
  EXPECT_EQ(Wait(_web->Send({.Url = "file:///etc/hostname"})).Code, 0);
}

TEST_F(Web, TakeAsLongAsSomethingComes) {
  RawServer slow([](RawServer& self) {
    self.Say("HTTP/1.1 200 OK\r\nContent-Length: 9000\r\n\r\n");
    // Five parts of 1800 bytes make the promised 9000. They take 2.5 seconds in all, longer than
    // `StallSeconds`, but no pause is longer than about half a second.
    for (int part = 0; part < 5; ++part) std::this_thread::sleep_for(500ms), self.Say(std::string(1800, 'x'));
  });
  RawServer silent([](RawServer& self) { self.AwaitCut(); });
  const auto answer = _web->Send({.Url = slow.Url, .StallSeconds = 2});
  // The stall of 2 seconds must end this one well before its timeout of 6.
  const WebRequest vain{.Url = silent.Url, .TimeoutSeconds = 6, .StallSeconds = 2};
  EXPECT_THAT(Wait(_web->Send(vain)).Error, HasSubstr("too slow"));
  EXPECT_EQ(Wait(answer).Body.size(), 9000u) << Wait(answer).Error;
}

TEST_F(Web, StrangersCertificateIsRefused) {
  const TemporaryFolder folder;
  const std::string inFolder = "cd '" + folder.string() + "' && exec openssl ";
  // The certificate names localhost, as the URL below does, so the host name is no reason to
  // refuse it. It is signed only by itself.
  ASSERT_EQ(
      std::system((inFolder + "req -x509 -newkey rsa:2048 -nodes -subj /CN=localhost 2>&- -keyout key -out certificate")
                      .c_str()),
      0);
  // With port 0 the system picks a free one, which the loop below reads from the ACCEPT line.
  // `-naccept 1` ends the server after one connection; otherwise `pclose` would wait for it
  // forever.
  FILE* server =
      popen((inFolder + "s_server -www -naccept 1 -accept 127.0.0.1:0 2>&1 -key key -cert certificate").c_str(), "r");
  int port = 0;
  for (char line[256]; port == 0 && std::fgets(line, sizeof line, server);) {
    std::sscanf(line, "ACCEPT 127.0.0.1:%d", &port);
  }
  const WebResponse response = Wait(_web->Send({.Url = "https://localhost:" + std::to_string(port)}));
  EXPECT_EQ(response.Code, 0);
  EXPECT_THAT(response.Error, HasSubstr("certificate"));
  pclose(server);
}

TEST_F(Web, EndWithTheirOwnerWhileTheyRun) {
  // Declared before the server, whose thread uses it, so that it is destroyed later.
  std::promise<void> answered;
  RawServer server([&](RawServer& self) {
    self.Say("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\n{");
    answered.set_value();
    self.AwaitCut();
  });
  bool ended = false;
  // The response and the flag are parameters, not captures, because the lambda is gone after this
  // statement while its coroutine still waits.
  Framework::Forget([](Framework::Awaiter<WebResponse> response, bool& flag) -> Framework::Awaiter<> {
    // Its destructor shows that the waiting coroutine was destroyed, although it never went on
    // after `co_await`.
    struct Ended {
      bool& Flag;
      ~Ended() { Flag = true; }
    } local{flag};
    co_await std::move(response);
    ADD_FAILURE() << "nobody should hear of it";
  }(_web->Send({.Url = server.Url}), ended));
  for (int i = 0; i < 9; ++i) Framework::Forget(_web->Send({.Url = "http://127.0.0.1:1/"}));
  // By now one of the two promised bytes has been sent, so the request is surely under way when
  // its owner goes.
  answered.get_future().wait();
  _web.reset();
  EXPECT_TRUE(ended);
}

TEST_F(Web, DontWaitForALookupThatTakesTooLong) {
  struct StuckResolver {
    StuckResolver() { isResolverStuck = true; }
    // The flag is cleared before the notification, since a waiter that wakes and still finds it
    // true sleeps again.
    ~StuckResolver() {
      isResolverStuck = false;
      isResolverStuck.notify_all();
    }
  };
  const StuckResolver stuck;
  const WebRequest request{.Url = "http://slow.test/", .TimeoutSeconds = 1};
  EXPECT_THAT(Wait(_web->Send(request)).Error, HasSubstr("timed out"));
  Framework::Forget(_web->Send(request));
  std::this_thread::sleep_for(10ms);
  // The lookup is still stuck here, because `stuck` is destroyed only after this line. Waiting for
  // it would hang the test.
  _web.reset();
}

TEST_F(Web, DontBeginWhereNothingCouldWakeTheirThread) {
  // Done first, so that the files this instance closes don't become free again under
  // `noFreeFiles`.
  _web.reset();
  const Framework::NoFreeFiles noFreeFiles;
  EXPECT_THROW(WebRequests(), Framework::Error);
}

TEST_F(Web, TransportTellsAnswersFromFailures) {
  EngineHttpTransport transport(*_web, 20s);
  RawServer server([](RawServer& self) { self.Say("HTTP/1.1 204 Done\r\n\r\n"); });
  EXPECT_EQ(Wait(transport.Send("GET", server.Url, {}, {})).AsRight().StatusCode, 204);

  // Nobody listens there, and a proxy isn't asked.
  RawServer proxy([](RawServer& self) { self.Say("HTTP/1.1 204 Done\r\n\r\n"); });
  // This proxy would answer with 204, so an error below shows that it wasn't asked.
  setenv("http_proxy", proxy.Url.c_str(), 1);
  for (const char* url : {"http://127.0.0.1:1/", "http://localhost:1/", "http://[::1]:1/"}) {
    EXPECT_NE(Wait(transport.Send("GET", url, {}, {})).AsLeft(), "") << url;
  }
  unsetenv("http_proxy");

  EXPECT_EQ(UrlHost::Of("https://example.com/").Port, 443) << "where a ping looks for an answer";

  RawServer late([](RawServer& self) { std::this_thread::sleep_for(1500ms), self.Say("HTTP/1.1 204 Done\r\n\r\n"); });
  // The answer would come after 1.5 seconds, so the transport's own limit of half a second has to
  // turn it into a failure.
  EXPECT_TRUE(Wait(EngineHttpTransport(*_web, 500ms).Send("GET", late.Url, {}, {})).IsLeft());
}

}  // namespace
}  // namespace Engine
