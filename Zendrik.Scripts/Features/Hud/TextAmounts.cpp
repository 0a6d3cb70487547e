#include "Engine/Text/Localization.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {
namespace {

// Makes times from the configuration available to all texts. For example, "every {[ENERGY_MINUTES]} minutes" gives
// "every 2 minutes".
class TextAmountsController final : public IStartable, public IDisposable, Engine::IParameterSource {
 public:
  explicit TextAmountsController(Shared::IUser& user) : _user(user) {}

  void Start() override { Engine::Localization::AddGlobalSource(*this); }
  void Dispose() override { Engine::Localization::RemoveGlobalSource(*this); }

 private:
  // Returns what a text shows in place of {[ENERGY_MINUTES]}, for example "2".
  std::optional<std::string> ParameterValue(std::string_view name) const override {
    constexpr std::int64_t minute = 60'000, hour = 60 * minute;  // in milliseconds
    const Shared::Metadata& metadata = _user.Metadata();

    if (name == "ENERGY_MINUTES") {
      const Shared::CounterDescription& energy = metadata.Counters.Get("energy");
      return CountOf(minute, *dynamic_cast<const Shared::RecoveryCounterDescription&>(energy).RecoveryMs);
    }
    if (name == "GIFT_HOURS") {
      const Shared::OfferDescription& gift = metadata.Offers.Get("store_gift");
      return CountOf(hour, *dynamic_cast<const Shared::GiftOfferDescription&>(gift).CounterInterval);
    }
    return std::nullopt;
  }

  // Returns how many minutes or hours (`unit`) the period lasts, rounded to the nearest number.
  std::string CountOf(std::int64_t unit, const Shared::Amount& period) const {
    const std::int64_t milliseconds = period.GetLong(_user);
    return std::to_string((milliseconds + unit / 2) / unit);
  }

  Shared::IUser& _user;
};

const Services<TextAmountsController> services;

}  // namespace
}  // namespace Zendrik::Game
