// Lists of words that come with the game, one entry on each line. Each is empty until somebody has it loaded.

#include "Engine/Content/Assets.h"
#include "Engine/Content/TextAsset.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Shared/Avatars/BotAvatars.h"
#include "Orvane.Local.Shared/Names/ProfanityValidator.h"
#include "Zendrik.Scripts/Common/Texts/TextLines.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// Derived classes call LoadEntries with their key from Load and hand out _entries in the form that
// their own interface asks for.
class TextList : public Service {
 protected:
  // The view must outlive the load, since the coroutine may pause before it is done with the key.
  // Both callers pass a string literal, which lives as long as the program.
  Awaiter<> LoadEntries(std::string_view key) {
    const auto text = Engine::Assets::Current().Load<Engine::TextAsset>(key);
    // Assigning replaces the list, so a second load doesn't double the entries. If the load
    // throws, the old list stays.
    _entries = EntriesOf((co_await text)->Bytes);
  }

  std::vector<std::string> _entries;
};

struct ClientProfanityRulesProvider final : Shared::ProfanityRulesProvider, TextList {
  Awaiter<> Load() override { return LoadEntries("ProfanityRules"); }
  // The span points into _entries, so don't keep it across another Load, which replaces the list.
  std::span<const std::string> Rules() const override { return _entries; }
};

// The pictures that only bots have.
struct ClientBotAvatarsProvider final : Shared::IBotAvatarsProvider, TextList {
  Awaiter<> Load() override { return LoadEntries("BotAvatars"); }
  // Builds a new sorted set on each call, in which repeated lines become one entry.
  std::set<std::string> GetAll() const override { return {_entries.begin(), _entries.end()}; }
};

const Services<ClientProfanityRulesProvider, Shared::ProfanityValidator, ClientBotAvatarsProvider> services;

const Engine::ServiceGroup allAvatars("AllAvatarsProvider", [](Engine::ScopeBuilder& builder) {
  builder.Add<Shared::BotDefaultAvatarsProvider>(Engine::As::Itself);
  // The factory names both source types itself, so it is fixed here which one goes to which
  // parameter.
  builder.AddFactory<Shared::BotAllAvatarsProvider>([](Engine::Scope& root) {
    return std::make_unique<Shared::BotAllAvatarsProvider>(root.Resolve<ClientBotAvatarsProvider>(),
                                                           root.Resolve<Shared::BotDefaultAvatarsProvider>());
  });
});

}  // namespace Zendrik::Game
