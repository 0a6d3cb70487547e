#include "LocalServer/AccountService.h"

#include <fmt/format.h>
#include <openssl/rand.h>

#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>

#include "Engine/Log/Log.h"
#include "LocalServer/Players/PlayerFile.h"
#include "Orvane.Framework/Http/AccountMessages.h"
#include "Orvane.Framework/Text/Sha256.h"

namespace LocalServer {
namespace {

using namespace Framework;
using namespace Framework::Http;

constexpr const char* FileName = "Accounts.json";
constexpr std::size_t MaxTokens = 32;  // of one account, the latest

const HttpAnswer Conflict{400, "database_conflict"};
const HttpAnswer NotFound{400, "database_not_found"};
const HttpAnswer NotStored{400, "not_stored"};

HttpAnswer Refuse(std::string message) {
  return {422, WriteMessage(ErrorResponse{std::move(message)})};
}

std::string NewSecret() {
  std::array<unsigned char, 32> bytes;
  RAND_bytes(bytes.data(), bytes.size());
  return fmt::format("{:02x}", fmt::join(bytes, ""));
}

// Who a credential stands for: the kind of sign-in and the user's id there.
std::pair<std::string, std::string> IdentityOf(const AuthorizationInfo& info) {
  const auto social = std::visit([](const auto& credential) { return credential.Social; }, info);
  return {std::string(social), Sha256(WriteMessage(info))};
}

bool IsAccount(const nlohmann::json& account) {
  if (!account.is_object()) return false;
  const auto member = [&](const char* name) { return account.value(name, nlohmann::json()); };
  const auto holdsTexts = [](const nlohmann::json& items) {
    return std::ranges::all_of(items, &nlohmann::json::is_string);
  };
  return member("device").is_string() && member("tokens").is_array() && holdsTexts(member("tokens")) &&
         member("bindings").is_object() && holdsTexts(member("bindings"));
}

}  // namespace

AccountService::AccountService(Vault& vault, Grant grant)
    : _vault(vault), _grant(std::move(grant)), _stored(std::make_unique<nlohmann::json>()) {
  _accounts = nlohmann::json::parse(_vault.Read(FileName).value_or("{}"), nullptr, false);
  if (!_accounts.is_object() || !std::ranges::all_of(_accounts, IsAccount)) {
    _vault.PutAside(FileName, "it holds something else than accounts");
    _accounts = nlohmann::json::object();
  }
  _saved = _accounts.dump();
}

AccountService::~AccountService() = default;

HttpAnswer AccountService::Handle(const HttpRequest& request) {
  try {
    return Answer(request);
  } catch (const std::system_error& error) {
    // Such as a full disk. What is not stored has not happened.
    Engine::Log::Error(fmt::format("The accounts can't be stored: {}", error.what()));
    _accounts = nlohmann::json::parse(_saved);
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

  const std::string uid = UidOfToken(argument("auth_token"));
  if (call == "POST /game") return uid.empty() ? NotFound : Game(uid);
  if (call == "GET /binding") return uid.empty() ? NotFound : GetBindings(_accounts[uid]);
  if (call == "POST /binding") return uid.empty() ? NotFound : Bind(_accounts[uid], request.Body);
  return {404, ""};
}

std::vector<std::string> AccountService::Uids() const {
  std::vector<std::string> uids;
  for (const auto& [uid, account] : _accounts.items()) uids.push_back(uid);
  return uids;
}

std::string AccountService::UidOfToken(const std::string& token) const {
  const std::string digest = Sha256(token);
  return Find([&](const Account& account) {
    const Account& tokens = account["tokens"];
    return std::find(tokens.begin(), tokens.end(), digest) != tokens.end();
  });
}

bool AccountService::IsBound(const std::string& uid) const {
  return _accounts.contains(uid) && !_accounts[uid]["bindings"].empty();
}

HttpAnswer AccountService::Guest(const std::string& deviceId) {
  if (deviceId.empty()) return Refuse("no device_id");
  const std::string device = Sha256(deviceId);
  std::string uid = Find([&](const Account& account) { return account["device"] == device; });
  if (uid.empty()) {
    uid = NewAccount();
    _accounts[uid]["device"] = device;
  }
  return SignIn(uid);
}

HttpAnswer AccountService::Register(const std::string& body) {
  const auto info = ReadMessage<FullAuthorizationInfo>(body);
  if (!info) return Refuse("no authorization_info");
  const auto [social, id] = IdentityOf(info->AuthorizationInfo);
  if (!OwnerOf(social, id).empty()) return Conflict;
  const std::string uid = NewAccount();
  _accounts[uid]["bindings"][social] = id;
  return SignIn(uid);
}

HttpAnswer AccountService::Login(const std::string& body) {
  const auto info = ReadMessage<AuthorizationInfo>(body);
  if (!info) return Refuse("no authorization_info");
  const auto [social, id] = IdentityOf(*info);
  const std::string uid = OwnerOf(social, id);
  return uid.empty() ? NotFound : SignIn(uid);
}

HttpAnswer AccountService::Game(const std::string& uid) {
  const std::string token = NewSecret();
  const GameAddress game = _grant(uid, token);
  return {200, WriteMessage(GameResponse{uid, token, game.Host, game.Port})};
}

HttpAnswer AccountService::GetBindings(const Account& account) const {
  std::vector<BindingsResponseElement> bindings;
  for (const auto& [social, id] : account["bindings"].items()) bindings.push_back({id, social, ""});
  return {200, WriteMessage(bindings)};
}

HttpAnswer AccountService::Bind(Account& account, const std::string& body) {
  const auto info = ReadMessage<FullAuthorizationInfo>(body);
  if (!info) return Refuse("no authorization_info");
  const auto [social, id] = IdentityOf(info->AuthorizationInfo);
  if (account["bindings"].value(social, "") == id) return {204, ""};
  if (!OwnerOf(social, id).empty()) return Conflict;
  account["bindings"][social] = id;
  Save();
  return {204, ""};
}

std::string AccountService::NewAccount() {
  // A player whose account was lost is not handed to whoever comes next.
  std::string uid;
  std::size_t number = _accounts.size();
  do {
    uid = fmt::format("player{0}", ++number);
  } while (_accounts.contains(uid) || _vault.Has(PlayerFileOf(uid)));
  _accounts[uid] = {{"device", ""}, {"tokens", nlohmann::json::array()}, {"bindings", nlohmann::json::object()}};
  return uid;
}

HttpAnswer AccountService::SignIn(const std::string& uid) {
  const std::string token = NewSecret();
  Account& tokens = _accounts[uid]["tokens"];
  tokens.push_back(Sha256(token));
  if (tokens.size() > MaxTokens) tokens.erase(0);
  Save();
  return {200, WriteMessage(TokenResponse{token})};
}

std::string AccountService::Find(const std::function<bool(const Account& account)>& condition) const {
  for (const auto& [uid, account] : _accounts.items()) {
    if (condition(account)) return uid;
  }
  return {};
}

std::string AccountService::OwnerOf(const std::string& social, const std::string& socialId) const {
  return Find([&](const Account& account) { return account["bindings"].value(social, "") == socialId; });
}

void AccountService::Save() {
  std::string text = _accounts.dump(1);
  _vault.Write({{FileName, text}});
  _saved = std::move(text);
}

}  // namespace LocalServer
