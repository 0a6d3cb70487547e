#pragma once

#include <string>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

// When the end action is tried: as soon as its requirement holds, or only on entering the game.
enum class GiftRewardTriggerType { Instant, EnterGame };

// A gift to the player. The client makes each of the three actions when its requirement holds.
struct GiftRewardDescription : Description {
  using Description::Description;

  GiftRewardTriggerType TriggerType = GiftRewardTriggerType::Instant;
  std::string StartAction;
  std::string CancelAction;
  std::string EndAction;  // hands it over

  static void DeclareFields(Fields<GiftRewardDescription> fields) {
    fields("trigger_type", &GiftRewardDescription::TriggerType, GiftRewardTriggerType::Instant);
    fields("start_action", &GiftRewardDescription::StartAction);
    fields("cancel_action", &GiftRewardDescription::CancelAction);
    fields("end_action", &GiftRewardDescription::EndAction);
  }
};

}  // namespace Zendrik::Shared
