/*
 * These structs are the messages that TryBuildCheatMessage can create by name. Those that depend
 * on a moment derive from MessageWithTime, directly or through CheatsExecuteRequest, and the
 * others from UserMessage. Two of them name builders, buildings or counters from the configuration
 * and so need Metadata to be constructed; the rest use static enums or plain values.
 * CheatCheckRequest works together with CheckTypes, which gives its index a meaning.
 */
#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Messages/CheckType.h"
#include "Orvane.Local.Shared/Messages/SecretData.h"
#include "Orvane.Local.Shared/Messages/UserMessage.h"
#include "Orvane.Local.Shared/Raids/RaidChests.h"
#include "Orvane.Local.Shared/Users/UserStatistics.h"

// A server only accepts these messages if its features for developers are switched on. The client sends none of them.
namespace Zendrik::Shared {

// Adds no fields to MessageWithTime, only a common type for the messages that add an event, set a
// counter or skip the tutorial.
struct CheatsExecuteRequest : MessageWithTime {};

// An entry of the history in a CheatCheckRequest. Stack says which code has read the value.
struct Snapshot : CompositeData {
  // Covers the whole 64-bit range, because it can hold a counter's amount or the seed of a random
  // stream, which ValueGetter both returns as std::int64_t.
  LongData Value{*this, "value", MinLong, MaxLong};
  LongData Time{*this, "time", 0, MaxLong};
  StringData Stack{*this, "stack"};
};

struct CheatsAddEventRequest : CheatsExecuteRequest {
  StringData EventId{*this, "event_id"};
  LongData EventTimer{*this, "event_timer", 0, MaxLong};

  std::string_view Type() const override { return "add_event_request"; }
};

struct CheatsAddTimeRequest : UserMessage {
  // The range admits negative values too, so a reader mustn't assume that time only moves forward.
  LongData Modifier{*this, "modifier", MinLong, MaxLong};

  std::string_view Type() const override { return "add_time_request"; }
};

struct CheatsAddTournamentWinRateRequest : UserMessage {
  BoolData Win{*this, "win"};

  std::string_view Type() const override { return "add_tournament_win_rate_request"; }
};

struct CheatsChangeDataRequest : MessageWithTime {
  ByteArrayData UserData{*this, "user_data"};

  std::string_view Type() const override { return "change_data_request"; }
};

struct CheatsFullBuildToRequest : UserMessage {
  // Neither reference has an initializer here, so each constructor of this struct has to bind both
  // to their lists.
  ReferenceData<BuilderDescription> Builder;
  ReferenceData<BuildingDescription> Building;

  explicit CheatsFullBuildToRequest(const Metadata& metadata);

  std::string_view Type() const override { return "cheats_full_build_to_request"; }
};

// The history of a value, such as the amount of supplies, for the server to compare with its own.
struct CheatCheckRequest : MessageWithTime {
  ReferenceData<CheckType> Kind{*this, "check_type", CheckType::Enum()};
  // With the kind "random", index 2 means "random_stage_enemy"; with "counter", only index 0 has
  // an id. The order of Ids is therefore part of the protocol: inserting an id in the middle would
  // change what the later indexes mean to the other side.
  IntData IdIndex{*this, "index", 0, CheckType::Enum().MaxIdCount()};  // the position of the value's id in Kind's Ids
  ListData<Snapshot> Snapshots{*this, "snapshots", MaxInt};

  std::string_view Type() const override { return "check_request"; }
};

struct CheatsClearDataRequest : UserMessage {
  std::string_view Type() const override { return "clear_data_request"; }
};

struct CheatsCloneAccountRequest : UserMessage {
  // The new account's id travels under the name "auth_token", and is held as SecretData rather
  // than as a plain string.
  SecretData NewAccountId{*this, "auth_token", 36};

  std::string_view Type() const override { return "clone_account_request"; }
  // Overrides the default, as the other messages with a SecretData field do, such as
  // RegisterFCMTokenRequest.
  bool IsSaved() const override { return false; }
};

struct CheatsDisconnectRequest : UserMessage {
  std::string_view Type() const override { return "disconnect_request"; }
};

// The name lacks the usual Cheats prefix, but the message is registered in the same table as the
// others here.
struct FakeFriendsCheatDataRequest : UserMessage {
  std::string_view Type() const override { return "fake_friends_request"; }
};

struct CheatsFillMailboxRequest : UserMessage {
  std::string_view Type() const override { return "fill_mailbox_request"; }
};

struct CheatsGetTimeOffsetRequest : UserMessage {
  std::string_view Type() const override { return "get_time_offset_request"; }
};

struct CheatsIncomingHeistRequest : UserMessage {
  std::string_view Type() const override { return "incoming_heist_request"; }
};

struct CheatsIncomingRaidRequest : UserMessage {
  ReferenceData<RaidChestDescription> Chest{*this, "chest", RaidChestDescription::Enum()};

  std::string_view Type() const override { return "incoming_raid_request"; }
};

struct CheatsPvpSearchStateRequest : UserMessage {
  BoolData State{*this, "state"};
  BoolData ForceRealMatchmaking{*this, "force_real_matchmaking"};

  std::string_view Type() const override { return "pvp_search_state_request"; }
};

struct CheatsSetCounterRequest : CheatsExecuteRequest {
  ReferenceData<CounterDescription> Counter;
  // Negative amounts are outside the range, unlike in CheatsSetUserStatisticRequest, whose Value
  // may be any 64-bit number.
  LongData Amount{*this, "amount", 0, MaxLong};

  explicit CheatsSetCounterRequest(const Metadata& metadata);

  std::string_view Type() const override { return "set_counter_request"; }
};

// Has the same field as CheatsChangeDataRequest, but derives from UserMessage and so carries no
// time.
struct CheatsSetDataRequest : UserMessage {
  ByteArrayData UserData{*this, "user_data"};

  std::string_view Type() const override { return "set_data_request"; }
};

struct CheatsSetUserStatisticRequest : UserMessage {
  ReferenceData<UserStatisticDescription> Statistic{*this, "statistic", UserStatisticDescription::Enum()};
  LongData Value{*this, "value", MinLong, MaxLong};

  std::string_view Type() const override { return "set_user_statistic_request"; }
};

struct CheatsSkipTutorRequest : CheatsExecuteRequest {
  std::string_view Type() const override { return "skip_tutor_request"; }
};

}  // namespace Zendrik::Shared
