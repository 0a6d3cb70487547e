/*
 * Lists the kinds of requirement that a configuration can use, each as a pair of a text id and a
 * class. The order of the calls sets each kind's position. The headers of all these features are
 * included here, so that Requirement.h needn't know any of them.
 */
#include "Orvane.Local.Shared/Albums/CollectionRequirements.h"
#include "Orvane.Local.Shared/Base/BaseRequirements.h"
#include "Orvane.Local.Shared/Bosses/BossRequirements.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardRewards.h"
#include "Orvane.Local.Shared/Customization/CustomizationRequirements.h"
#include "Orvane.Local.Shared/Equipment/EquipmentRequirements.h"
#include "Orvane.Local.Shared/LiveEvents/EventRequirements.h"
#include "Orvane.Local.Shared/Paths/EnvironmentRewards.h"
#include "Orvane.Local.Shared/Paths/Forks.h"
#include "Orvane.Local.Shared/Paths/PathProgress.h"
#include "Orvane.Local.Shared/Purchases/ProductRequirements.h"
#include "Orvane.Local.Shared/Pvp/PvpRequirements.h"
#include "Orvane.Local.Shared/Quests/QuestRequirements.h"
#include "Orvane.Local.Shared/Raids/HasRaidResultRequirement.h"
#include "Orvane.Local.Shared/Requirements/AmountRequirements.h"
#include "Orvane.Local.Shared/Requirements/LogicRequirements.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Schedules/ScheduleRequirement.h"
#include "Orvane.Local.Shared/Stashes/StashRequirement.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineRequirements.h"
#include "Orvane.Local.Shared/Tiles/TileWeightRewards.h"
#include "Orvane.Local.Shared/Time/StoredTimers.h"
#include "Orvane.Local.Shared/Tournaments/TournamentRequirements.h"

namespace Zendrik::Shared {

// The compiled configuration stores the position in this list, so a new kind goes to the end.
void Requirement::DeclareVariants(Variants<RequirementPointer> variants) {
  // In {"amount": ["greater", "supply", 1000]}, the id selects this class, and the list gives its
  // fields in the order of AmountRequirement::DeclareFields: operation, first, second.
  variants.Add<AmountRequirement>("amount");
  variants.Add<RangeRequirement>("range");
  // These two are singletons without fields. The & operator for requirements recognises them by
  // comparing pointers, so it depends on there being one instance of each.
  variants.Add<TrueRequirement>("true");
  variants.Add<FalseRequirement>("false");
  // These three contain other requirements, so conditions can be nested. With an empty list, "and"
  // is met, because no part fails, but "or" isn't, because no part is met.
  variants.Add<NotRequirement>("not");
  variants.Add<AndRequirement>("and");
  variants.Add<OrRequirement>("or");
  variants.Add<HasPathDirectionRequirement>("has_path_direction");
  variants.Add<PathOpenedRequirement>("path_opened");
  variants.Add<CollectionItemRequirement>("collection_item");
  variants.Add<CollectionRewardClaimedRequirement>("collection_claimed");
  variants.Add<QuestActiveRequirement>("quest_active");
  variants.Add<QuestCompleteRequirement>("quest_complete");
  variants.Add<BuilderCompleteRequirement>("builder_complete");
  variants.Add<CurrentBuilderFirstVisitRequirement>("current_builder_first_visit");
  variants.Add<BuilderDamagedRequirement>("builder_damaged");
  variants.Add<BuilderFullDamagedRequirement>("builder_full_damaged");
  variants.Add<BuildingGradeRequirement>("building_grade");
  variants.Add<BuildingFinalGradeRequirement>("building_final_grade");
  variants.Add<EquipmentFinalGradeRequirement>("equipment_final_grade");
  variants.Add<EquipmentCollectionRewardIsClaimedRequirement>("equipment_reward_is_claimed");
  variants.Add<CurrentEquipmentCollectionCompletedRequirement>("equipment_collection_completed");
  variants.Add<EquipmentGradeRequirement>("equipment_grade");
  variants.Add<SkinExistRequirement>("skin_exist");
  variants.Add<IsMaleRequirement>("is_male");
  variants.Add<EventActiveRequirement>("event_active");
  variants.Add<AnyEventActiveRequirement>("any_event_active");
  variants.Add<SkinIsNotEmptyRequirement>("skin_is_not_empty");
  variants.Add<ProductWaitingActionRequirement>("product_waiting_action");
  variants.Add<ScheduleRequirement>("schedule");
  variants.Add<TutorialCompleteRequirement>("tutorial_complete");
  variants.Add<IsZeroTileWeightsRequirement>("is_zero_tile_weights");
  variants.Add<IsZeroSubTileWeightsRequirement>("is_zero_sub_tile_weights");
  // Has no fields either: it is met while the amount "step" is less than 1, so 0 steps are met and
  // 1 step isn't.
  variants.Add<StandRequirement>("stand");
  // Positions count from the top, so a line can't be removed or moved without changing those after
  // it. Without "stand", the 34th kind, this one would move from 35th to 34th, and compiled data
  // would select the wrong classes.
  variants.Add<AnyTournamentActiveRequirement>("any_tournament_active");
  variants.Add<TournamentFinishedRequirement>("tournament_finished");
  // The id needn't match the name of the class, as here. Configurations contain the id, so
  // renaming the class leaves them valid, but changing the id doesn't.
  variants.Add<ChanceCardActivityRequirement>("chance_activity");
  variants.Add<StageRequirement>("stage");
  // Shares a header with "amount" and "range", but stays down here, because grouping it with them
  // would shift the kinds in between.
  variants.Add<BitAmountRequirement>("bit_amount");
  variants.Add<PvpScheduledRequirement>("pvp_scheduled");
  variants.Add<ReplaceTileToPvpRequirement>("replace_tile_to_pvp");
  variants.Add<StashRequirement>("stash_requirement");
  variants.Add<HasRaidResultRequirement>("has_raid_result");
  variants.Add<BossActivityRequirement>("boss_activity");
  variants.Add<BossKilledRequirement>("boss_killed");
  variants.Add<StoryLineStepActiveRequirement>("story_line_active");
  variants.Add<StoryLineStepCompletedRequirement>("story_line_completed");
  variants.Add<CurrentTimeOfDayRequirement>("current_time_of_day");
  variants.Add<TimerEndRequirement>("timer_end");
  variants.Add<TimerStartedRequirement>("timer_started");
}

}  // namespace Zendrik::Shared
