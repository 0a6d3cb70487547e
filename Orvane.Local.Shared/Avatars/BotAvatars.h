#pragma once

#include <set>
#include <string>

#include "Orvane.Framework/Promises/Awaiter.h"

// The pictures that bots may carry, by id.
namespace Zendrik::Shared {

class IBotAvatarsProvider {
 public:
  virtual ~IBotAvatarsProvider() = default;
  virtual std::set<std::string> GetAll() const = 0;
  virtual Framework::Awaiter<> Load() = 0;
};

// Those that players can choose, too.
class BotDefaultAvatarsProvider final : public IBotAvatarsProvider {
 public:
  std::set<std::string> GetAll() const override;
  Framework::Awaiter<> Load() override { return Framework::ToAsync(); }
};

// Those of two others, which outlive it.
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
