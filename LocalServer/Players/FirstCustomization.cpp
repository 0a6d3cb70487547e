#include "LocalServer/Feature.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Orvane.Local.Shared/Users/UserStatistics.h"

namespace LocalServer {
namespace {

// With the action "equip_prison_set", a new player has finished making their character.
class FirstCustomization final : public Feature {
 public:
  explicit FirstCustomization(UserRoom& room) : Feature(room) {
    AfterAction("equip_prison_set", &FirstCustomization::OnCompleted);
  }

 private:
  void OnCompleted(Player& player) {
    const auto& statistic = Zendrik::Shared::UserStatisticDescription::Enum().IsFirstCustomizeCompleted;
    player.State().ReadOnly().Statistics[statistic].SetValue(1);
  }
};

const Joins<FirstCustomization> services;

}  // namespace
}  // namespace LocalServer
