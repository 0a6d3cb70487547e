/*
 * Runs the account service behind an HTTP server, and a game server, together with the clients of
 * the tests built on it. Everything moves a little in Frame, and the waits go through RunUntil,
 * which calls Frame until a condition holds. The account service calls back into the fixture,
 * which notes a player's token, grants it at the game server and answers with that server's
 * address. GetToken takes a client from its saved token, or a new one, to a finished sign-in.
 */
#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <thread>

#include "Engine/Frames/FrameLoop.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "LocalServer/AccountService.h"
#include "LocalServer/GameServer.h"
#include "LocalServer/Tests/Client.h"

namespace LocalServer {

// The services and their clients, all in the test's thread.
class Online : public testing::Test {
 protected:
  explicit Online(Framework::AddressFamily family = Framework::AddressFamily::IPv4) : _family(family) {}

  std::unique_ptr<Client> Start(const std::string& device, std::string deeplinkToken = {}) {
    auto client = std::make_unique<Client>(_folder / device, _http.Url(), _web, std::move(deeplinkToken));
    client->Names.Family = _family;
    return client;
  }

  // Moves the servers and this one client; another client stands still meanwhile. The short sleep
  // gives the processor away between frames.
  void Frame(Client& client) {
    _game.Serve();
    _http.Serve();
    _loop.Step(std::chrono::milliseconds(1));
    client.Frame();
    std::this_thread::sleep_for(std::chrono::microseconds(50));
  }
  // The condition is checked before the first frame. After 20 seconds it throws, so a wait that
  // can't end fails the test instead of hanging it.
  void RunUntil(Client& client, const std::function<bool()>& condition) {
    for (const auto start = std::chrono::steady_clock::now(); !condition(); Frame(client)) {
      if (std::chrono::steady_clock::now() - start > std::chrono::seconds(20)) throw std::runtime_error("no end");
    }
  }
  template <class T>
  T Wait(Client& client, const Framework::Awaiter<T>& awaiter) {
    RunUntil(client, [&] { return awaiter.IsCompleted(); });
    return awaiter.GetResult();
  }
  template <class Command>
  auto Wait(Client& client, const std::unique_ptr<Command>& command) {
    RunUntil(client, [&] { return command->IsCompleted(); });
    return *command->GetResult();
  }

  // What the game does before it connects.
  Network::ValidToken GetToken(Client& client) {
    Network::Token token = Wait(client, client.Auth.RequestLoadToken());
    // Without a saved token it asks for a new one, or logs in by deeplink if the client was given
    // one, and saves what it gets.
    if (!token) {
      token = Wait(client, client.Auth.DeeplinkToken().empty() ? client.Auth.RequestNewToken()
                                                               : client.Auth.StartLoginWithDeeplink());
      EXPECT_TRUE(Wait(client, client.Auth.SaveToken(*token)).IsRight());
    }
    client.Auth.SetToken(*token);
    RunUntil(client, [&] { return client.SignIn.State() == Network::NetworkAuthState::Disabled; });
    return *token;
  }

  const Framework::AddressFamily _family;
  Engine::TemporaryFolder _folder;
  Engine::FrameLoop _loop;
  Engine::WebRequests _web;
  GameServer _game{[](const std::string& uid, const std::string& type, Framework::BinaryReadStream&) {
                     // The replies show which way a message went: echo types come back as they
                     // are, unknown is refused, and the rest get the player's uid.
                     if (type.starts_with("echo"))
                       return Framework::Reply(Framework::Right(Framework::StringValue(type)));
                     return type == "unknown" ? Framework::Reply(Framework::Left(Framework::StringValue("error")))
                                              : Framework::Reply(Framework::Right(Framework::StringValue(uid)));
                   },
                   _family};
  std::map<std::string, std::string> _granted;
  Engine::TemporaryFolder _serverFolder;
  Engine::Files _serverFiles{_serverFolder};
  Vault _vault{_serverFiles};
  Framework::SetNow _now;
  AccountService _accounts{_vault, _now, [this](const std::string& uid, const std::string& token) {
                             _granted[uid] = token;
                             _game.Grant(uid, token);
                             return AccountService::GameAddress{"localhost", _game.Port()};
                           }};
  HttpServer _http{[this](const HttpRequest& request) { return _accounts.Handle(request); }};
};

}  // namespace LocalServer
