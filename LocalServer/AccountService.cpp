#include "LocalServer/AccountService.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <openssl/rand.h>

#include <array>
#include <nlohmann/json.hpp>
#include <ranges>

#include "Engine/Log/Log.h"
#include "LocalServer/Players/PlayerFile.h"
#include "Orvane.Framework/Http/AccountMessages.h"
#include "Orvane.Framework/Text/Sha256.h"

namespace LocalServer {

void to_json(nlohmann::json& stored, const Account& account) {
  stored = {{"device", account.Device}, {"tokens", account.Tokens}, {"bindings", account.Bindings}};
}

void from_json(const nlohmann::json& stored, Account& account) {
  stored.at("device").get_to(account.Device);
  stored.at("tokens").get_to(account.Tokens);
  stored.at("bindings").get_to(account.Bindings);
}

namespace {

using namespace Framework;
using namespace Framework::Http;

using Accounts = std::map<std::string, Account>;

constexpr const char* OldFile = "Accounts.json";  // all accounts of an older version
constexpr std::string_view FileEnding = ".account";
constexpr std::size_t MaxTokens = 32;  // of one account; the oldest ones are forgotten

const HttpAnswer Conflict{400, "database_conflict"};
const HttpAnswer NotFound{400, "database_not_found"};
const HttpAnswer NotStored{400, "not_stored"};
const HttpAnswer TooMany{429, ""};

HttpAnswer Refuse(std::string message) {
  return {422, WriteMessage(ErrorResponse{std::move(message)})};
}

std::string NewSecret() {
  std::array<unsigned char, 32> bytes;
  if (RAND_bytes(bytes.data(), bytes.size()) != 1) throw Error("OpenSSL gives no random numbers.");
  return fmt::format("{:02x}", fmt::join(bytes, ""));
}

// Returns the name of the social network, and a digest by which the service recognises its user.
std::pair<std::string, std::string> IdentityOf(const AuthorizationInfo& info) {
  const auto social = std::visit([](const auto& credential) { return credential.Social; }, info);
  return {std::string(social), Sha256(WriteMessage(info))};
}

// Returns the key in _owners, which tells to whom each device, token and user of a social network belongs. `kind` is
// "device", "token" or the name of the network.
std::string KeyOf(std::string_view kind, std::string_view digest) {
  return fmt::format("{} {}", kind, digest);
}

// Returns all keys (KeyOf) by which this account can be found.
std::vector<std::string> KeysOf(const Account& account) {
  std::vector<std::string> keys{KeyOf("device", account.Device)};
  for (const std::string& token : account.Tokens) keys.push_back(KeyOf("token", token));
  for (const auto& [social, id] : account.Bindings) keys.push_back(KeyOf(social, id));
  return keys;
}

// T is Account, or Accounts for the file with all accounts that an older version has written.
template <class T>
std::optional<T> Load(const Vault& vault, const std::string& name) {
  const std::optional<std::string> text = vault.Read(name);
  try {
    if (text) return nlohmann::json::parse(*text).get<T>();
  } catch (const nlohmann::json::exception&) {
    vault.PutAside(name, "it holds something else than accounts");
  }
  return std::nullopt;
}

}  // namespace

AccountService::AccountService(Vault& vault, const INow& now, Grant grant)
    : _vault(vault), _now(now), _grant(std::move(grant)) {
  // Older versions stored all accounts in one file. Accounts that have a file of their own are newer.
  _accounts = Load<Accounts>(_vault, OldFile).value_or(Accounts());
  for (const std::string& name : _vault.Names(FileEnding)) {
    const std::string uid = name.substr(0, name.size() - FileEnding.size());
    if (auto account = Load<Account>(_vault, name)) _accounts[uid] = std::move(*account);
  }

  // Note to whom each device, token and user of a social network belongs, so that their accounts can be found.
  for (const auto& [uid, account] : _accounts) {
    for (std::string& key : KeysOf(account)) _owners.emplace(std::move(key), uid);
  }
  _nextNumber = _accounts.size() + 1;  // if this number is taken, FindFreeUid goes on to the next one
}

HttpAnswer AccountService::Handle(const HttpRequest& request) {
  try {
    return Answer(request);
  } catch (const std::system_error& error) {
    // The disk may be full. The account hasn't changed in memory either, because Store writes the file first.
    Engine::Log::Error(fmt::format("An account can't be stored: {}", error.what()));
    return NotStored;
  }
}

HttpAnswer AccountService::Answer(const HttpRequest& request) {
  const auto argument = [&](const char* name) {
    const auto found = request.Query.find(name);
    return found == request.Query.end() ? std::string() : found->second;
  };
  const std::string call = request.Method + " " + request.Path;
  if (call == "GET /healthz") return {200, "ok"};
  if (call == "POST /guest") return Guest(argument("device_id"));
  if (call == "POST /register") return Register(request.Body);
  if (call == "POST /login") return Login(request.Body);

  // All other requests are about an existing account, and have to contain one of its tokens.
  const bool isAboutAccount = call == "POST /game" || call == "GET /binding" || call == "POST /binding";
  if (!isAboutAccount) return {404, ""};
  const std::string uid = UidOfToken(argument("auth_token"));
  if (uid.empty()) return NotFound;
  if (call == "POST /game") return Game(uid);
  if (call == "GET /binding") return GetBindings(_accounts.at(uid));
  return Bind(uid, request.Body);
}

std::vector<std::string> AccountService::Uids() const {
  const auto uids = std::views::keys(_accounts);
  return {uids.begin(), uids.end()};
}

std::string AccountService::UidOfToken(const std::string& token) const {
  return OwnerOf(KeyOf("token", Sha256(token)));
}

bool AccountService::IsBound(const std::string& uid) const {
  const auto account = _accounts.find(uid);
  return account != _accounts.end() && !account->second.Bindings.empty();
}

// Guests are recognised by their devices.
HttpAnswer AccountService::Guest(const std::string& deviceId) {
  if (deviceId.empty()) return Refuse("no device_id");
  const std::string device = Sha256(deviceId);
  const std::string uid = OwnerOf(KeyOf("device", device));
  return uid.empty() ? SignUp({.Device = device}) : SignIn(uid, _accounts.at(uid));
}

// Makes an account for a user of a social network.
HttpAnswer AccountService::Register(const std::string& body) {
  const auto info = ReadMessage<FullAuthorizationInfo>(body);
  if (!info) return Refuse("no authorization_info");
  const auto [social, id] = IdentityOf(info->AuthorizationInfo);
  const bool hasAccount = !OwnerOf(KeyOf(social, id)).empty();
  return hasAccount ? Conflict : SignUp({.Bindings = {{social, id}}});
}

// Signs in a user of a social network who has an account already.
HttpAnswer AccountService::Login(const std::string& body) {
  const auto info = ReadMessage<AuthorizationInfo>(body);
  if (!info) return Refuse("no authorization_info");
  const auto [social, id] = IdentityOf(*info);
  const std::string uid = OwnerOf(KeyOf(social, id));
  return uid.empty() ? NotFound : SignIn(uid, _accounts.at(uid));
}

HttpAnswer AccountService::Game(const std::string& uid) {
  const std::string token = NewSecret();
  const GameAddress game = _grant(uid, token);  // the game server now lets the player in with this token
  return {200, WriteMessage(GameResponse{uid, token, game.Host, game.Port})};
}

// Answers with the social networks that the account is connected with.
HttpAnswer AccountService::GetBindings(const Account& account) const {
  std::vector<BindingsResponseElement> bindings;
  for (const auto& [social, id] : account.Bindings) bindings.push_back({id, social, ""});
  return {200, WriteMessage(bindings)};
}

// Connects the account with a user of a social network, so that the player can also sign in as this user.
HttpAnswer AccountService::Bind(const std::string& uid, const std::string& body) {
  const auto info = ReadMessage<FullAuthorizationInfo>(body);
  if (!info) return Refuse("no authorization_info");
  const auto [social, id] = IdentityOf(info->AuthorizationInfo);

  const std::string owner = OwnerOf(KeyOf(social, id));
  const bool isBoundAlready = owner == uid;
  if (isBoundAlready) return {204, ""};
  if (!owner.empty()) return Conflict;

  Account account = _accounts.at(uid);
  account.Bindings[social] = id;
  Store(uid, std::move(account));
  return {204, ""};
}

// Refuses if too many accounts were made in this minute, so that nobody can fill the disk with them.
HttpAnswer AccountService::SignUp(Account account) {
  const auto minute = static_cast<std::int64_t>(_now.Get() / 60'000);
  if (minute != _minute) _newInMinute = 0;
  _minute = minute;
  if (_newInMinute == MostNewInMinute) return TooMany;

  HttpAnswer answer = SignIn(FindFreeUid(), std::move(account));
  ++_newInMinute;
  return answer;
}

// If there is a player's file, the uid is taken even if the account was lost: nobody else may get this game.
std::string AccountService::FindFreeUid() {
  while (true) {
    std::string uid = fmt::format("player{0}", _nextNumber);
    const bool isTaken = _accounts.contains(uid) || _vault.Has(PlayerFileOf(uid));
    if (!isTaken) return uid;
    ++_nextNumber;
  }
}

// The account may be a new one. With the token, the client proves from now on that the account is its own.
HttpAnswer AccountService::SignIn(const std::string& uid, Account account) {
  const std::string token = NewSecret();
  account.Tokens.push_back(Sha256(token));  // the token itself is only known to the client
  if (account.Tokens.size() > MaxTokens) account.Tokens.erase(account.Tokens.begin());  // the oldest
  Store(uid, std::move(account));
  return {200, WriteMessage(TokenResponse{token})};
}

// A key stands for a device, a token, or a user of a social network (KeyOf).
std::string AccountService::OwnerOf(const std::string& key) const {
  const auto owner = _owners.find(key);
  return owner == _owners.end() ? "" : owner->second;
}

// Writes the file first, so that nothing has changed in memory if this fails.
void AccountService::Store(const std::string& uid, Account account) {
  _vault.Write({{uid + std::string(FileEnding), nlohmann::json(account).dump(1)}});

  // The account may have got or lost a token, for example. So replace all keys by which it can be found.
  Account& old = _accounts[uid];
  for (const std::string& key : KeysOf(old)) _owners.erase(key);
  for (std::string& key : KeysOf(account)) _owners.emplace(std::move(key), uid);
  old = std::move(account);
}

}  // namespace LocalServer
