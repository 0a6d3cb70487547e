/*
 * Builds the whole state of a player, switches its rules on and off, and finds single records by
 * id. The constructor creates the parts in a fixed order and keeps pointers to most of them in
 * _parts, which the accessors of IUser read. MakeRecord makes a single record, and MakeMap makes a
 * map whose records come from BuildState. ActivateAll and DeactivateAll go through finished parts,
 * so they can only run after the constructor. The lookups take a description from the
 * configuration and use it as the key into the matching map, for a player and for a stash alike.
 */
#include "Orvane.Local.Shared/Users/UserClientData.h"

#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardData.h"
#include "Orvane.Local.Shared/Clans/UserClanData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Customization/SkinDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Equipment/EquipmentDescription.h"
#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/PathGenerator/Blackboard.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Purchases/OfferData.h"
#include "Orvane.Local.Shared/Purchases/ProductData.h"
#include "Orvane.Local.Shared/Purchases/StoreInfo.h"
#include "Orvane.Local.Shared/Purchases/StoreTransactionsData.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Quests/DailyQuestsData.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Randoms/RandomDescription.h"
#include "Orvane.Local.Shared/Schedules/ScheduleData.h"
#include "Orvane.Local.Shared/Stashes/StashData.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IdsAndNames.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace Zendrik::Shared {

namespace {

// Each class of records has a constructor that takes only what it needs, so this tries which one exists.
template <class TValue, class TKey>
std::unique_ptr<TValue> BuildState(IUser& user, const TKey& description) {
  // The first form that compiles wins, so the order of these branches matters. CreateData comes
  // first because it can return a derived class. An abstract TValue has to offer it, since none of
  // the other branches can construct one.
  if constexpr (requires { TValue::CreateData(user, description); }) {
    return TValue::CreateData(user, description);
  } else if constexpr (requires { TValue(user, description); }) {
    // A class that could also be built from the description alone still gets the player here,
    // because this form is tried earlier.
    return std::make_unique<TValue>(user, description);
  } else if constexpr (requires { TValue(user.Metadata(), description); }) {
    return std::make_unique<TValue>(user.Metadata(), description);
  } else if constexpr (requires { TValue(description); }) {
    return std::make_unique<TValue>(description);
  } else if constexpr (requires { TValue(user.Metadata()); }) {
    return std::make_unique<TValue>(user.Metadata());
  } else {
    // A class that fits none of the forms above and has no default constructor stops the
    // compilation here.
    return std::make_unique<TValue>();
  }
}

}  // namespace

// Creates a part of the player's state that is a single record, such as the time. The constructor of the record gets
// the player if it takes one, and otherwise only the configuration, which Metadata() returns.
template <class T>
T* UserClientData::MakeRecord(const char* key) {
  // The test and the cast both use IUser&, so a constructor that accepts only a UserClientData&
  // doesn't count. The record may keep the reference, but in its constructor it can only use the
  // parts that are already in _parts.
  if constexpr (std::is_constructible_v<T, IUser&>) {
    return &Own<T>(key, static_cast<IUser&>(*this));
  } else {
    return &Own<T>(key, Metadata());
  }
}

// Creates a part of the player's state that has one record for each description, such as one for each counter.
template <class TValue, class TKey>
ReferenceMapData<TKey, TValue>* UserClientData::MakeMap(const char* key, const Enum<TKey>& descriptions) {
  // The function holds this object's address, so the state must stay where it is while the map can
  // still call it. TKey follows from the descriptions, so callers normally name only the class of
  // the records.
  return &Own<ReferenceMapData<TKey, TValue>>(
      key, descriptions, [this](const TKey& description) { return BuildState<TValue>(*this, description); });
}

// Creates all parts of the state. A part may already use those before it.
UserClientData::UserClientData(const Shared::Metadata& metadata) : IUser(metadata) {
  // The result isn't kept, so this child can be reached only through its key. The call still has
  // to stay in its place, because it adds a child to the state.
  Own<BoolData>("loaded");
  _restartTs = &Own<LongData>("restart_ts", -1, MaxLong, MaxLong);
  _parts.ReadOnly = MakeRecord<ReadOnlyData>("shared_data");
  _parts.PublicId = &Own<Shared::PublicId>("public_id");
  _parts.Name = &Own<UserName>("name");
  _parts.Avatar = &Own<UserAvatar>("avatar");
  Own<UserClanData>("clan");
  // The records of the maps below can ask for the time while they are built, which works only
  // because it is created before them.
  _parts.Time = MakeRecord<TimeData>("time");
  _parts.Randoms = MakeMap<RandomData>("randoms", metadata.Randoms.Enum());
  // The pointer is set only when the whole map has been made. A counter that asks for Counters()
  // in its constructor would therefore get an InvalidOperationError, while Randoms() already
  // works.
  _parts.Counters = MakeMap<ICounterData>("counters", metadata.Counters.Enum());
  _parts.Buildings = MakeMap<BuildingData>("buildings", metadata.Buildings.Enum());
  _parts.Equipment = MakeMap<EquipmentData>("equipment", metadata.Equipment.Enum());
  _parts.EquipmentCollection = MakeRecord<EquipmentCollectionData>("equipment_collection_data");
  _parts.Builders = MakeMap<BuilderData>("builders", metadata.Builders.Enum());
  _parts.Collections = MakeMap<CollectionData>("collections", metadata.Collections.Enum());
  _parts.CollectionItems = MakeMap<CollectionItemData>("collection_items", metadata.CollectionItems.Enum());
  _parts.CollectionItemsPackBaskets =
      MakeMap<CollectionItemsPackBasketData>("collection_items_baskets", metadata.CollectionItemsBaskets.Enum());
  constexpr int Rarities = 7;
  // No basket is added here; GetCollectionItemsRarityBasket does that on demand. The function
  // ignores the rarity, so each basket gets the count of all collection items, not just of those
  // with its own rarity.
  _parts.CollectionItemsRarityBaskets = &Own<DictionaryData<std::int32_t, CollectionItemsRarityBasketData>>(
      "collection_items_rarity_baskets", Rarities, NumberPrimitiveSerializer<std::int32_t>{0, Rarities},
      [&metadata](int) { return CollectionItemsRarityBasketData(metadata.CollectionItems.Count()); });
  _parts.Quests = MakeMap<QuestData>("quests", metadata.Quests.Enum());
  _parts.Paths = MakeMap<PathData>("paths", metadata.Paths.Enum());
  _parts.Blackboards = MakeMap<Blackboard>("blackboards", metadata.Blackboards.Enum());
  _parts.Products = MakeMap<ProductData>("products", metadata.Products.Enum());
  _parts.Offers = MakeMap<PurchasingOfferData>("offers", metadata.Offers.Enum());
  _parts.OfferCollections = MakeMap<OfferCollectionData>("offer_collections", metadata.OfferCollections.Enum());
  _parts.Stashes = MakeMap<StashData>("stashes", metadata.Stashes.Enum());
  _parts.Events = MakeMap<EventData>("events", metadata.Events.Enum());
  _parts.DailyQuests = MakeMap<DailyQuestsData>("daily_quests", metadata.DailyQuests.Enum());
  _parts.ChanceCards = MakeMap<ChanceCardData>("chance_cards", metadata.ChanceCards.Enum());
  _parts.Stats = MakeMap<StatData>("stats", metadata.Stats.Enum());
  _parts.StoryLines = MakeMap<StoryLineData>("story_line", metadata.StoryLines.Enum());
  _parts.StoryLineSteps = MakeMap<StoryLineStepData>("story_line_steps", metadata.StoryLineSteps.Enum());
  // This refers to a builder's description. To get the player's record for it, look the
  // description up in Builders().
  _parts.CurrentBuilder = &Own<ReferenceData<BuilderDescription>>("current_builder", metadata.Builders.Enum());
  _parts.LastCompletedBuilder =
      &Own<ReferenceData<BuilderDescription>>("last_completed_builder", metadata.Builders.Enum());
  // Some keys differ from the names of their members, such as this one and "is_pvp_scheduled".
  // IUser.h repeats the keys for its error messages, so change them in both places.
  _parts.CurrentPath = MakeRecord<CurrentPathData>("session");
  _parts.RaidChestsDamage = MakeRecord<BuildingDamageData>("raid_my_base_damages");
  _parts.HeistData = MakeRecord<Shared::HeistData>("heist_data");
  _parts.PvpData = MakeRecord<Shared::PvpData>("is_pvp_scheduled");
  _parts.Customization = MakeRecord<CharacterCustomizeData>("customize");
  // The two previews are kept outside _parts, so rules that only have an IUser find no accessor
  // for them.
  _previewSelectedSkin = &Own<SkinData<SkinDescription>>("preview_selected_skin", metadata.Skins.Enum());
  _previewSelectedBackpackSkin =
      &Own<SkinData<BackpackSkinDescription>>("preview_selected_backpack_skin", metadata.BackpackSkins.Enum());
  // The stores come from StoreInfo itself and not from the configuration.
  _transactions = MakeMap<StoreTransactionsData, StoreInfo>("transactions", StoreInfo::Enum());
  _parts.BiomesVisited = &Own<ListData<StringData>>("biomes_visited", MaxInt);
}

// Stats and schedules come first, because quests, events and offers depend on them.
void UserClientData::ActivateAll() {
  // Each accessor used here throws until the constructor has set its part. A new kind of record
  // that needs attaching also needs a line in DeactivateAll, at the mirrored place.
  for (const auto& [description, stat] : Stats()) stat.Activate();
  Time().Schedule().Activate();
  for (const auto& [description, quest] : Quests()) quest.Attach();
  for (const auto& [description, daily] : DailyQuests()) daily.Attach();
  for (const auto& [description, event] : Events()) event.Attach();
  for (const auto& [description, offer] : Offers()) offer.Attach();
  for (const auto& [description, collection] : OfferCollections()) collection.Attach();
}

// In the opposite order of ActivateAll.
void UserClientData::DeactivateAll() {
  // Each group lets go while the groups that were attached before it are still active. Stats and
  // the schedule therefore stay until nothing attached later needs them.
  for (const auto& [description, collection] : OfferCollections()) collection.Detach();
  for (const auto& [description, offer] : Offers()) offer.Detach();
  for (const auto& [description, event] : Events()) event.Detach();
  for (const auto& [description, daily] : DailyQuests()) daily.Detach();
  for (const auto& [description, quest] : Quests()) quest.Detach();
  Time().Schedule().Deactivate();
  for (const auto& [description, stat] : Stats()) stat.Deactivate();
}

// The map is asked for before the id is looked up. If the part is absent, that error is thrown
// even when the id is unknown too.
RandomData& IUser::GetRandom(std::string_view id) const {
  return Randoms()[_metadata.Randoms.Get(id)];
}

// A stash shares the configuration of its player but has its own map. GetCounter("supply") thus
// finds the same description for both, but two different records.
ICounterData& IUser::GetCounter(std::string_view id) const {
  return Counters()[_metadata.Counters.Get(id)];
}

// Buildings() reads the player's parts, so a stash gets the building of its player.
BuildingData& IUser::GetBuilding(std::string_view id) const {
  return Buildings()[_metadata.Buildings.Get(id)];
}

EquipmentData& IUser::GetEquipment(std::string_view id) const {
  return Equipment()[_metadata.Equipment.Get(id)];
}

BuilderData& IUser::GetBuilder(std::string_view id) const {
  return Builders()[_metadata.Builders.Get(id)];
}

CollectionData& IUser::GetCollection(std::string_view id) const {
  return Collections()[_metadata.Collections.Get(id)];
}

CollectionItemData& IUser::GetCollectionItem(std::string_view id) const {
  return CollectionItems()[_metadata.CollectionItems.Get(id)];
}

// Pack baskets are shared with a stash, whereas the baskets for rarities are read from the
// object's own parts.
CollectionItemsPackBasketData& IUser::GetCollectionItemsPackBasket(std::string_view id) const {
  return CollectionItemsPackBaskets()[_metadata.CollectionItemsBaskets.Get(id)];
}

QuestData& IUser::GetQuest(std::string_view id) const {
  return Quests()[_metadata.Quests.Get(id)];
}

PathData& IUser::GetPath(std::string_view id) const {
  return Paths()[_metadata.Paths.Get(id)];
}

Blackboard& IUser::GetBlackboard(std::string_view id) const {
  return Blackboards()[_metadata.Blackboards.Get(id)];
}

ProductData& IUser::GetProduct(std::string_view id) const {
  return Products()[_metadata.Products.Get(id)];
}

// GetOffer<T> calls this and then casts the record, so it throws an InvalidCastError if the offer
// is of another class.
PurchasingOfferData& IUser::GetOffer(std::string_view id) const {
  return Offers()[_metadata.Offers.Get(id)];
}

OfferCollectionData& IUser::GetOfferCollection(std::string_view id) const {
  return OfferCollections()[_metadata.OfferCollections.Get(id)];
}

// Called on a stash, this searches all the stashes of its player.
StashData& IUser::GetStash(std::string_view id) const {
  return Stashes()[_metadata.Stashes.Get(id)];
}

EventData& IUser::GetEvent(std::string_view id) const {
  return Events()[_metadata.Events.Get(id)];
}

DailyQuestsData& IUser::GetDailyQuests(std::string_view id) const {
  return DailyQuests()[_metadata.DailyQuests.Get(id)];
}

ChanceCardData& IUser::GetChanceCard(std::string_view id) const {
  return ChanceCards()[_metadata.ChanceCards.Get(id)];
}

// Stats belong to the player, so a stash gives the same record.
StatData& IUser::GetStat(std::string_view id) const {
  return Stats()[_metadata.Stats.Get(id)];
}

StoryLineData& IUser::GetStoryLine(std::string_view id) const {
  return StoryLines()[_metadata.StoryLines.Get(id)];
}

StoryLineStepData& IUser::GetStoryLineStep(std::string_view id) const {
  return StoryLineSteps()[_metadata.StoryLineSteps.Get(id)];
}

CollectionItemsRarityBasketData& IUser::GetCollectionItemsRarityBasket(int rarity) const {
  // TryGetValue gives null for a rarity without a basket. The first call with 3 adds a basket and
  // later calls with 3 return that one, so even a caller that only wants to read can change the
  // state. The method can be const because the baskets are reached through a pointer.
  CollectionItemsRarityBasketData* const basket = CollectionItemsRarityBaskets().TryGetValue(rarity);
  return basket ? *basket : CollectionItemsRarityBaskets().Add(rarity);
}

}  // namespace Zendrik::Shared
