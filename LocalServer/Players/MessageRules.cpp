/*
 * Turns a message of a player into a change of their state, or refuses it. RunMessage and
 * RunDeveloperMessage each hand a list of message types to ApplyOneOf, which picks the Apply
 * overload for the message's exact type. The rules share no state of their own: they read the
 * message, check it, and write to the user they are given. Texts from the client go through
 * CanBeKept before they are stored, either as a single value or as a new item of a list.
 */
#include "LocalServer/Players/MessageRules.h"

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Albums/Duplicates.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Messages/ActionMakeRequest.h"
#include "Orvane.Local.Shared/Messages/DeveloperMessages.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"
#include "Orvane.Local.Shared/Messages/SessionMessages.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

constexpr int MaxFcmTokens = 3;              // a longer list can't be sent to the client
constexpr std::size_t MaxTextLength = 1024;  // keeps the player's file small

// The length is counted in bytes, and exactly 1024 still fit. An empty text passes, but a missing
// one doesn't.
bool CanBeKept(const StringData& text) {
  return text.Value() && text.Value()->size() <= MaxTextLength;
}

bool TryCopyText(const StringData& from, StringData& to) {
  if (!CanBeKept(from)) return false;
  to.SetValue(from.Value());
  return true;
}

// Returns whether the list has the text now. It doesn't if there is no text, or one that is too long.
bool TryAddOnce(const StringData& text, ListData<StringData>& list) {
  // A text that is already in the list counts as success and keeps its place, so sending the same
  // message twice changes nothing more.
  if (!CanBeKept(text)) return false;
  for (const StringData& item : list) {
    if (item.Value() == text.Value()) return true;
  }
  list.Add().SetValue(text.Value());
  return true;
}

// Each function called Apply is the rule for one kind of message. It returns false if the message is refused. Then
// UserRoom takes back what the function has already changed.

bool Apply(IUser& user, const ActionMakeRequest& message) {
  const ActionDescription* action = message.Action.Value();
  return action && action->Make(user).IsRight();
}

bool Apply(IUser&, const SoftReconnectedRequest&) {
  return true;  // UserRoom does the rest
}

bool Apply(IUser& user, const SetLanguageRequest& message) {
  return TryCopyText(message.Language, user.ReadOnly().Language);
}

bool Apply(IUser& user, const SetPlatformRequest& message) {
  return TryCopyText(message.Platform, user.ReadOnly().Platform);
}

bool Apply(IUser& user, const SetFirstVersionRequest& message) {
  StringData& firstVersion = user.ReadOnly().FirstVersion;
  // Only the first version that isn't empty is stored. Later messages are accepted but change
  // nothing, so the client gets no refusal for repeating itself.
  const bool isKnown = !firstVersion.Value().value_or("").empty();
  return isKnown || TryCopyText(message.FirstVersion, firstVersion);
}

// By this token, notifications can be sent to one of the player's devices.
bool Apply(IUser& user, const RegisterFCMTokenRequest& message) {
  ListData<StringData>& tokens = user.ReadOnly().FCMTokens;
  const bool hasToken = TryAddOnce(message.Token, tokens);
  // With three tokens stored, a new fourth one is added at the end, and then the one at index 0
  // goes. A known token isn't moved to the end, so the oldest is the one that was added first.
  if (tokens.Count() > MaxFcmTokens) tokens.RemoveAt(0);  // the oldest
  return hasToken;
}

bool Apply(IUser& user, const AddVisitedBiomeRequest& message) {
  // The biome must be in the metadata before it is added, so the list can't fill up with made-up
  // names. A missing text is looked up as an empty one.
  return user.Metadata().Biomes.Contains(message.Biome.Value().value_or("")) &&
         TryAddOnce(message.Biome, user.BiomesVisited());
}

bool Apply(IUser& user, const MarkSeenEventRequest& message) {
  if (!message.Event.Value()) return false;
  user.Events()[*message.Event.Value()].Seen.SetValue(true);
  return true;
}

bool Apply(IUser& user, const MarkCollectionItemsAsViewedRequest& message) {
  // Checks all ids before the first item is changed. The second loop relies on this when it reads
  // each id without asking whether it has a value.
  for (const StringData& id : message.ViewedItemsIds) {
    if (!id.Value() || !user.Metadata().CollectionItems.Contains(*id.Value())) return false;
  }
  for (const StringData& id : message.ViewedItemsIds) user.GetCollectionItem(*id.Value()).IsNew.SetValue(false);
  return true;
}

bool Apply(IUser& user, const CollectionExchangeRequest& message) {
  std::vector<std::string> duplicates;
  // A missing id becomes an empty text instead of being skipped, so Exchange gets as many entries
  // as the message has.
  for (const StringData& id : message.Duplicates) duplicates.push_back(id.Value().value_or(""));
  const CollectionsExchangerDescription* exchanger = message.Exchanger.Value();
  return exchanger && exchanger->Exchange(user, message.Grade.Value(), duplicates);
}

bool Apply(IUser& user, const CheatsSetCounterRequest& message) {
  if (!message.Counter.Value()) return false;
  user.Counters()[*message.Counter.Value()].SetAmount(message.Amount.Value());
  return true;
}

bool Apply(IUser& user, const CheatsSetUserStatisticRequest& message) {
  const UserStatisticDescription* statistic = message.Statistic.Value();
  // Both 0 and MaxValue itself are allowed.
  if (!statistic || message.Value.Value() < 0 || message.Value.Value() > statistic->MaxValue) return false;
  user.ReadOnly().Statistics[*statistic].SetValue(message.Value.Value());
  return true;
}

template <class... TMessage>
bool ApplyOneOf(IUser& user, const UserMessage& message) {
  // Compares the exact type, so a class derived from a listed one doesn't match, and the cast fits
  // whenever it is reached. At most one type matches. If its rule refuses, the other comparisons
  // fail too and the result is false, the same as for a type that isn't listed.
  return ((typeid(message) == typeid(TMessage) && Apply(user, static_cast<const TMessage&>(message))) || ...);
}

}  // namespace

// A new rule needs its type in one of these two lists besides its Apply, or its messages are
// refused.
bool RunMessage(IUser& user, const UserMessage& message) {
  return ApplyOneOf<ActionMakeRequest, SoftReconnectedRequest, SetLanguageRequest, SetPlatformRequest,
                    SetFirstVersionRequest, RegisterFCMTokenRequest, AddVisitedBiomeRequest, MarkSeenEventRequest,
                    MarkCollectionItemsAsViewedRequest, CollectionExchangeRequest>(user, message);
}

bool RunDeveloperMessage(IUser& user, const UserMessage& message) {
  return ApplyOneOf<CheatsSetCounterRequest, CheatsSetUserStatisticRequest>(user, message);
}

}  // namespace LocalServer
