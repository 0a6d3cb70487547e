#pragma once

#include <random>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "Orvane.Framework/Streams/Bytes.h"
#include "Orvane.Local.Shared/Avatars/BotAvatars.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// Lists that come with the game as text files, with one entry in each line. Each list is empty until it is loaded.
namespace Zendrik::Game {

class TextList : public Service {
 protected:
  Awaiter<> LoadEntries(std::string_view key);
  // Throws an InvalidOperationError if the list is empty.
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

// The avatars that only bots have.
struct ClientBotAvatarsProvider final : Shared::IBotAvatarsProvider, TextList {
  Awaiter<> Load() override;
  std::set<std::string> GetAll() const override { return {_entries.begin(), _entries.end()}; }
  const std::string& GetRandom() { return RandomEntry(); }
  bool Contains(std::string_view id) const;
};

class BytesAsset : public virtual Service {
 public:
  explicit BytesAsset(std::string address) : _address(std::move(address)) {}

  Awaiter<> Load();
  const Framework::Bytes& Bytes() const { return _bytes; }

 private:
  std::string _address;
  Framework::Bytes _bytes;
};

// The next two are for online services inside the client. Ours have lists of their own, so nobody loads these.
struct ClientFakeUsersBytesProvider final : BytesAsset {
  ClientFakeUsersBytesProvider() : BytesAsset("FakeUsers") {}
  const Framework::Bytes& GetFakeUsersBytes() const { return Bytes(); }
};
struct TournamentBotsMapLoader final : BytesAsset {
  TournamentBotsMapLoader() : BytesAsset("TournamentBotsMap") {}
};

}  // namespace Zendrik::Game
