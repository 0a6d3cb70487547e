/*
 * Tests deep links and invitations with the real receivers, manager and generator on top of local
 * SDKs. A test opens a link through the system's event or the attribution SDK's event; the
 * receiver checks it, the manager stores it, and the fixture collects what its listeners hear. The
 * last test needs no scope services: it runs the picture service against a local web server.
 */
#include <gmock/gmock.h>

#include "Engine/Frames/FrameLoop.h"
#include "Engine/Scopes/Scope.h"
#include "Engine/Web/WebRequests.h"
#include "LocalServer/HttpServer.h"
#include "Zendrik.Scripts/Session/Application/GameConfig.h"
#include "Zendrik.Scripts/Session/Links/DeepLinks.h"
#include "Zendrik.Scripts/Session/Links/Invitations.h"
#include "Zendrik.Scripts/Session/Sdks/LocalSdks.h"

namespace Zendrik::Game {
namespace {

struct LinksTest : testing::Test {
  // Reads the link back from the manager, which must therefore store it before it calls its
  // listeners.
  void OnLink() { Heard.push_back(*Manager.DeepLink()); }
  Framework::Subscription Listen() { return Manager.ListenToUpdates(Framework::On<&LinksTest::OnLink>(this)); }
  void Open(const std::string& link) { Root.Resolve<ISystemLinks>().LinkActivated.Raise(link); }

  Engine::FrameLoop Frames;
  Engine::Scope Root{"Root", [](Engine::ScopeBuilder& builder) {
                       const Engine::ServiceRow table[] = {{"SdkJournal"},
                                                           {"LocalAttributionSdk"},
                                                           {"LocalSystemLinks"},
                                                           {"AttributionDeepLinkReceiver"},
                                                           {"EngineDeepLinkReceiver"},
                                                           {"DeepLinkManager"},
                                                           {"InvitationLinkGenerator"}};
                       builder.Add(table);
                     }};
  DeepLinkManager& Manager = Root.Resolve<DeepLinkManager>();
  std::vector<DeepLink> Heard;
};

TEST_F(LinksTest, EachListenerHearsOfALinkOnceUnlessItWasCleared) {
  const auto early = Listen();
  // The expected link shows the parsing: "flag" has no value and is dropped, the second "pubid"
  // wins, and only the first "=" splits "ts=3=4".
  Open("zendrik://friend-link?pubid=1&flag&pubid=12&ts=3=4");
  // Is called at once with the stored link. With the call to `early` that makes two, and `tooLate`
  // adds none after Clear.
  const auto late = Listen();
  Manager.Clear();
  const auto tooLate = Listen();
  const DeepLink link{"zendrik://friend-link", {{"pubid", "12"}, {"ts", "3=4"}}};
  EXPECT_EQ(Heard, std::vector({link, link}));
}

TEST_F(LinksTest, AMalformedLinkLeavesTheGoodOne) {
  Open("zendrik://good?a=1");
  // Each link breaks one rule: more than 8192 bytes, a line break, a byte that isn't UTF-8, and no
  // base address.
  for (const std::string& link : {"zendrik://a?b=" + std::string(9000, 'c'), std::string("zendrik://a\n[1] b?c=d"),
                                  std::string("zendrik://a?b=\xFF"), std::string("?a=b")}) {
    Open(link);
    EXPECT_EQ(Manager.DeepLink()->BaseUrl, "zendrik://good") << link.substr(0, 20);
  }
}

TEST_F(LinksTest, AResolvedLinkNeedsAnAddressAndGivesTexts) {
  using enum ResolvedDeepLink::Outcome;
  // The second Init must not subscribe again, or the link below would be heard twice.
  for (int session = 0; session < 2; ++session) Root.Resolve<AttributionDeepLinkReceiver>().Init();
  const auto listening = Listen();
  const auto& resolved = Root.Resolve<IAttributionSdk>().DeepLinkReceived;
  resolved.Raise({.Status = NotFound, .Parameters = {{"af_dp", "a"}}});
  resolved.Raise({.Parameters = {{"pubid", "1"}}});
  // The number becomes the text "12", and the value without content is left out.
  resolved.Raise({.Parameters = {{"af_dp", "b"}, {"pubid", std::int64_t{12}}, {"rate", 0.5}, {"none", {}}}});
  EXPECT_EQ(Heard, (std::vector<DeepLink>{{"b", {{"af_dp", "b"}, {"pubid", "12"}, {"rate", "0.5"}}}}));
}

TEST_F(LinksTest, AnInvitationLeadsBackIntoTheGame) {
  auto& generator = Root.Resolve<InvitationLinkGenerator>();
  const auto generate = [&] {
    const auto link = generator.GenerateInviteLink(InvitationType::InviteFriend, "zendrik://friend", {{"pubid", "7"}});
    return IAttributionSdk::Link(link.GetResult());
  };
  EXPECT_EQ(generate().AsLeft(), "not_initialized");
  // An empty config is enough, because InviteFriend has a campaign by default.
  generator.Init({});
  ASSERT_TRUE(generate().IsRight());
  // This second link also shows that the generator is free again after the first.
  Open(generate().AsRight());
  EXPECT_EQ(
      Manager.DeepLink(),
      (DeepLink{"zendrik://friend", {{"campaign", "Invite%20Friend"}, {"channel", "af_invite"}, {"pubid", "7"}}}));
}

TEST_F(LinksTest, ThePictureComesFromTheFirstHostThatHasIt) {
  std::vector<std::string> asked;
  LocalServer::HttpServer server([&](const LocalServer::HttpRequest& request) {
    asked.push_back(request.Method + " " + request.Path);
    return LocalServer::HttpAnswer{request.Path.starts_with("/b") ? 200 : 404, ""};
  });
  ClientConfig hosts;
  // The slash after "/b" must not be doubled in the requested path.
  hosts.CdnUrls = {server.Url() + "/a", server.Url() + "/b/", server.Url() + "/c"};
  const GameConfig config(hosts);
  Engine::WebRequests web;
  DeeplinkImageUrlService service(config, web);
  for (int time = 0; time < 2; ++time) {
    const auto url = service.GetImageUrl();
    // Runs a frame and then the server in turn until the answer is there. The second time, the
    // remembered address is ready at once and the server isn't asked.
    for (; !url.IsCompleted(); server.Serve(1)) Frames.Step(std::chrono::milliseconds(1));
    EXPECT_EQ(url.GetResult().AsRight(), server.Url() + "/b/icons/App_Icon_200.png");
  }
  EXPECT_THAT(asked, testing::ElementsAre("HEAD /a/icons/App_Icon_200.png", "HEAD /b/icons/App_Icon_200.png"));
}

}  // namespace
}  // namespace Zendrik::Game
