/*
 * Moves a player along the paths through rewards, and reports where they stand through
 * requirements and an amount. Setting a path clears the data of the old one before the new
 * description goes in; the other rewards then work on whichever path is current. The requirements
 * and the amount read the same user data, and their influences name what an answer depends on, so
 * that it can be checked again after a change.
 */
#include "Orvane.Local.Shared/Paths/PathProgress.h"

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/PathGenerator/Blackboard.h"
#include "Orvane.Local.Shared/PathGenerator/PathTemplateDescription.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// The blackboard holds what the path's rules have remembered about the tiles.
void SetPathReward::ResetPath(IUser& user) {
  // Found before Clear, because it is reached through the path that is still set here.
  Blackboard* blackboard = nullptr;
  const PathDescription* const path = user.CurrentPath().PathData.Value();
  if (path) {  // a new player is on no path yet
    const PathTemplateDescription& pathTemplate = user.Metadata().PathTemplates.Get(path->Template);
    blackboard = &user.GetBlackboard(pathTemplate.Blackboard);
  }

  user.CurrentPath().Clear();
  if (blackboard) blackboard->Clear();
}

AwardResult SetPathReward::Award(IUser& user) const {
  // Looked up first, so that an unknown id throws while the player's old path and tiles are still
  // untouched.
  const PathDescription& path = user.Metadata().Paths.Get(PathId);
  ResetPath(user);
  user.CurrentPath().SetPath(path);

  // The player has now been on this path, so this one and all before it are no longer marked as new.
  for (const auto& [description, progress] : user.Paths()) {
    progress.IsNew.SetValue(false);
    // Stops after the new path's own flag is set: choosing the second of three paths leaves the
    // third as it was.
    if (&description == &path) break;
  }
  return std::make_unique<Result>(path);
}

void SetPathReward::DeclareFields(Fields<SetPathReward> fields) {
  fields("path_id", &SetPathReward::PathId);
}

AwardResult CloseCurrentPathReward::Award(IUser& user) const {
  PathData& path = user.GetCurrentPath();
  path.IsOpened.SetValue(false);
  return std::make_unique<Result>(path.Description);
}

AwardResult IncreaseStageReward::Award(IUser& user) const {
  user.GetCurrentPath().NextStage();
  return Result::Instance();
}

AwardResult ResetCurrentPathStatisticsReward::Award(IUser& user) const {
  StageStatisticsData& statistics = user.CurrentPath().StageStatisticsData;
  // The snapshot must come before Reset, or the result would report an empty stage.
  auto result = std::make_unique<Result>(statistics.GetSnapshot());
  statistics.Reset();
  return result;
}

RequirementResult StageRequirement::Check(IUser& user) const {
  // A later stage meets it too: at stage 3, a requirement of 2 is met.
  if (user.GetCurrentPath().Stage.Value() >= Stage) return {};
  return std::make_unique<CheckLeft>(Stage);
}

void StageRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetCurrentPath());
}

void StageRequirement::DeclareFields(Fields<StageRequirement> fields) {
  fields("stage", &StageRequirement::Stage, 0);
}

RequirementResult PathOpenedRequirement::Check(IUser& user) const {
  const PathData& path = user.GetPath(Path);
  if (path.IsOpened.Value()) return {};
  return std::make_unique<CheckLeft>(path.Description);
}

void PathOpenedRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetPath(Path));
}

void PathOpenedRequirement::DeclareFields(Fields<PathOpenedRequirement> fields) {
  fields("path_group", &PathOpenedRequirement::Path);
}

std::int64_t PathIndexAmount::GetLong(IUser& user) const {
  return user.CurrentPath().Path().Index();
}

void PathIndexAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.CurrentPath().PathData);
}

}  // namespace Zendrik::Shared
