/*
 * Turns the name of a message on the wire into a new, empty object of the matching type. Two hash
 * tables map names to maker functions, one for regular messages and one for those of developers.
 * Each is built on first use from a list of types, by creating a sample of each and asking it for
 * its Type. Later calls only look up the maker and run it with the caller's metadata. A new
 * message type has to be added to one of the lists, or its name gives null.
 */
#include "Orvane.Local.Shared/Messages/MessagesExtensions.h"

#include <unordered_map>

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/ActionMakeRequest.h"
#include "Orvane.Local.Shared/Messages/ClanMessages.h"
#include "Orvane.Local.Shared/Messages/DeveloperMessages.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"
#include "Orvane.Local.Shared/Messages/PurchaseMessages.h"
#include "Orvane.Local.Shared/Messages/PvpMessages.h"
#include "Orvane.Local.Shared/Messages/RaidMessages.h"
#include "Orvane.Local.Shared/Messages/SendMessagesRequest.h"
#include "Orvane.Local.Shared/Messages/SessionMessages.h"

namespace Zendrik::Shared {
namespace {

using MessageMaker = std::unique_ptr<Framework::Message> (*)(const Metadata&);
using MessageTable = std::unordered_map<std::string_view, MessageMaker>;

// Messages that name something from the configuration, such as an offer, can only be created with it.
template <class T>
std::unique_ptr<Framework::Message> MakeMessage(const Metadata& metadata) {
  using MessagePointer = std::unique_ptr<Framework::Message>;
  // The branches not taken are discarded for each T, so a type only has to support the one form of
  // construction chosen for it. Without this first case, ActionMakeRequest would reach the last
  // one and fail to compile.
  if constexpr (std::is_same_v<T, ActionMakeRequest>) {
    return MessagePointer(new T(metadata.Actions.Enum()));  // its constructor only takes the list of actions
  } else if constexpr (std::is_default_constructible_v<T>) {
    return MessagePointer(new T);
  } else {
    // A type that can be built neither from nothing nor from Metadata stops the build here, rather
    // than failing when its message arrives.
    return MessagePointer(new T(metadata));
  }
}

// To learn the names with which the messages are sent, this creates each message once.
template <class... T>
MessageTable TableOfMessages() {
  // Empty metadata is enough for the samples, as only their Type is read. Constructors of messages
  // must therefore cope with empty lists and not look up entries in them.
  const Metadata empty;
  MessageTable table;
  // The pack expands to one function pointer for each type, so a single loop can handle them all.
  for (const MessageMaker make : {&MakeMessage<T>...}) {
    const std::string_view name = make(empty)->Type();  // a literal, so it remains when the message is destroyed
    // If two types return the same name, emplace keeps the first, and the second can never be
    // created by name. Names must therefore differ within a table.
    table.emplace(name, make);
  }
  return table;
}

std::unique_ptr<Framework::Message> MakeByName(const MessageTable& table, std::string_view type,
                                               const Metadata& metadata) {
  const auto found = table.find(type);
  // An unknown name is an expected result and not an error, so callers have to test for null.
  if (found == table.end()) return nullptr;
  const MessageMaker make = found->second;
  return make(metadata);
}

}  // namespace

// Creates an empty message of this type, or returns null if there is none.
std::unique_ptr<Framework::Message> BuildUserRoomMessage(const Metadata& metadata, std::string_view type,
                                                         bool withDeveloperMessages) {
  // A static local is initialized once, on the first call, even if several threads arrive
  // together. After that the table is only read.
  static const MessageTable regular = TableOfMessages<
      AcceptClanInviteRequest, AcceptFriendsInviteRequest, ActionMakeRequest, AddVisitedBiomeRequest,
      CheckClanNameRequest, CollectMailRequest, CollectionExchangeRequest, ConnectionInitRequest, CreateClanRequest,
      CreateInvitationRequest, DeclineClanInviteRequest, DeclineFriendsInviteRequest, FindUserByIdRequest,
      GetClanConnectionRequest, GetClanDetailedInfoRequest, GetClanListFirstPageRequest, GetClanListPageRequest,
      GetClanRatingFirstPageRequest, GetClanRatingPageRequest, GetFriendsRatingRequest, GetTopRatingRequest,
      GetUserDataRequest, GrabFriendsFromFacebookRequest, IntentFreeProductPurchaseRequest, IntentPurchaseRequest,
      InviteUserToFriendsRequest, InvitedRequest, MarkClanInviteViewedRequest, MarkCollectionItemsAsViewedRequest,
      MarkSeenEventRequest, NewInvitedFriendShowedRequest, OutgoingRaidRequest, PvpDecisionRequest, PvpEmoteRequest,
      RaidDataRequest, ReadMailRequest, ReadyForPvpRequest, RegisterFCMTokenRequest, RemoveUserFromFriendsRequest,
      SearchClanRequest, SendChatMessageRequest, SendClanRequestRequest, SendMessagesRequest, SendPvpChatMessageRequest,
      SetFirstVersionRequest, SetHeistUserDataRequest, SetLanguageRequest, SetPlatformRequest, SetUserAvatarRequest,
      SetUserNameRequest, SoftReconnectedRequest, ViewFriendsDataRequest>();
  // The developer table is asked first, so it would win if both had a name; a name it lacks falls
  // through to the regular one. Without the flag, "set_counter_request" gives null, just like an
  // unknown name.
  if (withDeveloperMessages) {
    if (auto message = TryBuildCheatMessage(type, metadata)) return message;
  }
  return MakeByName(regular, type, metadata);
}

// Checks no permission itself, so the caller has to decide whether developer messages are allowed.
// Regular names such as "read_mail_request" give null here.
std::unique_ptr<Framework::Message> TryBuildCheatMessage(std::string_view type, const Metadata& metadata) {
  static const MessageTable developer =
      TableOfMessages<CheatCheckRequest, CheatsAddEventRequest, CheatsAddTimeRequest, CheatsAddTournamentWinRateRequest,
                      CheatsChangeDataRequest, CheatsClearDataRequest, CheatsCloneAccountRequest,
                      CheatsDisconnectRequest, CheatsFillMailboxRequest, CheatsFullBuildToRequest,
                      CheatsGetTimeOffsetRequest, CheatsIncomingHeistRequest, CheatsIncomingRaidRequest,
                      CheatsPvpSearchStateRequest, CheatsSetCounterRequest, CheatsSetDataRequest,
                      CheatsSetUserStatisticRequest, CheatsSkipTutorRequest, FakeFriendsCheatDataRequest>();
  return MakeByName(developer, type, metadata);
}

}  // namespace Zendrik::Shared
