/*
 * Signs clients in against the local account service and checks what both sides end up with:
 * tokens, uids, stored files and log lines. Some tests start a client under a device name, get a
 * token for it, and trade this for a game grant, whose uid tells which account was reached. Others
 * call _accounts.Handle without a client, or set _http.AnswerWith so that requests get a prepared
 * answer. A second AccountService on the same _vault plays the part of a restarted server, since
 * it can know only what was stored.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "LocalServer/Tests/Online.h"
#include "Orvane.Framework/Text/Sha256.h"

namespace LocalServer {
namespace {

using namespace std::chrono_literals;
using namespace Framework;
using namespace Framework::Http;
using namespace Network;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;

class SignIn : public Online {
 protected:
  // Call GetToken for the client first, as the tests here do. The returned uid identifies the
  // account, so two clients with equal uids have reached the same one.
  std::string GetUid(Client& client) {
    const GameRequestResult result = Wait(client, client.Auth.Game());
    EXPECT_EQ(result.Kind, GameRequestResult::Success);
    EXPECT_EQ(_granted[result.Grant.Uid], result.Grant.Token);
    client.Auth.SetAuthReceived(result.Grant);
    return result.Grant.Uid;
  }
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
  // Guests whose device is unknown would all share one account.
  EXPECT_EQ(_accounts.Handle({"POST", "/guest", {}, ""}).Status, 422);

  using std::filesystem::perms;
  const auto file = _folder / "phone/FileTokenStorage/auth_auth_key";
  // The comparison is exact, so a single additional permission for the group or for others fails
  // the test.
  EXPECT_EQ(std::filesystem::status(file).permissions(), perms::owner_read | perms::owner_write);
  EXPECT_THAT(*_serverFiles.Read(uid + ".account"), Not(HasSubstr(token.Key)));
  // This service shares only the vault with _accounts. If it accepts the token, the account was
  // really stored and not just kept in memory.
  AccountService restarted(_vault, _now, [](const auto&, const auto&) { return AccountService::GameAddress{"h", 1}; });
  EXPECT_EQ(restarted.Handle({"POST", "/game", {{"auth_token", token.Key}}, ""}).Status, 200);
  for (const Client* client : {first.get(), second.get()}) {
    // Without this line, the checks for secrets below would also pass if nothing had been logged
    // at all.
    EXPECT_THAT(client->Log.Lines, Contains(HasSubstr("GameCommand")));
    for (const std::string& secret : {token.Key, _granted[uid]}) {
      EXPECT_THAT(client->Log.Lines, Not(Contains(HasSubstr(secret))));
    }
  }
}

TEST_F(SignIn, WhoeverSignsInAgainAndAgainStaysSignedIn) {
  for (int i = 0; i < 40; ++i) {
    const HttpAnswer answer = _accounts.Handle({"POST", "/guest", {{"device_id", "phone"}}, ""});
    // The newest token has to work in each round, and for the same account: a repeated sign-in
    // from one device must not open a "player2". The round is printed if this fails.
    EXPECT_EQ(_accounts.UidOfToken(ReadMessage<TokenResponse>(answer.Body)->AuthToken), "player1") << i;
  }
}

TEST_F(SignIn, AccountsOfAnOlderVersionGoOnAndEachChangesAlone) {
  // In a format string, doubled braces stand for single ones. So "player1" becomes
  // "player1":{"device":"...","tokens":["..."],"bindings":{}}, with the SHA-256 hashes of
  // "player1's phone" and "player1's token" in place of the dots.
  const auto account = [](const std::string& name) {
    return fmt::format(R"("{0}":{{"device":"{1}","tokens":["{2}"],"bindings":{{}}}})", name, Sha256(name + "'s phone"),
                       Sha256(name + "'s token"));
  };
  const std::string old = fmt::format("{{{},{}}}", account("player1"), account("player4"));
  _vault.Write({{"Accounts.json", old}});
  // Finds player1 by a token and player4 by a device. Only the second way is a sign-in, and it
  // returns a new token, so player4 is the only account that changes.
  const auto expectKnown = [&](AccountService& accounts) {
    EXPECT_THAT(accounts.Uids(), testing::ElementsAre("player1", "player4"));
    EXPECT_EQ(accounts.UidOfToken("player1's token"), "player1");
    const HttpAnswer answer = accounts.Handle({"POST", "/guest", {{"device_id", "player4's phone"}}, ""});
    EXPECT_EQ(accounts.UidOfToken(ReadMessage<TokenResponse>(answer.Body)->AuthToken), "player4");
    return ReadMessage<TokenResponse>(answer.Body)->AuthToken;
  };
  const auto start = [this] {
    return AccountService(_vault, _now, [](const auto&, const auto&) { return AccountService::GameAddress{"h", 1}; });
  };
  AccountService first = start();
  const std::string token = expectKnown(first);
  AccountService second = start();
  // The first service issued this token, so the second one can know it only from the vault.
  EXPECT_EQ(second.UidOfToken(token), "player4");
  expectKnown(second);
  // The old file must stay as it was, while the changed account gets a file of its own. Looking up
  // player1's token must not write one for player1.
  EXPECT_EQ(_vault.Read("Accounts.json"), old);
  EXPECT_THAT(_vault.Names(".account"), testing::ElementsAre("player4.account"));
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
  // Both clients use the same account by now, so this repeats a binding that exists. It has to
  // succeed without adding a third entry to the list below.
  EXPECT_EQ(Wait(*second, second->Auth.Bind(test)).Kind, BindResult::Success);
  const GetBindingsResult bindings = Wait(*first, first->Auth.GetBindings(token.Key));
  // This is an ASSERT because the next lines would read past the end of a shorter list.
  ASSERT_EQ(bindings.AsRight().size(), 2u);
  EXPECT_EQ(bindings.AsRight()[0].first, SocialType::Facebook);
  EXPECT_EQ(bindings.AsRight()[1].first, SocialType::Test);
  EXPECT_TRUE(Wait(*first, first->Auth.GetBindings("nobody")).IsLeft());
}

TEST_F(SignIn, ATokenThatArrivesWhileNobodyWaitsGoesToTheNextWhoAsks) {
  const auto client = Start("phone");
  client->Social.Account = FacebookAuthorizationInfo{"ann"};
  const ValidToken missed = Wait(*client, client->Auth.RequestNewToken());
  ASSERT_EQ(client->SignIn.State(), Network::NetworkAuthState::RequestingTokenFromQv);
  const Awaiter<ValidToken> again = client->Auth.RequestNewToken();
  // Nothing has run since the request was made, so it can be complete only if the missed token was
  // kept for it.
  ASSERT_TRUE(again.IsCompleted());
  EXPECT_EQ(again.GetResult().Key, missed.Key);
}

TEST_F(SignIn, ASocialSignInGoesOnAfterTheHostWasGoneAtItsEnd) {
  const auto client = Start("phone");
  client->Social.Account = FacebookAuthorizationInfo{"ann"};
  client->Model.Start();
  RunUntil(*client, [&] { return client->SignIn.State() == NetworkAuthState::RequestingTokenFromQv; });
  // Without its machine, the host stays stopped until the token has come.
  client->Host.Controller.Deactivate();
  client->Model.Stop();
  client->Peer.System.Update(0);
  RunUntil(*client, [&] { return !client->Auth.GetNewTokenRequesting(); });
  // If the token had been taken already, the rest of the test would pass without showing that it
  // was kept while the host was stopped.
  ASSERT_FALSE(client->Auth.Token().Value()) << "somebody still waited for the token";
  client->Host.Controller.Activate();
  RunUntil(*client, [&] { return client->IsConnected(); });
  EXPECT_EQ(client->Auth.Token().Value()->Type, SocialType::Facebook);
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
  // Facebook was asked for, but the player ends up as a guest. The second request starts no
  // sign-in of its own and is completed along with the first.
  EXPECT_EQ(Wait(*client, asked).Type, SocialType::Guest);
  EXPECT_TRUE(again.IsCompleted());
}

TEST_F(SignIn, GuestGivesUpAfterItsAttemptsAndBeginsAnew) {
  const struct {
    HttpAnswer Answer;
    // The last case has 18 characters of JSON and 50 spaces, 68 in all. Its first 34 still hold
    // the whole JSON, so only a check of the length can tell that the answer was cut off.
    bool Half;
    std::string Error;
  } cases[] = {
      {{503, ""}, false, "E: Receive an error during guest auth: StatusCode is 503"},
      {{200, "{"}, false, "E: Receive an error during guest auth: invalid_content"},
      {{200, R"({"auth_token":""})"}, false, "E: Receive an empty token during guest auth"},
      // Its half would do by itself.
      {{200, R"({"auth_token":"t"})" + std::string(50, ' ')}, true, "E: Receive an error during guest auth: "},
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
    // One error line is expected for each attempt. Only the beginning is compared, since the last
    // case leaves the rest of the message open.
    EXPECT_EQ(
        std::ranges::count_if(client->Log.Lines, [&](const std::string& line) { return line.starts_with(error); }),
        Client::Attempts)
        << error;
    if (half) {
      _http.AnswerWith.reset();
      _http.AnswersHalf = false;
      // This is still the request from before the critical error. It must get a token once the
      // server answers properly again.
      EXPECT_NE(Wait(*client, token).Key, "");
    }
  }
}

TEST_F(SignIn, ASignInThatSucceedsGivesTheNextOneAllAttemptsAgain) {
  const auto client = Start("phone");
  const Listener critical(client->Errors.CriticalErrorReceived.OnCall, [](const std::string&) { FAIL(); });
  for (int time = 0; time < 2; ++time) {
    // The failures are counted in the whole log. With the lines of the first round still there,
    // the second would stop waiting at once.
    client->Log.Lines.clear();
    _http.AnswerWith = {503, ""};
    const Awaiter<ValidToken> token = client->Auth.RequestNewToken(SocialType::Guest);
    const std::string failure = "E: Receive an error during guest auth: StatusCode is 503";
    // Stops one failure short of the limit, so the last attempt succeeds. If the count were
    // carried over to the second round, its first failure would already raise the critical error.
    RunUntil(*client, [&] { return std::ranges::count(client->Log.Lines, failure) == Client::Attempts - 1; });
    _http.AnswerWith.reset();
    client->Auth.SetToken(Wait(*client, token));
    RunUntil(*client, [&] { return client->SignIn.State() == NetworkAuthState::Disabled; });
    client->Auth.ClearToken();
  }
}

TEST_F(SignIn, EachAnswerForTheGrantHasItsResult) {
  // The code "database_not_found" counts both as plain text and inside a JSON message, but not
  // with a capital letter. Port 65535 is accepted and 0 is not. A token that is null gives
  // InvalidData, whereas a missing port makes the whole content invalid.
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
  // Drops the request before its answer comes after 20 ms. The next request must still get its own
  // result, which is OtherError because _http keeps the answer of the last case.
  client->Auth.Game().reset();
  EXPECT_EQ(Wait(*client, client->Auth.Game()).Kind, GameRequestResult::OtherError);
}

}  // namespace
}  // namespace LocalServer
