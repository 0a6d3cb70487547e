/*
 * Ties each word that names a kind of reward in the configuration to the C++ type that carries it
 * out, so that {"counter": ["energy", 5]} leads to a CounterReward. The function is a member of
 * Reward but is defined apart from Reward.h, because headers of the kinds include Reward.h
 * themselves and it can't include them in turn. Each call passes a type and its key, and the order
 * of the calls carries meaning too. What follows the key in the configuration is not settled here:
 * a kind that has fields names them in its own DeclareFields.
 */
#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"
#include "Orvane.Local.Shared/Albums/CollectionRewards.h"
#include "Orvane.Local.Shared/Base/BaseRewards.h"
#include "Orvane.Local.Shared/Bosses/BossRewards.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardRewards.h"
#include "Orvane.Local.Shared/Combats/NpcCombatReward.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Customization/CustomizationRewards.h"
#include "Orvane.Local.Shared/Equipment/EquipmentRewards.h"
#include "Orvane.Local.Shared/Heists/ApplyHeistedReward.h"
#include "Orvane.Local.Shared/Heists/HeistReward.h"
#include "Orvane.Local.Shared/LiveEvents/EventRewards.h"
#include "Orvane.Local.Shared/PathGenerator/BlackboardCounters.h"
#include "Orvane.Local.Shared/PathGenerator/GenerateTilesReward.h"
#include "Orvane.Local.Shared/Paths/EnvironmentRewards.h"
#include "Orvane.Local.Shared/Paths/Forks.h"
#include "Orvane.Local.Shared/Paths/PathProgress.h"
#include "Orvane.Local.Shared/Paths/PathSupplyReward.h"
#include "Orvane.Local.Shared/Paths/StepRewards.h"
#include "Orvane.Local.Shared/Purchases/ProductRewards.h"
#include "Orvane.Local.Shared/Pvp/IncreasePvpCounterReward.h"
#include "Orvane.Local.Shared/Pvp/PvpRewards.h"
#include "Orvane.Local.Shared/Quests/QuestRewards.h"
#include "Orvane.Local.Shared/Raids/RaidRewards.h"
#include "Orvane.Local.Shared/Randoms/RandomRewards.h"
#include "Orvane.Local.Shared/Rewards/CompleteTutorialReward.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"
#include "Orvane.Local.Shared/Stashes/StashRewards.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineRewards.h"
#include "Orvane.Local.Shared/Tiles/RandomTileWeightReward.h"
#include "Orvane.Local.Shared/Tiles/TileWeightRewards.h"
#include "Orvane.Local.Shared/Time/StoredTimers.h"
#include "Orvane.Local.Shared/Tournaments/TournamentRewards.h"

namespace Zendrik::Shared {

// The compiled configuration stores the position in this list, so a new kind goes to the end.
void Reward::DeclareVariants(Variants<RewardPointer> variants) {
  // Counting from one, this is the first position and counter is the fourth. If a kind were
  // inserted right after counter, the fifth position would mean that new kind, and compiled data
  // that meant counter_set would be read as the wrong type. Removing an entry or swapping two
  // shifts positions in the same way, so even a kind that is no longer wanted has to keep its
  // place.
  variants.Add<CompositeReward>("composite");
  // The key is a string of its own and need not resemble the type's name, as here. Renaming the
  // type leaves the configuration valid, while renaming the key breaks each text that uses it. To
  // find where a kind is used in the configuration, search for the key.
  variants.Add<MiniEventReward>("mini_event_prolong");
  variants.Add<PathSupplyReward>("path_supply");
  // RewardInspection.cpp recognises this type by a dynamic_cast, and its sums count no kind that
  // isn't a CounterReward. A new kind that also adds to a counter stays out of those sums until it
  // is handled there.
  variants.Add<CounterReward>("counter");
  variants.Add<CounterSetReward>("counter_set");
  variants.Add<BlackboardReward>("blackboard");
  variants.Add<BlackboardSetReward>("blackboard_set");
  // This kind has one shared instance, which Reward::Empty() returns. It is the default for the
  // false_reward of a requirement, and operator+ leaves it out when it joins two rewards.
  variants.Add<EmptyReward>("empty");
  variants.Add<ProbabilityReward>("probability");
  variants.Add<RandomWeightReward>("weight");
  variants.Add<RandomAmountWeightReward>("amount_weight");
  variants.Add<RandomTileWeightReward>("tile_weight");
  variants.Add<RequirementRandomWeightReward>("weight_requirement");
  variants.Add<BuilderRepairReward>("builder_repair");
  variants.Add<ResetDamagedBuilderDataReward>("reset_damaged_builder");
  variants.Add<SetCurrentBuilderReward>("set_current_builder");
  variants.Add<SetCurrentBuilderSeenReward>("set_current_builder_seen");
  variants.Add<BuildingGradeReward>("building_grade");
  variants.Add<BuildingSetGradeReward>("building_set_grade");
  variants.Add<EquipmentGradeReward>("equipment_grade");
  variants.Add<EquipmentCollectionSetCompletionReward>("equipment_collection_index");
  variants.Add<EquipmentCollectionMoveNextReward>("equipment_collection_move_next");
  variants.Add<EquipmentCollectionClaimedReward>("equipment_collection_claimed");
  variants.Add<EquipmentSetGradeReward>("equipment_set_grade");
  variants.Add<MakeStepReward>("make_step");
  variants.Add<StartForkVariantReward>("start_fork_variant");
  variants.Add<EndForkVariantReward>("end_fork_variant");
  variants.Add<IncreasePvpCounterReward>("increase_pvp_counter");
  variants.Add<TilePassReward>("tile_pass");
  variants.Add<TileStandReward>("tile_stand");
  // Checks its requirement when it is awarded and then awards one of two rewards. The
  // configuration may leave out false_reward, and then an unmet requirement changes nothing.
  variants.Add<RequirementReward>("requirement");
  variants.Add<SetPathReward>("set_path");
  variants.Add<CloseCurrentPathReward>("close_path");
  variants.Add<NpcCombatReward>("npc_combat");
  variants.Add<CollectionItemsReward>("collection_items");
  variants.Add<CollectionItemReward>("collection_item");
  variants.Add<CollectionClaimReward>("collection_claim");
  variants.Add<DiscardCollectionItemsReward>("discard_collection_items");
  variants.Add<ConvertAlbumDuplicatesReward>("convert_album_duplicates");
  variants.Add<ConvertCollectionItemDuplicateReward>("convert_collection_item_duplicate");
  variants.Add<QuestCompleteReward>("quest_complete");
  variants.Add<QuestClaimReward>("quest_claim");
  variants.Add<QuestActivateReward>("quest_activate");
  variants.Add<QuestFailReward>("quest_fail");
  variants.Add<QuestDeactivateReward>("quest_deactivate");
  variants.Add<PvpEndedReward>("pvp_state");
  variants.Add<TrackPvpResultReward>("track_pvp_result");
  variants.Add<BotPvpReward>("bot_pvp");
  variants.Add<ApplyPvpCombatReward>("apply_pvp_result");
  variants.Add<HeistReward>("heist");
  variants.Add<ApplyHeistedReward>("apply_heisted");
  variants.Add<ApplyRaidedReward>("apply_raided");
  variants.Add<ClaimStashReward>("claim_stash_reward");
  // Key and type name differ widely here, so a search for one won't find the other.
  variants.Add<ProbabilityRewardAmountReward>("afk_generate_item_reward");
  variants.Add<StashReward>("stash_reward");
  variants.Add<ResetAlbumReward>("reset_album");
  variants.Add<ResetCollectionReward>("reset_collection");
  variants.Add<EquipSkinReward>("equip_skin");
  variants.Add<UnEquipSkinReward>("un_equip_skin");
  variants.Add<ChangeSkinColorReward>("change_skin_color");
  variants.Add<ChangeHairColorReward>("change_hair_color");
  variants.Add<ChangeBeardStyleReward>("change_beard_style");
  variants.Add<ChangeHairStyleReward>("change_hair_style");
  variants.Add<ChangeGenderReward>("change_gender");
  variants.Add<SetEventStateReward>("set_event_state");
  variants.Add<CompleteProductActionReward>("complete_product_action");
  variants.Add<ResetOfferPurchasesReward>("reset_offer");
  variants.Add<ChangeProductAvailableReward>("change_product_available");
  variants.Add<OfferCollectionIndexReward>("offer_collection_index");
  // Awards its inner reward as many times as its amount says. An amount of 0 gives an empty list
  // of results, and a negative one throws an ArgumentError.
  variants.Add<RepeatedReward>("repeated_reward");
  variants.Add<SyncStashCountersReward>("sync_stash_counters");
  variants.Add<LimitedCounterReward>("limited_counter_reward");
  // Declares no fields, since it is a singleton that writes the same three counters each time. A
  // second award would replace the stored end of the tutorial with the later time.
  variants.Add<CompleteTutorialReward>("complete_tutorial");
  variants.Add<CollectionNpcsAllReward>("collection_npcs_all");
  variants.Add<CollectionItemsPackReward>("collection_items_pack");
  // The selector of this kind counts from 0 within its own list of rewards. It has nothing to do
  // with the positions of the kinds in this function.
  variants.Add<SelectorReward>("selector_reward");
  variants.Add<DecreaseTileWeightReward>("decrease_tile_weight");
  variants.Add<DecreaseSubTileWeightReward>("decrease_sub_tile_weight");
  variants.Add<ResetTileWeightReward>("reset_tile_weight");
  variants.Add<ResetSubTileWeightReward>("reset_sub_tile_weight");
  variants.Add<SelectChoiceCardReward>("select_tile_chance_option");
  variants.Add<GrabChanceCardReward>("grab_chance_reward");
  variants.Add<CumulativeChoiceCardMakeSelectionReward>("cumulative_choice_card_make_selection");
  variants.Add<SetChanceCardActivityReward>("tile_chance");
  variants.Add<ResetRecoveryCounterTsReward>("reset_recovery_ts");
  variants.Add<StartPvpReward>("start_pvp");
  variants.Add<RollDiceToPvpReward>("roll_to_pvp");
  variants.Add<IncreaseStageReward>("increase_stage");
  variants.Add<RandomBossReward>("random_boss");
  variants.Add<SetTileWeightOneAndOtherZeroReward>("set_tile_weight_one_and_other_zero");
  variants.Add<ReturnTileWeightsReward>("return_tile_weights");
  variants.Add<BitCounterReward>("bit_counter_reward");
  variants.Add<SetStashCounterFromUserReward>("set_stash_counter_from_user");
  variants.Add<ApplyRaidReward>("apply_raid_result");
  variants.Add<GenerateTilesReward>("generate_tiles");
  variants.Add<CompleteBossReward>("grab_boss_reward");
  variants.Add<ResetCurrentPathStatisticsReward>("reset_current_path_statistics");
  variants.Add<SetStoryLineStepReward>("set_story_line_step");
  variants.Add<CompleteCurrentStoryLineStepReward>("complete_current_story_line_step");
  variants.Add<ApplyTournamentReward>("apply_tournament");
  variants.Add<SetTimeOfDayReward>("set_time_of_day");
  variants.Add<SetWeatherReward>("set_weather");
  variants.Add<StartTimerReward>("start_timer");
  // This is the 104th position, so the next new kind goes below it and becomes the 105th.
  // Positions before it then stay as they are, and data compiled earlier keeps its meaning.
  variants.Add<RemoveTimerReward>("remove_timer");
}

}  // namespace Zendrik::Shared
