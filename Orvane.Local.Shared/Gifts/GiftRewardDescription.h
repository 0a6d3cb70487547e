#pragma once

#include <string>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

enum class GiftRewardTriggerType { Instant, EnterGame };

// A gift that comes by itself, such as "welcome_back" for players who haven't played for two days. The client carries
// out each action when its requirement is met, but EndAction only as the game starts if the type is EnterGame. For
// "welcome_back", StartAction stores when the player was last here, and CancelAction forgets it again.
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
