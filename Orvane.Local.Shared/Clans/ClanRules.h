#pragma once

#include <string_view>

#include "Orvane.Local.Shared/Replication/StaticItem.h"

// The rules for clans. The game has no clans yet, but the player's state and the messages from the server have a place
// for them already, whose format depends on these lists.
namespace Zendrik::Shared {

// Prices are paid in supply.
struct ClanDescription {
  static constexpr int CreateClanPrice = 100;
  static constexpr int MemberSlots = 30;
  static constexpr int RequestSlots = 10;  // how many requests to join a clan a player can have open at once
  static constexpr int InviteSlots = 10;   // how many invitations to clans a player can have at once
};

// The rules for one of the clan's texts that its leader can change, such as its name.
struct ClanFieldRules {
  std::int32_t MinLength;
  std::int32_t MaxLength;
  bool NeedCheckExpletive;
  int ChangePrice = 0;
  int FreeChangingCount = 0;
};
using ClanFieldDescription = StaticItem<struct ClanFields, ClanFieldRules>;
struct ClanFields : Enum<ClanFieldDescription> {
  ClanFieldDescription Name{
      "name",
      *this,
      {.MinLength = 3, .MaxLength = 15, .NeedCheckExpletive = true, .ChangePrice = 100, .FreeChangingCount = 1}};
  ClanFieldDescription Tag{"tag", *this, {.MinLength = 3, .MaxLength = 3, .NeedCheckExpletive = true}};
  ClanFieldDescription Description{
      "description", *this, {.MinLength = 0, .MaxLength = 150, .NeedCheckExpletive = true}};
  ClanFieldDescription Icon{"icon", *this, {.MinLength = 1, .MaxLength = 255, .NeedCheckExpletive = false}};
};

// Who can join a clan.
struct ClanJoinRules {
  bool AllowAddRequest;   // players may ask to join
  bool AuthApplyRequest;  // those who ask are let in at once, without a decision of the leader
  std::string_view LocalizationKey;
};
using ClanJoinDescription = StaticItem<struct ClanJoins, ClanJoinRules>;
struct ClanJoins : Enum<ClanJoinDescription> {
  ClanJoinDescription Public{
      "public", *this, {.AllowAddRequest = true, .AuthApplyRequest = true, .LocalizationKey = "ui_clan_type_open"}};
  ClanJoinDescription Private{
      "private",
      *this,
      {.AllowAddRequest = true, .AuthApplyRequest = false, .LocalizationKey = "ui_clan_type_request"}};
  ClanJoinDescription Closed{
      "closed", *this, {.AllowAddRequest = false, .AuthApplyRequest = false, .LocalizationKey = "ui_clan_type_closed"}};
};

struct ClanLanguageRules {
  std::string_view LocalizationKey;
};
using ClanLanguageDescription = StaticItem<struct ClanLanguages, ClanLanguageRules>;
struct ClanLanguages : Enum<ClanLanguageDescription> {
  ClanLanguageDescription English{"en", *this, {"settings_language_title_eng"}};
  ClanLanguageDescription Russian{"ru", *this, {"settings_language_title_ru"}};
  ClanLanguageDescription French{"fr", *this, {"settings_language_title_french"}};
  ClanLanguageDescription German{"de", *this, {"settings_language_title_german"}};
  ClanLanguageDescription PortugueseEU{"pt-PT", *this, {"settings_language_title_portuguese_eu"}};
  ClanLanguageDescription PortugueseBR{"pt-BR", *this, {"settings_language_title_portuguese_br"}};
  ClanLanguageDescription Spanish{"es", *this, {"settings_language_title_spanish"}};
  ClanLanguageDescription Vietnamese{"vi", *this, {"settings_language_title_vietnamese"}};
  ClanLanguageDescription Indonesian{"id", *this, {"settings_language_title_indonesian"}};
  ClanLanguageDescription Japanese{"ja", *this, {"settings_language_title_japanese"}};
  ClanLanguageDescription Korean{"ko", *this, {"settings_language_title_korean"}};
};

struct ClanRankRules {
  int MaxCount;
  bool KickMembers = false;
  bool ManageMembers = false;
  bool ChangeFields = false;
  bool ChangeRank = false;
};
using ClanRankDescription = StaticItem<struct ClanRanks, ClanRankRules>;
struct ClanRanks : Enum<ClanRankDescription> {
  ClanRankDescription Leader{
      "leader",
      *this,
      {.MaxCount = 1, .KickMembers = true, .ManageMembers = true, .ChangeFields = true, .ChangeRank = true}};
  ClanRankDescription Officer{
      "officer", *this, {.MaxCount = ClanDescription::MemberSlots, .KickMembers = true, .ManageMembers = true}};
  ClanRankDescription Soldier{"soldier", *this, {.MaxCount = ClanDescription::MemberSlots}};
};

using ClanCreationResult = StaticItem<struct ClanCreationResults>;
struct ClanCreationResults : Enum<ClanCreationResult> {
  ClanCreationResult Success{"success", *this};
  ClanCreationResult ResisterFailed{"resister_failed", *this};
  ClanCreationResult DuplicateName{"duplicate_name", *this};
  ClanCreationResult InitFailed{"init_failed", *this};
  ClanCreationResult ActivateFailed{"activate_failed", *this};
};

}  // namespace Zendrik::Shared
