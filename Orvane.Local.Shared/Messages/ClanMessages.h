/*
 * Each struct is one request: its fields attach themselves to the message through *this under the
 * name used on the wire, and Type gives the name of the message itself. No struct here needs the
 * configuration, since the choices and limits come from static enums and constants. That keeps
 * them default-constructible, which is how MakeMessage creates them before their fields are
 * filled.
 */
#pragma once

#include "Orvane.Local.Shared/Clans/ClanInfoData.h"
#include "Orvane.Local.Shared/Clans/ClanRating.h"
#include "Orvane.Local.Shared/Clans/ClanRules.h"
#include "Orvane.Local.Shared/Messages/UserMessage.h"
#include "Orvane.Local.Shared/Users/IdsAndNames.h"

// Messages about clans. They belong to the protocol, but this client has no clans and never sends them.
namespace Zendrik::Shared {

struct AcceptClanInviteRequest : UserMessage {
  PrivateId ClanId{*this, "clan_id"};

  std::string_view Type() const override { return "accept_clan_invite_request"; }
};

struct DeclineClanInviteRequest : UserMessage {
  PrivateId ClanId{*this, "clan_id"};

  std::string_view Type() const override { return "decline_clan_invite_request"; }
};

struct MarkClanInviteViewedRequest : UserMessage {
  PrivateId ClanId{*this, "clan_id"};

  std::string_view Type() const override { return "mark_clan_invite_viewed_request"; }
};

struct GetClanDetailedInfoRequest : UserMessage {
  PrivateId ClanId{*this, "clan_id"};

  std::string_view Type() const override { return "get_clan_detailed_info_request"; }
};

struct SendClanRequestRequest : UserMessage {
  PrivateId ClanId{*this, "clan_id"};
  // It travels as "message", so the C++ name can change without touching the protocol, but the
  // string can't.
  StringData Text{*this, "message", 100};

  std::string_view Type() const override { return "send_clan_request_request"; }
};

struct CheckClanNameRequest : UserMessage {
  ClanName Name{*this, "name"};

  std::string_view Type() const override { return "check_clan_name_request"; }
};

struct SearchClanRequest : UserMessage {
  ClanName Name{*this, "name"};

  std::string_view Type() const override { return "search_clan_request"; }
};

struct CreateClanRequest : UserMessage {
  Child<ClanFieldsData> Fields{*this, "fields"};

  std::string_view Type() const override { return "create_clan_request"; }
};

struct GetClanConnectionRequest : UserMessage {
  std::string_view Type() const override { return "get_clan_connection_request"; }
};

struct GetClanListFirstPageRequest : UserMessage {
  // The choices come from the static enum of languages, so no constructor has to pass them in.
  ReferenceData<ClanLanguageDescription> Language{*this, "language", ClanLanguageDescription::Enum()};

  std::string_view Type() const override { return "get_clan_list_first_page_request"; }
};

struct GetClanListPageRequest : UserMessage {
  ReferenceData<ClanLanguageDescription> Language{*this, "language", ClanLanguageDescription::Enum()};
  // The range excludes negative pages, but it isn't tied to the length of the list.
  LongData PageIndex{*this, "page_index", 0, MaxLong};

  std::string_view Type() const override { return "get_clan_list_page_request"; }
};

struct GetClanRatingFirstPageRequest : UserMessage {
  std::string_view Type() const override { return "get_clan_rating_first_page_request"; }
};

struct GetClanRatingPageRequest : UserMessage {
  PrivateId Version{*this, "version"};  // of the rating list
  // The upper bound follows MaxPagesCount, so changing that constant also changes which pages this
  // message can name.
  IntData PageId{*this, "page_id", 0, ClanRatingListDescription.MaxPagesCount};

  std::string_view Type() const override { return "get_clan_rating_page_request"; }
};

}  // namespace Zendrik::Shared
