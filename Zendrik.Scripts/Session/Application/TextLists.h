#pragma once

#include <random>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "Orvane.Framework/Streams/Bytes.h"
#include "Orvane.Local.Shared/Avatars/BotAvatars.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// Lists of words that come with the game, one entry on each line. Each is empty until somebody has it loaded.
namespace Zendrik::Game {

class TextList : public Service {
 protected:
  Awaiter<> LoadEntries(std::string_view key);
  // Throws while there is none.
  const std::string& RandomEntry();

  std::vector<std::string> _entries;

 private:
  std::minstd_rand _random{std::random_device()()};
};

struct ClientBotNamesProvider final : TextList {
  void Load() { Framework::Forget(LoadEntries("BotNames")); }
  std::span<const std::string> GetAll() const { return _entries; }
  const std::string& GetRandom() { return RandomEntry(); }
};

// The pictures that only bots have.
struct ClientBotAvatarsProvider final : Shared::IBotAvatarsProvider, TextList {
  Awaiter<> Load() override;
  std::set<std::string> GetAll() const override { return {_entries.begin(), _entries.end()}; }
  const std::string& GetRandom() { return RandomEntry(); }
  bool Contains(std::string_view id) const;
};

// A file of the content as it is, once it has been loaded.
class BytesAsset : public virtual Service {
 public:
  explicit BytesAsset(std::string address) : _address(std::move(address)) {}

  Awaiter<> Load();
  const Framework::Bytes& Bytes() const { return _bytes; }

 private:
  std::string _address;
  Framework::Bytes _bytes;
};

// For services that run inside the client, which ours don't: nothing loads these two.
struct ClientFakeUsersBytesProvider final : BytesAsset {
  ClientFakeUsersBytesProvider() : BytesAsset("FakeUsers") {}
  const Framework::Bytes& GetFakeUsersBytes() const { return Bytes(); }
};
struct TournamentBotsMapLoader final : BytesAsset {
  TournamentBotsMapLoader() : BytesAsset("TournamentBotsMap") {}
};

}  // namespace Zendrik::Game
