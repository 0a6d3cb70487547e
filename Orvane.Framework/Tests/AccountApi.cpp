#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "Orvane.Framework/Http/HttpProtocol.h"

namespace Framework::Http {
namespace {

// Answers every request with one response and keeps what was asked.
struct Transport : IHttpTransport {
  IEither<std::string, HttpResponse> Answer = Left<std::string>("no answer");
  std::string Method, Url, Content;
  HttpHeaders Headers;

  Awaiter<IEither<std::string, HttpResponse>> Send(std::string method, std::string url, HttpHeaders headers,
                                                   std::string content) override {
    Method = method, Url = url, Headers = headers, Content = content;
    return ToAsync(IEither<std::string, HttpResponse>(Answer));
  }
};

const std::string Server = "https://example.net:8080/old/path?build=7";

TEST(AccountApi, AsksAsTheServiceExpects) {
  Transport transport;
  HttpProtocol api(transport);
  const HttpHeaders json{{"Content-Type", "application/json"}};

  Forget(api.Guest(Server, "a b&c"));
  EXPECT_EQ(transport.Method + " " + transport.Url, "POST https://example.net:8080/guest?build=7&device_id=a+b%26c");
  EXPECT_EQ(transport.Headers, HttpHeaders());
  EXPECT_EQ(transport.Content, "");

  Forget(api.Game("http://[::1]:90", "t"));
  EXPECT_EQ(transport.Method + " " + transport.Url, "POST http://[::1]:90/game?auth_token=t");
  Forget(api.GetBindings(Server, "t"));
  EXPECT_EQ(transport.Method + " " + transport.Url, "GET https://example.net:8080/binding?build=7&auth_token=t");

  Forget(api.Login(Server, FacebookAuthorizationInfo{"secret"}));
  EXPECT_EQ(transport.Method + " " + transport.Url, "POST https://example.net:8080/login?build=7");
  EXPECT_EQ(transport.Headers, json);
  EXPECT_EQ(transport.Content, R"({"access_token":"secret","social":"facebook"})");

  Forget(api.Register(Server, "d", ErrorAuthorizationInfo(), ""));
  EXPECT_EQ(transport.Content, R"({"authorization_info":{"uid":null,"social":"test"},"metadata":""})");
  Forget(api.Bind(Server, "t", GameCenterAuthorizationInfo{"url", "salt", "sig", 0, "uid"}, "m"));
  EXPECT_EQ(transport.Method + " " + transport.Url, "POST https://example.net:8080/binding?build=7&auth_token=t");
  EXPECT_EQ(transport.Content,
            R"({"authorization_info":{"public_key_url":"url","salt":"salt","signature":"sig","timestamp":0,)"
            R"("uid":"uid","social":"game_center"},"metadata":"m"})");
}

TEST(AccountApi, EveryAnswerEndsInAReplyOrAText) {
  Transport transport;
  HttpProtocol api(transport);
  const auto guest = [&](int status, std::string body) {
    transport.Answer = Right(HttpResponse{status, body});
    const auto reply = api.Guest(Server, "d").GetResult();
    return reply.IsRight() ? "token " + reply.AsRight().AuthToken : reply.AsLeft();
  };
  const struct {
    int Status;
    std::string Body, Expected;
  } cases[] = {
      {200, R"({"more":[1],"auth_token":"t"})", "token t"},
      {200, R"({"auth_token":null})", "token "},
      {200, R"({"Auth_Token":"t"})", "invalid_content"},
      {200, R"({"auth_token":5})", "invalid_content"},
      {200, R"({"auth_token":"t",})", "invalid_content"},
      {200, "{\"auth_token\":\"\xff\"}", "invalid_content"},
      {200, "null", "invalid_content"},
      {200, "", "invalid_content"},
      {200, std::string(1 << 20, '['), "invalid_content"},
      {201, R"({"auth_token":"t"})", "StatusCode is 201"},
      {204, "", "StatusCode is 204"},
      {400, "database_conflict", "database_conflict"},
      {400, "", ""},
      {422, R"({"message":"too young"})", "too young"},
      {422, "too young", "invalid_content"},
      {500, "database_conflict", "StatusCode is 500"},
  };
  for (const auto& [status, body, expected] : cases) EXPECT_EQ(guest(status, body), expected) << body.substr(0, 99);

  transport.Answer = Right(HttpResponse{400, "/game?auth_token=my%2Fsecret is not my/secret"});
  EXPECT_EQ(api.Game(Server, "my/secret").GetResult().AsLeft(), "/game?auth_token=... is not ...");
  EXPECT_THAT(api.Guest(Server, "my/secret").GetResult().AsLeft(), testing::Not(testing::HasSubstr("secret")));
  EXPECT_THAT(api.Register(Server, "my/secret", TestAuthorizationInfo{}, "").GetResult().AsLeft(),
              testing::Not(testing::HasSubstr("secret")));
  EXPECT_THAT(api.Login(Server, OrvaneIdAuthorizationInfo{"my/secret"}).GetResult().AsLeft(),
              testing::Not(testing::HasSubstr("secret")));

  transport.Answer = Left<std::string>("unreachable");
  EXPECT_EQ(api.GetBindings(Server, "t").GetResult().AsLeft(), "unreachable");
  transport.Answer = Right(HttpResponse{204, "whatever"});
  EXPECT_TRUE(api.Bind(Server, "t", TestAuthorizationInfo{"u"}, "").GetResult().IsRight());
  transport.Answer = Right(HttpResponse{200, ""});
  EXPECT_EQ(api.Bind(Server, "t", TestAuthorizationInfo{"u"}, "").GetResult().AsLeft(), "StatusCode is 200");
}

TEST(AccountApi, ReadsGrantsAndBindingsWholeOrNotAtAll) {
  const auto port = [](std::string text) -> int {
    const auto grant = ReadMessage<GameResponse>(R"({"uid":"u","token":"t","host":"h","port":)" + text + "}");
    return grant ? grant->Port : -1;
  };
  EXPECT_EQ(port("65535"), 65535);
  EXPECT_EQ(port("0"), 0);
  for (const char* wrong : {"65536", "-1", "7.0", "7e1", "\"7\"", "null", "18446744073709551623"}) {
    EXPECT_EQ(port(wrong), -1) << wrong;
  }
  EXPECT_FALSE(ReadMessage<GameResponse>(R"({"token":"t","host":"h","port":7})"));

  using Bindings = std::vector<BindingsResponseElement>;
  EXPECT_EQ(ReadMessage<Bindings>("[]"), Bindings());
  EXPECT_EQ(ReadMessage<Bindings>(R"([{"social":"facebook","metadata":"","social_id":"5"}])"),
            (Bindings{{"5", "facebook", ""}}));
  for (const char* wrong : {"{}", "[null]", R"([{"social":"facebook","social_id":"5"}])",
                            R"([{"social":"facebook","social_id":"5","metadata":{}}])"}) {
    EXPECT_FALSE(ReadMessage<Bindings>(wrong)) << wrong;
  }
}

TEST(AccountApi, BrokenRepliesAreRefusedOrUnderstood) {
  const std::string reply = R"([{"social":"facebook","metadata":"\u00e4","social_id":"5","more":{"a":[1e9,null]}}])";
  std::mt19937 random(7);
  int understood = 0;
  for (int round = 0; round < 20'000; ++round) {
    std::string broken = reply;
    for (auto changes = random() % 4 + 1; changes > 0; --changes) {
      const std::size_t at = random() % broken.size();
      if (random() % 2) {
        broken[at] = reply[random() % reply.size()];
      } else {
        broken.erase(at, random() % 4);
      }
    }
    const auto bindings = ReadMessage<std::vector<BindingsResponseElement>>(broken);
    if (!bindings) continue;
    ++understood;
    ASSERT_EQ(ReadMessage<std::vector<BindingsResponseElement>>(WriteMessage(*bindings)), bindings) << broken;
  }
  EXPECT_GT(understood, 0);
}

TEST(AccountApi, CredentialsComeBackAsTheirKindAndPrintWithoutSecrets) {
  const AuthorizationInfo all[] = {
      AppleSignInAuthorizationInfo{"secret"}, OrvaneIdAuthorizationInfo{"secret"},
      TestAuthorizationInfo{"secret"},        TestAuthorizationInfo{},
      FacebookAuthorizationInfo{"secret"},    SteamAuthorizationInfo{"secret"},
      GpgsAuthorizationInfo{"secret"},        GameCenterAuthorizationInfo{"secret", "secret", "secret", 5, "secret"}};
  for (const AuthorizationInfo& info : all) {
    EXPECT_EQ(ReadMessage<AuthorizationInfo>(WriteMessage(info)), info);
    EXPECT_THAT(Print(info), testing::Not(testing::HasSubstr("secret")));
  }
  EXPECT_EQ(Print(all[4]), "FacebookAuthorizationInfo { Social = facebook }");
  EXPECT_NE(all[1], all[6]);
  EXPECT_FALSE(ReadMessage<AuthorizationInfo>(R"({"jwt":"secret","social":"nobody"})"));
}

}  // namespace
}  // namespace Framework::Http
