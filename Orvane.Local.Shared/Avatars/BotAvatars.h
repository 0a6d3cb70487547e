#pragma once

#include <set>
#include <string>

#include "Orvane.Framework/Promises/Awaiter.h"

// The ids of the pictures that bots can have as their avatars. Load has to complete before GetAll is called.
namespace Zendrik::Shared {

class IBotAvatarsProvider {
 public:
  virtual ~IBotAvatarsProvider() = default;
  virtual std::set<std::string> GetAll() const = 0;
  virtual Framework::Awaiter<> Load() = 0;
};

// Lets bots have the same pictures as human players.
class BotDefaultAvatarsProvider final : public IBotAvatarsProvider {
 public:
  std::set<std::string> GetAll() const override;
  Framework::Awaiter<> Load() override { return Framework::ToAsync(); }
};

// The two other providers must not be destroyed before this one.
class BotAllAvatarsProvider final : public IBotAvatarsProvider {
 public:
  BotAllAvatarsProvider(IBotAvatarsProvider& unique, IBotAvatarsProvider& defaults)
      : _unique(unique), _defaults(defaults) {}

  std::set<std::string> GetAll() const override;
  Framework::Awaiter<> Load() override;

 private:
  IBotAvatarsProvider& _unique;
  IBotAvatarsProvider& _defaults;
};

}  // namespace Zendrik::Shared
