#pragma once

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Messages/UserMessage.h"

namespace Zendrik::Shared {

// An action that the player has made.
struct ActionMakeRequest : MessageWithTime {
  ReferenceData<ActionDescription> Action;
  StringData InfluencingData{*this, "influencing_data"};  // the player's data that the action depends on, printed

  explicit ActionMakeRequest(const Enum<ActionDescription>& actions) : Action(*this, "action", actions) {}
  ActionMakeRequest(const Enum<ActionDescription>& actions, const ActionDescription& action, std::int64_t time,
                    const IData* influencingData = nullptr);

  std::string_view Type() const override { return "action_make_request"; }
};

}  // namespace Zendrik::Shared
