#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"
#include "Orvane.Local.Shared/Albums/CollectionRewards.h"
#include "Orvane.Local.Shared/Base/BaseRewards.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Customization/CustomizationRewards.h"
#include "Orvane.Local.Shared/Equipment/EquipmentRewards.h"
#include "Orvane.Local.Shared/LiveEvents/EventRewards.h"
#include "Orvane.Local.Shared/Purchases/ProductRewards.h"
#include "Orvane.Local.Shared/Quests/QuestRewards.h"
#include "Orvane.Local.Shared/Randoms/RandomRewards.h"
#include "Orvane.Local.Shared/Rewards/CompleteTutorialReward.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"
#include "Orvane.Local.Shared/Stashes/StashRewards.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineRewards.h"
#include "Orvane.Local.Shared/Time/StoredTimers.h"

namespace Zendrik::Shared {

// The file stores the position in this list, so a new kind goes to the end.
void Reward::DeclareVariants(Variants<RewardPointer> variants) {
  variants.Add<CompositeReward>("composite");
  variants.Add<MiniEventReward>("mini_event_prolong");
  variants.Add<CounterReward>("counter");
  variants.Add<CounterSetReward>("counter_set");
  variants.Add<EmptyReward>("empty");
  variants.Add<ProbabilityReward>("probability");
  variants.Add<RandomWeightReward>("weight");
  variants.Add<RandomAmountWeightReward>("amount_weight");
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
  variants.Add<RequirementReward>("requirement");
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
  variants.Add<ClaimStashReward>("claim_stash_reward");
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
  variants.Add<RepeatedReward>("repeated_reward");
  variants.Add<SyncStashCountersReward>("sync_stash_counters");
  variants.Add<LimitedCounterReward>("limited_counter_reward");
  variants.Add<CompleteTutorialReward>("complete_tutorial");
  variants.Add<CollectionNpcsAllReward>("collection_npcs_all");
  variants.Add<CollectionItemsPackReward>("collection_items_pack");
  variants.Add<SelectorReward>("selector_reward");
  variants.Add<ResetRecoveryCounterTsReward>("reset_recovery_ts");
  variants.Add<BitCounterReward>("bit_counter_reward");
  variants.Add<SetStashCounterFromUserReward>("set_stash_counter_from_user");
  variants.Add<SetStoryLineStepReward>("set_story_line_step");
  variants.Add<CompleteCurrentStoryLineStepReward>("complete_current_story_line_step");
  variants.Add<StartTimerReward>("start_timer");
  variants.Add<RemoveTimerReward>("remove_timer");
}

}  // namespace Zendrik::Shared
