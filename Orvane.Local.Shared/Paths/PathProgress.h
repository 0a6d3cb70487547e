#pragma once

#include <string>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Paths/StageStatisticsData.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// The way from one boss to the next is a stage.
namespace Zendrik::Shared {

// The path gets its tiles from a GenerateTilesReward. This path and all before it are no longer marked as new.
struct SetPathReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const PathDescription& path) : Path(path) {}
    const PathDescription& Path;
  };

  std::string PathId;

  // Removes all tiles. If the player is on a path, its rules also forget what they have remembered about these tiles.
  static void ResetPath(IUser& user);
  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<SetPathReward> fields);
};

struct CloseCurrentPathReward : Framework::Singleton<CloseCurrentPathReward, Reward> {
  struct Result : IAwardResult {
    explicit Result(const PathDescription& path) : Path(path) {}
    const PathDescription& Path;
  };

  AwardResult Award(IUser& user) const override;
};

// Awarded when the player has beaten a boss.
struct IncreaseStageReward : Framework::Singleton<IncreaseStageReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

// Awarded at the end of a stage, when the player has been at the boss.
struct ResetCurrentPathStatisticsReward : Framework::Singleton<ResetCurrentPathStatisticsReward, Reward> {
  struct Result : IAwardResult {
    explicit Result(const StatisticSnapshot& snapshot) : Snapshot(snapshot) {}
    StatisticSnapshot Snapshot;  // what the player has done in the last stage
  };

  AwardResult Award(IUser& user) const override;
};

// Met if the player has reached this stage on the current path.
struct StageRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(int stage) : Stage(stage) {}
    int Stage;
  };

  int Stage = 0;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<StageRequirement> fields);
};

struct PathOpenedRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const PathDescription& path) : Path(path) {}
    const PathDescription& Path;
  };

  std::string Path;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<PathOpenedRequirement> fields);
};

// The index of the current path in the configuration: 0 for the first location.
struct PathIndexAmount : Framework::Singleton<PathIndexAmount, WholeAmount> {
  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
