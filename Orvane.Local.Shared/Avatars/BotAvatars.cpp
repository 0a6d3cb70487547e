#include "Orvane.Local.Shared/Avatars/BotAvatars.h"

#include "Orvane.Local.Shared/Avatars/DefaultAvatars.h"

namespace Zendrik::Shared {
namespace {

// Not a member function, because the provider that has started it may be destroyed before it is done.
Framework::Awaiter<> LoadBoth(IBotAvatarsProvider& first, IBotAvatarsProvider& second) {
  co_await first.Load();
  co_await second.Load();
}

}  // namespace

std::set<std::string> BotDefaultAvatarsProvider::GetAll() const {
  return {DefaultAvatars.begin(), DefaultAvatars.end()};
}

std::set<std::string> BotAllAvatarsProvider::GetAll() const {
  std::set<std::string> all = _unique.GetAll();
  all.merge(_defaults.GetAll());
  return all;
}

Framework::Awaiter<> BotAllAvatarsProvider::Load() {
  return LoadBoth(_unique, _defaults);
}

}  // namespace Zendrik::Shared
