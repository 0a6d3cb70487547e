#pragma once

#include <string_view>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/OwningData.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/Users/IdsAndNames.h"

// All rules get the player's state as an IUser:
//
//   user.GetCounter("supply").Amount()
//   for (const auto& [description, quest] : user.Quests()) ...
//
// This is either the state of the whole player (UserClientData), or a stash. A stash has its own counters, and shares
// some other parts with its player, such as the time. For all parts that it doesn't share, these functions throw a
// NotSupportedError.
//
// While the player's state is being built, its parts are created one after the other. A function that asks for a part
// which doesn't exist yet throws an InvalidOperationError.
namespace Zendrik::Shared {

template <class T, class From>
T& Cast(From& state) {
  if (T* cast = dynamic_cast<T*>(&state)) return *cast;
  throw Framework::InvalidCastError();
}

class IUser : public OwningData {
 public:
  // The version of the format in which the state is sent. The server refuses clients with another version.
  static constexpr int DataVersion = 6;

  const Shared::Metadata& Metadata() const { return _metadata; }

  ReadOnlyData& ReadOnly() const { return Need(_player._parts.ReadOnly, "shared_data"); }
  Shared::PublicId& PublicId() const { return Need(_parts.PublicId, "public_id"); }
  UserName& Name() const { return Need(_player._parts.Name, "name"); }
  UserAvatar& Avatar() const { return Need(_player._parts.Avatar, "avatar"); }
  TimeData& Time() const { return Need(_player._parts.Time, "time"); }
  ReferenceMapData<RandomDescription, RandomData>& Randoms() const { return Need(_player._parts.Randoms, "randoms"); }
  ReferenceMapData<CounterDescription, ICounterData>& Counters() const { return Need(_parts.Counters, "counters"); }
  ReferenceMapData<BuildingDescription, BuildingData>& Buildings() const {
    return Need(_player._parts.Buildings, "buildings");
  }
  ReferenceMapData<EquipmentDescription, EquipmentData>& Equipment() const {
    return Need(_player._parts.Equipment, "equipment");
  }
  EquipmentCollectionData& EquipmentCollection() const {
    return Need(_player._parts.EquipmentCollection, "equipment_collection_data");
  }
  ReferenceMapData<BuilderDescription, BuilderData>& Builders() const {
    return Need(_player._parts.Builders, "builders");
  }
  ReferenceMapData<CollectionDescription, CollectionData>& Collections() const {
    return Need(_parts.Collections, "collections");
  }
  ReferenceMapData<CollectionItemDescription, CollectionItemData>& CollectionItems() const {
    return Need(_parts.CollectionItems, "collection_items");
  }
  ReferenceMapData<CollectionItemsBasketDescription, CollectionItemsPackBasketData>& CollectionItemsPackBaskets()
      const {
    return Need(_player._parts.CollectionItemsPackBaskets, "collection_items_baskets");
  }
  DictionaryData<std::int32_t, CollectionItemsRarityBasketData>& CollectionItemsRarityBaskets() const {
    return Need(_parts.CollectionItemsRarityBaskets, "collection_items_rarity_baskets");
  }
  ReferenceMapData<QuestDescription, QuestData>& Quests() const { return Need(_parts.Quests, "quests"); }
  ReferenceMapData<PathDescription, PathData>& Paths() const { return Need(_parts.Paths, "paths"); }
  ReferenceMapData<BlackboardDescription, Blackboard>& Blackboards() const {
    return Need(_parts.Blackboards, "blackboards");
  }
  ReferenceMapData<ProductDescription, ProductData>& Products() const { return Need(_parts.Products, "products"); }
  ReferenceMapData<OfferDescription, PurchasingOfferData>& Offers() const { return Need(_parts.Offers, "offers"); }
  ReferenceMapData<OfferCollectionDescription, OfferCollectionData>& OfferCollections() const {
    return Need(_parts.OfferCollections, "offer_collections");
  }
  ReferenceMapData<StashTypeDescription, StashData>& Stashes() const { return Need(_player._parts.Stashes, "stashes"); }
  ReferenceMapData<EventDescription, EventData>& Events() const { return Need(_parts.Events, "events"); }
  ReferenceMapData<DailyQuestsDescription, DailyQuestsData>& DailyQuests() const {
    return Need(_parts.DailyQuests, "daily_quests");
  }
  ReferenceMapData<ChanceCardDescription, ChanceCardData>& ChanceCards() const {
    return Need(_parts.ChanceCards, "chance_cards");
  }
  ReferenceMapData<StatDescription, StatData>& Stats() const { return Need(_player._parts.Stats, "stats"); }
  ReferenceMapData<StoryLineDescription, StoryLineData>& StoryLines() const {
    return Need(_parts.StoryLines, "story_line");
  }
  ReferenceMapData<StoryLineStepDescription, StoryLineStepData>& StoryLineSteps() const {
    return Need(_parts.StoryLineSteps, "story_line_steps");
  }
  ReferenceData<BuilderDescription>& CurrentBuilder() const { return Need(_parts.CurrentBuilder, "current_builder"); }
  ReferenceData<BuilderDescription>& LastCompletedBuilder() const {
    return Need(_parts.LastCompletedBuilder, "last_completed_builder");
  }
  CurrentPathData& CurrentPath() const { return Need(_parts.CurrentPath, "session"); }
  BuildingDamageData& RaidChestsDamage() const { return Need(_parts.RaidChestsDamage, "raid_my_base_damages"); }
  Shared::HeistData& HeistData() const { return Need(_parts.HeistData, "heist_data"); }
  Shared::PvpData& PvpData() const { return Need(_parts.PvpData, "is_pvp_scheduled"); }
  CharacterCustomizeData& Customization() const { return Need(_player._parts.Customization, "customize"); }
  ListData<StringData>& BiomesVisited() const { return Need(_player._parts.BiomesVisited, "biomes_visited"); }

  // These throw an ArgumentError if the configuration has no such id.
  RandomData& GetRandom(std::string_view id) const;
  ICounterData& GetCounter(std::string_view id) const;
  BuildingData& GetBuilding(std::string_view id) const;
  EquipmentData& GetEquipment(std::string_view id) const;
  BuilderData& GetBuilder(std::string_view id) const;
  CollectionData& GetCollection(std::string_view id) const;
  CollectionItemData& GetCollectionItem(std::string_view id) const;
  CollectionItemsPackBasketData& GetCollectionItemsPackBasket(std::string_view id) const;
  QuestData& GetQuest(std::string_view id) const;
  PathData& GetPath(std::string_view id) const;
  Blackboard& GetBlackboard(std::string_view id) const;
  ProductData& GetProduct(std::string_view id) const;
  PurchasingOfferData& GetOffer(std::string_view id) const;
  OfferCollectionData& GetOfferCollection(std::string_view id) const;
  StashData& GetStash(std::string_view id) const;
  EventData& GetEvent(std::string_view id) const;
  DailyQuestsData& GetDailyQuests(std::string_view id) const;
  ChanceCardData& GetChanceCard(std::string_view id) const;
  StatData& GetStat(std::string_view id) const;
  StoryLineData& GetStoryLine(std::string_view id) const;
  StoryLineStepData& GetStoryLineStep(std::string_view id) const;
  template <class T>
  T& GetCounter(std::string_view id) const {
    return Cast<T>(GetCounter(id));
  }
  template <class T>
  T& GetOffer(std::string_view id) const {
    return Cast<T>(GetOffer(id));
  }
  template <class T>
  T& GetChanceCard(std::string_view id) const {
    return Cast<T>(GetChanceCard(id));
  }
  // The basket counts the tickets that each card of this rarity has used up. If there is none yet, it is created.
  CollectionItemsRarityBasketData& GetCollectionItemsRarityBasket(int rarity) const;

  PathData& GetCurrentPath() const;
  const TileDescription& GetCurrentTile() const;
  int GetCurrentTileId() const;
  BossData& GetBoss(std::string_view id) const;
  // Returns the chance card that is open, or null. If there are several, the first one in the configuration counts.
  ChanceCardData* TryGetActiveChance() const;
  bool IsVisitedBiome(std::string_view biome) const;

 protected:
  explicit IUser(const Shared::Metadata& metadata) : _metadata(metadata), _player(*this) {}
  // For a stash of this player. The derived class has to put the counters of the stash into _parts.Counters.
  explicit IUser(IUser* player) : _metadata(player->_metadata), _player(*player) {}

  // Null until the parts are created.
  struct Parts {
    ReadOnlyData* ReadOnly;
    Shared::PublicId* PublicId;
    UserName* Name;
    UserAvatar* Avatar;
    TimeData* Time;
    ReferenceMapData<RandomDescription, RandomData>* Randoms;
    ReferenceMapData<CounterDescription, ICounterData>* Counters;
    ReferenceMapData<BuildingDescription, BuildingData>* Buildings;
    ReferenceMapData<EquipmentDescription, EquipmentData>* Equipment;
    EquipmentCollectionData* EquipmentCollection;
    ReferenceMapData<BuilderDescription, BuilderData>* Builders;
    ReferenceMapData<CollectionDescription, CollectionData>* Collections;
    ReferenceMapData<CollectionItemDescription, CollectionItemData>* CollectionItems;
    ReferenceMapData<CollectionItemsBasketDescription, CollectionItemsPackBasketData>* CollectionItemsPackBaskets;
    DictionaryData<std::int32_t, CollectionItemsRarityBasketData>* CollectionItemsRarityBaskets;
    ReferenceMapData<QuestDescription, QuestData>* Quests;
    ReferenceMapData<PathDescription, PathData>* Paths;
    ReferenceMapData<BlackboardDescription, Blackboard>* Blackboards;
    ReferenceMapData<ProductDescription, ProductData>* Products;
    ReferenceMapData<OfferDescription, PurchasingOfferData>* Offers;
    ReferenceMapData<OfferCollectionDescription, OfferCollectionData>* OfferCollections;
    ReferenceMapData<StashTypeDescription, StashData>* Stashes;
    ReferenceMapData<EventDescription, EventData>* Events;
    ReferenceMapData<DailyQuestsDescription, DailyQuestsData>* DailyQuests;
    ReferenceMapData<ChanceCardDescription, ChanceCardData>* ChanceCards;
    ReferenceMapData<StatDescription, StatData>* Stats;
    ReferenceMapData<StoryLineDescription, StoryLineData>* StoryLines;
    ReferenceMapData<StoryLineStepDescription, StoryLineStepData>* StoryLineSteps;
    ReferenceData<BuilderDescription>* CurrentBuilder;
    ReferenceData<BuilderDescription>* LastCompletedBuilder;
    CurrentPathData* CurrentPath;
    BuildingDamageData* RaidChestsDamage;
    Shared::HeistData* HeistData;
    Shared::PvpData* PvpData;
    CharacterCustomizeData* Customization;
    ListData<StringData>* BiomesVisited;
  };
  Parts _parts{};

 private:
  template <class T>
  T& Need(T* part, const char* key) const {
    if (!part) [[unlikely]]
      ThrowAbsent(key);
    return *part;
  }
  [[noreturn]] void ThrowAbsent(const char* key) const;

  const Shared::Metadata& _metadata;
  IUser& _player;  // this object, or the player to whom the stash belongs
};

}  // namespace Zendrik::Shared
