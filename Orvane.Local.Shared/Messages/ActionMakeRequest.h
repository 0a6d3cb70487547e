#pragma once

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Messages/UserMessage.h"

namespace Zendrik::Shared {

// The server carries out the action, too, by the same rules.
struct ActionMakeRequest : MessageWithTime {
  ReferenceData<ActionDescription> Action;
  // For all on which the action depends, as text: the player's energy, the bet and so on. The client leaves it empty.
  StringData InfluencingData{*this, "influencing_data"};

  explicit ActionMakeRequest(const Enum<ActionDescription>& actions) : Action(*this, "action", actions) {}
  ActionMakeRequest(const Enum<ActionDescription>& actions, const ActionDescription& action, std::int64_t time,
                    const IData* influencingData = nullptr);

  std::string_view Type() const override { return "action_make_request"; }
};

}  // namespace Zendrik::Shared
