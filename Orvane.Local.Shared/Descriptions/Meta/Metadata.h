#pragma once

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

// The game's configuration, as it is written in Content/Configuration/. Each member is a collection of descriptions,
// such as all counters or all tiles.
//
//   metadata.Actions.Get("dice_roll")     // throws an ArgumentError that names a missing id
//   metadata.Buildings.TryGet(id)         // or null
//   for (const PathDescription& path : metadata.Paths) ...
//
// Once read, the configuration never changes. To use a collection, include the header that declares its descriptions.
namespace Zendrik::Shared {

struct Metadata {
  explicit Metadata(std::int32_t version = 0);
  ~Metadata();

  // The configuration's file doesn't contain its version, so the constructor needs it.
  const std::int32_t Version;

  Descriptions<CounterDescription> Counters;
  Descriptions<ActionDescription> Actions;
  Descriptions<RandomDescription> Randoms;
  Descriptions<BuilderDescription> Builders;
  Descriptions<BuildingDescription> Buildings;
  Descriptions<EquipmentDescription> Equipment;
  Descriptions<EquipmentCollectionDescription> EquipmentCollection;
  Descriptions<CollectionAlbumDescription> CollectionAlbums;
  Descriptions<CollectionsExchangerDescription> CollectionsExchangers;
  Descriptions<CollectionDescription> Collections;
  Descriptions<CollectionItemDescription> CollectionItems;
  Descriptions<CollectionItemsBasketDescription> CollectionItemsBaskets;
  Descriptions<CollectionItemsPackDescription> CollectionItemsPacks;
  Descriptions<CollectionItemConverterDescription> CollectionItemsConverters;
  Descriptions<QuestDescription> Quests;
  Descriptions<TrophyRoadDescription> TrophyRoads;
  Descriptions<PathDescription> Paths;
  Descriptions<PathTemplateDescription> PathTemplates;
  Descriptions<BlackboardDescription> Blackboards;
  Descriptions<TileDescription> Tiles;
  Descriptions<ResourceRangeDescription> ResourceProductRanges;
  Descriptions<ProductDescription> Products;
  Descriptions<PvpCombatDescription> PvpCombats;
  Descriptions<PvpOpponentDescription> PvpOpponents;
  Descriptions<RaidOpponentDescription> RaidOpponents;
  Descriptions<HeistOpponentDescription> HeistOpponents;
  Descriptions<FakeUsersDescription> FakeUsers;
  Descriptions<RaidDescription> Raids;
  Descriptions<HeistDescription> Heists;
  Descriptions<StashTypeDescription> Stashes;
  Descriptions<SkinDescription> Skins;
  Descriptions<BackpackSkinDescription> BackpackSkins;
  Descriptions<EventDescription> Events;
  Descriptions<TournamentDescription> Tournaments;
  Descriptions<StoreProductDescription> StoreProducts;
  Descriptions<OfferDescription> Offers;
  Descriptions<StoreDescription> Stores;
  Descriptions<OfferCollectionDescription> OfferCollections;
  Descriptions<ScheduleDescription> Schedules;
  Descriptions<DailyQuestsDescription> DailyQuests;
  Descriptions<StoryLineDescription> StoryLines;
  Descriptions<StoryLineStepDescription> StoryLineSteps;
  Descriptions<NotificationChannelDescription> NotificationChannels;
  Descriptions<LocalNotificationDescription> LocalNotifications;
  Descriptions<InvitationRewardsDescription> InvitationRewards;
  Descriptions<StatsMapDescription> StatMapDescriptions;
  Descriptions<StatDescription> Stats;
  Descriptions<ChanceCardDescription> ChanceCards;
  Descriptions<PowerConverterDescription> PowerConverters;
  Descriptions<AirdropRewardsDescription> AirdropRewards;
  Descriptions<BossDescription> Bosses;
  Descriptions<BiomeDescription> Biomes;
  Descriptions<GiftRewardDescription> GiftRewards;

  static void DeclareFields(Fields<Metadata> fields);
};

}  // namespace Zendrik::Shared
