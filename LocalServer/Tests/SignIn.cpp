#include <gmock/gmock.h>
#include <stdlib.h>

#include <chrono>
#include <filesystem>
#include <map>

#include "Engine/Frames/FrameLoop.h"
#include "Engine/Web/EngineHttpTransport.h"
#include "LocalServer/AccountService.h"
#include "Orvane.Local.Network/Commands/NetworkCommandController.h"
#include "Orvane.Local.Network/Session/NetworkComponent.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Network/SignIn/SignInStateMachine.h"
#include "Orvane.Local.Network/Tests/TestLog.h"
#include "Orvane.Tools/StateMachine/StateMachineRunners.h"

namespace LocalServer {
namespace {

using namespace std::chrono_literals;
using namespace Framework;
using namespace Framework::Http;
using namespace Network;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;

struct TemporaryFolder {
  std::filesystem::path Path = [] {
    std::string name = (std::filesystem::temp_directory_path() / "zendrik-XXXXXX").string();
    return std::filesystem::path(mkdtemp(name.data()));
  }();
  ~TemporaryFolder() { std::filesystem::remove_all(Path); }
};

// A social network that answers at once.
class SocialService final : public ISocialServiceModel {
 public:
  const std::vector<SocialType>& AvailableSocials() const override { return _available; }
  const Tools::Property<SocialServiceState>& State() const override { return _state; }
  void SetState(SocialServiceState state) override { _state.SetValue(state); }
  void LogIn(SocialType type) override {
    if (Account) SetAuthorization(type, SocialAuthorization{"friend", *Account});
    SetState(Account ? SocialServiceState::Success : SocialServiceState::Error);
  }
  const Tools::Property<std::optional<SocialAuthorization>>& GetAuthorization(SocialType type) override {
    return _authorizations[type];
  }
  void SetAuthorization(SocialType type, std::optional<SocialAuthorization> authorization) override {
    _authorizations[type].SetValue(std::move(authorization));
  }

  std::optional<AuthorizationInfo> Account;

 private:
  std::vector<SocialType> _available{SocialType::Facebook};
  Tools::Property<SocialServiceState> _state;
  std::map<SocialType, Tools::Property<std::optional<SocialAuthorization>>> _authorizations;
};

struct NoDns final : IDns {
  Awaiter<HostAddresses> GetHostAddresses(std::string) override {
    return ToAsync(HostAddresses(Left<std::string>("no names here")));
  }
};

// One run of the client, as far as it signs in.
struct Client {
  Client(const std::filesystem::path& folder, std::string url, Engine::WebRequests& web, std::string deeplinkToken = {})
      : Transport(web, 5s),
        Storage(Engine::Files(folder)),
        Settings{std::move(url)},
        Auth("auth_key", folder.filename(), Attempts, Log, std::move(deeplinkToken)) {
    Controller.Activate();
    States.Activate();
  }
  ~Client() { States.Deactivate(); }

  void Frame() {
    Now.Set(Now.Time + 100);
    Timers.Update();
    Machine.Update(0);
    // The player takes the first way to sign in that works.
    if (Selector.IsEnabled().Value()) Selector.SetSelected(Social.Account ? SocialType::Facebook : SocialType::Guest);
  }

  static constexpr int Attempts = 3;

  struct Clock final : INow {
    std::int64_t Time = 1'000'000;
    double Get() const override { return static_cast<double>(Time); }
    void Set(std::int64_t time) { Time = time; }
  } Now;
  Framework::Timers Timers{Now};
  TestLog Log;
  Engine::EngineHttpTransport Transport;
  HttpProtocol Accounts{Transport};
  FileSystemStorage Storage;
  NetworkSettings Settings;
  SocialService Social;
  AuthorizationSelectorModel Selector{Social};
  NetworkErrorsModel Errors{Log};
  NoDns Names;
  DnsModel Dns{Names, Timers, Errors};
  NetworkContext Context{Timers, Log, Settings, Dns, Errors, Accounts, Storage, Selector, Social};

  NetworkAuthModel Auth;
  NetworkOptions Options;
  NetworkModel Model{Auth, Options, Log};
  NetworkComponent Component{{}, Now, Log};
  NetworkCommandController Controller{Context, Model, Component};
  NetworkAuthStateMachineDescription Description = CreateTokenStateMachine();
  Tools::StateMachine::StateMachineModel<NetworkAuthState> State;
  Tools::StateMachine::StateMachineSystem<NetworkAuthState, NetworkContext, NetworkAuthModel> Machine{
      State, Description, Auth, Now};
  Tools::StateMachine::StateMachineController<NetworkAuthState, NetworkContext, NetworkAuthModel> States{
      Context, Auth, State, Description};
};

class SignIn : public testing::Test {
 protected:
  std::unique_ptr<Client> Start(const std::string& device, std::string deeplinkToken = {}) {
    return std::make_unique<Client>(_folder.Path / device, _http.Url(), _web, std::move(deeplinkToken));
  }

  void RunUntil(Client& client, const std::function<bool()>& condition) {
    for (const auto start = std::chrono::steady_clock::now(); !condition();) {
      if (std::chrono::steady_clock::now() - start > 20s) throw std::runtime_error("no end");
      _http.Serve(1);
      _loop.Step(1ms);
      client.Frame();
    }
  }
  template <class T>
  T Wait(Client& client, const Awaiter<T>& awaiter) {
    RunUntil(client, [&] { return awaiter.IsCompleted(); });
    return awaiter.GetResult();
  }
  template <class Command>
  auto Wait(Client& client, const std::unique_ptr<Command>& command) {
    RunUntil(client, [&] { return command->IsCompleted(); });
    return *command->GetResult();
  }

  // What the game does before it connects.
  ValidToken GetToken(Client& client) {
    Token token = Wait(client, client.Auth.RequestLoadToken());
    if (!token) {
      token = Wait(client, client.Auth.DeeplinkToken().empty() ? client.Auth.RequestNewToken()
                                                               : client.Auth.StartLoginWithDeeplink());
      EXPECT_TRUE(Wait(client, client.Auth.SaveToken(*token)).IsRight());
    }
    client.Auth.SetToken(*token);
    RunUntil(client, [&] { return client.State.State().Value() == NetworkAuthState::Disabled; });
    return *token;
  }
  std::string GetUid(Client& client) {
    const GameRequestResult result = Wait(client, client.Auth.Game());
    EXPECT_EQ(result.Kind, GameRequestResult::Success);
    EXPECT_EQ(_granted[result.Grant.Uid], result.Grant.Token);
    client.Auth.SetAuthReceived(result.Grant);
    return result.Grant.Uid;
  }

  TemporaryFolder _folder;
  Engine::FrameLoop _loop;
  Engine::WebRequests _web;
  std::map<std::string, std::string> _granted;
  Engine::Files _serverFiles{_folder.Path / "server"};
  AccountService _accounts{_serverFiles, [this](const std::string& uid, const std::string& token) {
                             _granted[uid] = token;
                             return AccountService::GameAddress{"localhost", 5000};
                           }};
  HttpServer _http{[this](const HttpRequest& request) { return _accounts.Handle(request); }};
};

TEST_F(SignIn, GuestComesBackWithTheStoredTokenAndNothingTellsIt) {
  const auto first = Start("phone");
  const ValidToken token = GetToken(*first);
  EXPECT_EQ(token.Type, SocialType::Guest);
  const std::string uid = GetUid(*first);

  const auto second = Start("phone");
  EXPECT_EQ(GetToken(*second), token);
  EXPECT_EQ(GetUid(*second), uid);
  EXPECT_FALSE(second->Selector.IsEnabled().Value());

  const auto other = Start("tablet");
  GetToken(*other);
  EXPECT_NE(GetUid(*other), uid);

  using std::filesystem::perms;
  const auto file = _folder.Path / "phone/FileTokenStorage/auth_auth_key";
  EXPECT_EQ(std::filesystem::status(file).permissions(), perms::owner_read | perms::owner_write);
  EXPECT_THAT(*_serverFiles.Read("Accounts.json"), Not(HasSubstr(token.Key)));
  for (const Client* client : {first.get(), second.get()}) {
    EXPECT_THAT(client->Log.Lines, Contains(HasSubstr("GameCommand")));
    for (const std::string& secret : {token.Key, _granted[uid]}) {
      EXPECT_THAT(client->Log.Lines, Not(Contains(HasSubstr(secret))));
    }
  }
}

TEST_F(SignIn, SocialAccountIsFoundAgainOnAnotherDevice) {
  const FacebookAuthorizationInfo account{"facebook-secret"};
  const auto first = Start("phone");
  first->Social.Account = account;
  const ValidToken token = GetToken(*first);
  EXPECT_EQ(token.Type, SocialType::Facebook);
  const std::string uid = GetUid(*first);

  const auto second = Start("tablet");
  second->Social.Account = account;
  GetToken(*second);
  EXPECT_THAT(second->Log.Lines, Contains("D: database conflict, trying to login"));
  EXPECT_EQ(GetUid(*second), uid);

  // A second way to sign in is bound once.
  const TestAuthorizationInfo test{"ann"};
  EXPECT_EQ(Wait(*first, first->Auth.Bind(test)).Kind, BindResult::Success);
  EXPECT_EQ(Wait(*second, second->Auth.Bind(test)).Kind, BindResult::DatabaseConflict);
  const GetBindingsResult bindings = Wait(*first, first->Auth.GetBindings(token.Key));
  ASSERT_EQ(bindings.AsRight().size(), 2u);
  EXPECT_EQ(bindings.AsRight()[0].first, SocialType::Facebook);
  EXPECT_EQ(bindings.AsRight()[1].first, SocialType::Test);
  EXPECT_TRUE(Wait(*first, first->Auth.GetBindings("nobody")).IsLeft());
}

TEST_F(SignIn, AccountLinkSignsInByItself) {
  const auto client = Start("phone", "link-secret");
  EXPECT_EQ(GetToken(*client).Type, SocialType::OrvaneId);
  EXPECT_THAT(client->Log.Lines, Not(Contains(HasSubstr("link-secret"))));
}

TEST_F(SignIn, FailedSocialSignInLetsThePlayerChooseAgain) {
  const auto client = Start("phone");
  // Nobody has signed in at the social network yet.
  const Awaiter<ValidToken> asked = client->Auth.RequestNewToken(SocialType::Facebook);
  const Awaiter<ValidToken> again = client->Auth.RequestNewToken(SocialType::OrvaneId);
  EXPECT_THAT(client->Log.Lines, Contains("W: Receiving new token already in progress"));
  EXPECT_EQ(Wait(*client, asked).Type, SocialType::Guest);
  EXPECT_TRUE(again.IsCompleted());
}

TEST_F(SignIn, GuestGivesUpAfterItsAttemptsAndBeginsAnew) {
  const struct {
    HttpAnswer Answer;
    bool Half;
    std::string Error;
  } cases[] = {
      {{503, ""}, false, "E: Receive an error during guest auth: StatusCode is 503"},
      {{200, "{"}, false, "E: Receive an error during guest auth: invalid_content"},
      {{200, R"({"auth_token":""})"}, false, "E: Receive an empty token during guest auth"},
      {{200, R"({"auth_token":"t"})"}, true, "E: Receive an error during guest auth: transfer closed"},
  };
  for (const auto& [answer, half, error] : cases) {
    const auto client = Start("phone");
    std::string critical;
    const Listener listener(client->Errors.CriticalErrorReceived.OnCall,
                            [&](const std::string& text) { critical = text; });
    _http.AnswerWith = answer;
    _http.AnswersHalf = half;
    const Awaiter<ValidToken> token = client->Auth.RequestNewToken();
    RunUntil(*client, [&] { return !critical.empty(); });
    EXPECT_EQ(critical, "authorization attempts expired");
    EXPECT_EQ(
        std::ranges::count_if(client->Log.Lines, [&](const std::string& line) { return line.starts_with(error); }),
        Client::Attempts)
        << error;
    if (half) {
      _http.AnswerWith.reset();
      _http.AnswersHalf = false;
      EXPECT_NE(Wait(*client, token).Key, "");
    }
  }
}

TEST_F(SignIn, EachAnswerForTheGrantHasItsResult) {
  const struct {
    HttpAnswer Answer;
    GameRequestResult::Case Expected;
    std::string Error;
  } cases[] = {
      {{400, "database_not_found"}, GameRequestResult::DatabaseNotFound, ""},
      {{422, R"({"message":"database_not_found"})"}, GameRequestResult::DatabaseNotFound, ""},
      {{400, "Database_not_found"}, GameRequestResult::OtherError, "Database_not_found"},
      {{200, R"({"uid":"u","token":"t","host":"h","port":0})"}, GameRequestResult::InvalidData, ""},
      {{200, R"({"uid":"u","token":null,"host":"h","port":1})"}, GameRequestResult::InvalidData, ""},
      {{200, R"({"uid":"u","token":"t","host":"h","port":65535})"}, GameRequestResult::Success, ""},
      {{200, R"({"uid":"u","token":"t","host":"h"})"}, GameRequestResult::OtherError, "invalid_content"},
  };
  const auto client = Start("phone");
  client->Auth.SetToken({"key"});
  for (const auto& [answer, expected, error] : cases) {
    _http.AnswerWith = answer;
    const GameRequestResult result = Wait(*client, client->Auth.Game());
    EXPECT_EQ(result.Kind, expected) << answer.Body;
    EXPECT_EQ(result.Error, error);
  }

  // A late answer finds nobody.
  _http.AnswerAfter = 20ms;
  client->Auth.Game().reset();
  EXPECT_EQ(Wait(*client, client->Auth.Game()).Kind, GameRequestResult::OtherError);
}

}  // namespace
}  // namespace LocalServer
