#include "Orvane.Local.Shared/Messages/ActionMakeRequest.h"

#include "Orvane.Local.Shared/Replication/OrderedValue.h"

namespace Zendrik::Shared {

ActionMakeRequest::ActionMakeRequest(const Enum<ActionDescription>& actions, const ActionDescription& action,
                                     std::int64_t time, const IData* influencingData)
    : ActionMakeRequest(actions) {
  Action.SetValue(&action);
  Time.SetValue(time);
  // What the action depends on, such as the player's energy, sorted so that equal data gives equal texts. At present,
  // no caller passes any.
  if (influencingData) InfluencingData.SetValue(WriteOrderedValue(*influencingData).ToString());
}

}  // namespace Zendrik::Shared
