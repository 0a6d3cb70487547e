/*
 * Sends real requests to a local server that answers 500 to everything, and checks both what
 * arrives there and what the caller gets back. A status of 500 still counts as an answer, so it
 * comes back as Right. Only the last request, which reaches no server, ends as Left.
 */
#include <gmock/gmock.h>

#include "Engine/Frames/FrameLoop.h"
#include "LocalServer/HttpServer.h"
#include "Orvane.Local.Network/Tests/TestLog.h"
#include "Zendrik.Scripts/Session/Network/HttpRequestModel.h"

namespace Zendrik::Game {
namespace {

using namespace std::chrono_literals;
using testing::Contains;

TEST(HttpRequests, GoOutAtOnceAndTakeEveryStatusForAnAnswer) {
  Engine::FrameLoop loop;
  Engine::WebRequests web;
  Network::TestLog log;
  HttpRequestModel requests(web, log);
  LocalServer::HttpRequest asked;
  LocalServer::HttpServer server([&](const LocalServer::HttpRequest& request) {
    asked = request;
    return LocalServer::HttpAnswer{500, "answer"};
  });
  const auto wait = [&](const HttpRequestModel::Response& response) {
    // Server and client take turns on this thread, so a response completes only while both are
    // stepped. The cap ends the wait if none comes.
    for (int i = 0; !response.IsCompleted() && i < 20'000; ++i) {
      server.Serve(1);
      loop.Step(1ms);
    }
    return response.GetResult();
  };
  const HttpRequestModel::Arguments arguments{{"a", "x y&z"}, {"b", "1"}};
  const std::string url = server.Url() + "/collect";

  EXPECT_EQ(wait(requests.SendGet(url, arguments)).AsRight(), "answer");
  EXPECT_EQ(asked.Method + " " + asked.Path, "GET /collect");
  EXPECT_EQ(asked.Query, (std::map<std::string, std::string>{{"a", "x y&z"}, {"b", "1"}}));

  EXPECT_EQ(wait(requests.SendPost(url, arguments)).AsRight(), "answer");
  EXPECT_EQ(asked.Body, "?a=x%20y%26z&b=1");

  // The length keeps the zero byte and what follows it: four letters and two bytes make 6.
  const std::string payload("line\0\xff", 6);
  EXPECT_EQ(wait(requests.SendPost(url, payload)).AsRight(), "without_response");
  EXPECT_EQ(asked.Body, payload);
  EXPECT_THAT(log.Lines, Contains("D: http request ack, response code: 500"));

  EXPECT_TRUE(wait(requests.SendPost("http://127.0.0.1:1", payload)).IsLeft());
  EXPECT_THAT(log.Lines, Contains(testing::StartsWith("E: http request error: ")));
}

}  // namespace
}  // namespace Zendrik::Game
