#include <gmock/gmock.h>
#include <stdlib.h>

#include <chrono>
#include <filesystem>
#include <map>

#include "Engine/Frames/FrameLoop.h"
#include "Engine/Web/EngineHttpTransport.h"
#include "LocalServer/AccountService.h"
#include "Orvane.Local.Network/Commands/NetworkCommandController.h"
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
    Now.Set(Now.Time + 20);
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
  EXPECT_NE(GetUid(*Start("tablet")), uid);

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

}  // namespace
}  // namespace LocalServer
