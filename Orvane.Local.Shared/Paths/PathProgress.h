#pragma once

#include <string>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Paths/StageStatisticsData.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// Going from path to path, and from stage to stage on each.
namespace Zendrik::Shared {

// Leaves the player on an empty board, until tiles are generated. The new path and those before it are new no more.
struct SetPathReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const PathDescription& path) : Path(path) {}
    const PathDescription& Path;
  };

  std::string PathId;

  // Clears the board, and the blackboard of the path that the player is on, if any.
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

struct IncreaseStageReward : Framework::Singleton<IncreaseStageReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

struct ResetCurrentPathStatisticsReward : Framework::Singleton<ResetCurrentPathStatisticsReward, Reward> {
  struct Result : IAwardResult {
    explicit Result(const StatisticSnapshot& snapshot) : Snapshot(snapshot) {}
    StatisticSnapshot Snapshot;  // of the stage that has ended
  };

  AwardResult Award(IUser& user) const override;
};

// The current path has reached the stage.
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

// The place of the current path in its collection.
struct PathIndexAmount : Framework::Singleton<PathIndexAmount, WholeAmount> {
  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
