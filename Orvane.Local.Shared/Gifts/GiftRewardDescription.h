#pragma once

#include <string>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

// When a gift is given: as soon as it is due, or only when the player enters the game.
enum class GiftRewardTriggerType { Instant, EnterGame };

// A gift that comes by itself, such as "welcome_back" for players who haven't played for two days. It has three
// actions, and the client carries out each of them when its requirement is met. EndAction gives the gift. The two
// others prepare it: for "welcome_back", StartAction stores when the player was last here, and CancelAction forgets it
// again.
struct GiftRewardDescription : Description {
  using Description::Description;

  GiftRewardTriggerType TriggerType = GiftRewardTriggerType::Instant;
  std::string StartAction;
  std::string CancelAction;
  std::string EndAction;  // gives the player the gift

  static void DeclareFields(Fields<GiftRewardDescription> fields) {
    fields("trigger_type", &GiftRewardDescription::TriggerType, GiftRewardTriggerType::Instant);
    fields("start_action", &GiftRewardDescription::StartAction);
    fields("cancel_action", &GiftRewardDescription::CancelAction);
    fields("end_action", &GiftRewardDescription::EndAction);
  }
};

}  // namespace Zendrik::Shared
