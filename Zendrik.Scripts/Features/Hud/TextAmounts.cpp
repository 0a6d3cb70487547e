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
  // Returns the text for a parameter. Returns nothing if this class doesn't know the name.
  std::optional<std::string> ParameterValue(std::string_view name) const override {
    constexpr std::int64_t Minute = 60'000, Hour = 60 * Minute;
    const Shared::Metadata& metadata = _user.Metadata();

    // Converts a period, which is in milliseconds, to the nearest number of minutes or hours.
    const auto convertTo = [&](std::int64_t unit, const Shared::Amount& period) {
      return std::to_string((period.GetLong(_user) + unit / 2) / unit);
    };

    // How long it takes to get the next energy.
    if (name == "ENERGY_MINUTES") {
      const Shared::CounterDescription& energy = metadata.Counters.Get("energy");
      return convertTo(Minute, *dynamic_cast<const Shared::RecoveryCounterDescription&>(energy).RecoveryMs);
    }
    // How long it takes until the store has the next free gift.
    if (name == "GIFT_HOURS") {
      const Shared::OfferDescription& gift = metadata.Offers.Get("store_gift");
      return convertTo(Hour, *dynamic_cast<const Shared::GiftOfferDescription&>(gift).CounterInterval);
    }
    return std::nullopt;
  }

  Shared::IUser& _user;
};

const Services<TextAmountsController> services;

}  // namespace
}  // namespace Zendrik::Game
