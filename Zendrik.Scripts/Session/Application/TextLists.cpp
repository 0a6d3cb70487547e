/*
 * Loads text lists and raw files from the game's assets, and registers the classes that hold them
 * as services. The list providers pass their own key to LoadEntries and then read the shared
 * _entries, while BytesAsset keeps a file's bytes undivided. Loading is asynchronous, so the
 * contents are there only once the load has finished.
 */
#include "Zendrik.Scripts/Session/Application/TextLists.h"

#include <algorithm>

#include "Engine/Content/Assets.h"
#include "Engine/Content/TextAsset.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Shared/Names/ProfanityValidator.h"
#include "Zendrik.Scripts/Common/Texts/TextLines.h"

namespace Zendrik::Game {

Awaiter<> TextList::LoadEntries(std::string_view key) {
  const auto text = Engine::Assets::Current().Load<Engine::TextAsset>(key);
  // The list is replaced, not extended, so loading again doesn't double the entries.
  _entries = EntriesOf((co_await text)->Bytes);
}

const std::string& TextList::RandomEntry() {
  if (_entries.empty()) throw Framework::InvalidOperationError("The list is empty, or not loaded.");
  // Both bounds are included: three entries give an index from 0 to 2. With no entries, size() - 1
  // would wrap around to a huge number, hence the check above.
  std::uniform_int_distribution<std::size_t> anyIndex(0, _entries.size() - 1);
  return _entries[anyIndex(_random)];
}

// Sorted, so that Contains is fast.
Awaiter<> ClientBotAvatarsProvider::Load() {
  co_await LoadEntries("BotAvatars");
  std::ranges::sort(_entries);
  // This removes only equal neighbours, so it must follow the sorting: "b", "a", "b" becomes "a",
  // "b", "b" and then "a", "b".
  _entries.erase(std::ranges::unique(_entries).begin(), _entries.end());
}

bool ClientBotAvatarsProvider::Contains(std::string_view id) const {
  // The binary search relies on the order that Load makes. Before loading, the answer is false.
  return std::ranges::binary_search(_entries, id);
}

Awaiter<> BytesAsset::Load() {
  const auto file = Engine::Assets::Current().Load<Engine::TextAsset>(_address);
  const std::string& bytes = (co_await file)->Bytes;
  _bytes.assign(bytes.begin(), bytes.end());
}

// Says which words players can't use in their names and messages.
struct ClientProfanityRulesProvider final : Shared::ProfanityRulesProvider, TextList {
  Awaiter<> Load() override { return LoadEntries("ProfanityRules"); }
  std::span<const std::string> Rules() const override { return _entries; }
};

const Services<ClientProfanityRulesProvider, Shared::ProfanityValidator, ClientBotNamesProvider,
               ClientBotAvatarsProvider, ClientFakeUsersBytesProvider, TournamentBotsMapLoader>
    services;

// BotDefaultAvatarsProvider has the avatars that human players can have too. ClientBotAvatarsProvider has the others.
const Engine::ServiceGroup allAvatars("AllAvatarsProvider", [](Engine::ScopeBuilder& builder) {
  builder.Add<Shared::BotDefaultAvatarsProvider>(Engine::As::Itself);
  builder.AddFactory<Shared::BotAllAvatarsProvider>([](Engine::Scope& root) {
    return std::make_unique<Shared::BotAllAvatarsProvider>(root.Resolve<ClientBotAvatarsProvider>(),
                                                           root.Resolve<Shared::BotDefaultAvatarsProvider>());
  });
});

}  // namespace Zendrik::Game
