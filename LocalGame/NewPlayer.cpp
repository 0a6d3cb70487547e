#include "LocalGame/NewPlayer.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <random>
#include <ranges>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Randoms/RandomDescription.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/Tiles/RandomTileWeightReward.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::LocalGame {
namespace {

using namespace Shared;

// Without an entry, the dice never choose this kind of tile.
void AddWeight(TileWeightsData& weights, const TileDescription& tile) {
  if (weights.ContainsKey(tile.Id())) return;
  weights.Add(tile.Id()).UseInPoolWeight.SetValue(tile.UseInPoolWeight);
}

// By these weights, the dice choose where the player lands.
void AddTileWeights(IUser& user) {
  const Metadata& metadata = user.Metadata();
  DiceRollRandomSharedData& dice = user.CurrentPath().DiceRollRandom;
  for (const TileDescription& tile : metadata.Tiles) {
    if (tile.ChunkType == ChunkType::Start) continue;  // nobody lands on the start of a path
    AddWeight(dice.TileWeights, tile);

    // Some tiles turn into another tile when the player reaches them. That one is chosen by these weights.
    const auto addSubTiles = [&](const RandomTileWeightReward& draw) {
      if (!dice.SubTileWeights.ContainsKey(tile.Id())) dice.SubTileWeights.Add(tile.Id());
      TileWeightsData& weights = dice.SubTileWeights[tile.Id()];
      for (const std::string& id : draw.Tiles) AddWeight(weights, metadata.Tiles.Get(id));
    };
    ForEach<RandomTileWeightReward>(*tile.StandReward, addSubTiles);
    ForEach<RandomTileWeightReward>(*tile.PassReward, addSubTiles);
  }
}

// The seed depends on the id of the stream, not on its place in the configuration. So if another stream is added there,
// this one still gives the same numbers.
std::int64_t SeedOf(std::string_view streamId, std::uint64_t playerSeed) {
  std::vector<std::uint32_t> parts{static_cast<std::uint32_t>(playerSeed),
                                   static_cast<std::uint32_t>(playerSeed >> 32)};
  parts.insert(parts.end(), streamId.begin(), streamId.end());
  std::seed_seq sequence(parts.begin(), parts.end());
  return static_cast<std::int64_t>(std::mt19937_64(sequence)());
}

// For "new_player", this also gives the reward of "new_player_base".
void GiveRewardsOfActions(IUser& user, std::string_view name) {
  for (const ActionDescription& action : user.Metadata().Actions) {
    const std::string_view id = action.Id();
    if (!id.starts_with(name)) continue;
    const bool isSameOrContinued = id.size() == name.size() || id[name.size()] == '_';
    if (isSameOrContinued) action.Reward->Award(user);
  }
}

// For example, the counter "pvp_open" belongs to the feature "pvp".
std::vector<std::string_view> AllFeatures(const Metadata& metadata) {
  constexpr std::string_view ending = "_open";
  std::vector<std::string_view> features;
  for (const auto& counter : metadata.Counters) {
    const std::string_view id = counter.Id();
    if (id.ends_with(ending)) features.push_back(id.substr(0, id.size() - ending.size()));
  }
  return features;
}

struct StartPoint {
  bool IsPastTutorial = false;
  bool KeepsOthersClosed = false;  // features that aren't listed never open
  std::vector<std::string_view> OpenFeatures = {};
  const StoryLineStepDescription* Step = nullptr;  // the step of a story at which the player stands, if any
};

// NewPlayer.h lists all start points, such as "board+pvp".
StartPoint ReadStartPoint(const Metadata& metadata, std::string_view name) {
  if (name.empty()) return {};
  const std::vector<std::string_view> allFeatures = AllFeatures(metadata);
  if (name == "everything") return {.IsPastTutorial = true, .OpenFeatures = allFeatures};

  std::vector<std::string_view> words;
  for (const auto word : std::views::split(name, '+')) words.emplace_back(word.begin(), word.end());

  // In a name such as "raid_1+pvp", the first word is "board" or the id of a story step.
  const std::string_view place = words.front();
  const bool isBoard = place == "board";
  // At a step of the story, features that aren't listed open later, as usual. On the board, they never do.
  StartPoint point{.IsPastTutorial = true, .KeepsOthersClosed = isBoard};
  for (const StoryLineStepDescription& step : metadata.StoryLineSteps) {
    if (step.Id() != place) continue;
    point.IsPastTutorial = step.StoryLine != "tutorial";
    point.Step = &step;
  }

  // The other words are names of features. Each is taken out of `words`, so that only `place` should be left.
  for (const std::string_view feature : allFeatures) {
    const bool isListed = std::erase(words, feature) > 0;
    if (isListed) point.OpenFeatures.push_back(feature);
  }
  const bool isPlace = isBoard || point.Step;
  if (isPlace && words == std::vector{place}) return point;
  throw Framework::ArgumentError(fmt::format(
      "There is no start point \"{}\". There are \"everything\", the ids of story steps, and \"board\". The last two "
      "may be followed by any of +{}.",
      name, fmt::join(allFeatures, " +")));
}

// For each step, gives the player what they would have there in a normal game.
void PlayStoryUpTo(IUser& user, const StoryLineStepDescription& goal) {
  StoryLineData& line = user.StoryLines()[user.Metadata().StoryLines.Get(goal.StoryLine)];
  for (const StoryLineStepDescription& step : user.Metadata().StoryLineSteps) {
    if (step.StoryLine != goal.StoryLine) continue;
    line.SetStep(step);
    GiveRewardsOfActions(user, "start_at_" + step.Id());
    if (&step == &goal) return;
    line.CompleteStep();
  }
}

}  // namespace

// The player also gets what they would have won on the way to the start point.
void SetUpNewPlayer(IUser& user, std::uint64_t seed, std::int64_t now, std::string_view startPoint) {
  const Metadata& metadata = user.Metadata();
  const StartPoint point = ReadStartPoint(metadata, startPoint);  // "board+pvp" is on the board, with "pvp" open

  user.Time().CurrentTime.SetValue(now);
  for (const auto& [description, random] : user.Randoms()) random.SetSeed(SeedOf(description.Id(), seed));

  user.EquipmentCollection().Current.SetValue(&metadata.EquipmentCollection.Enum()[0]);
  user.Customization().SelectedGender.SetValue(&GenderDescription::Enum().Male);

  AddTileWeights(user);

  // Each feature can have such an action, for example "new_player_base". This only gives their rewards.
  GiveRewardsOfActions(user, "new_player");
  // New players first make their survivor, the character that they play. This ends with "equip_prison_set". Only the
  // start point "" lets them do so.
  const bool hasMadeSurvivor = !startPoint.empty();
  if (hasMadeSurvivor) GiveRewardsOfActions(user, "equip_prison_set");
  GiveRewardsOfActions(user, point.IsPastTutorial ? "start_past_tutorial" : "start_in_tutorial");
  user.GetCounter("features_shut").SetAmount(point.KeepsOthersClosed);

  // All features are opened first, because their first rewards may need another feature to be open.
  for (const std::string_view feature : point.OpenFeatures) {
    user.GetCounter(fmt::format("{}_open", feature)).SetAmount(1);
  }
  for (const std::string_view feature : point.OpenFeatures)
    GiveRewardsOfActions(user, fmt::format("start_with_{}", feature));

  // The action that puts the player on a path can't be made here, because it requires that they come from another one.
  // So its reward is given without the action.
  const PathDescription& firstPath = metadata.Paths.Enum()[0];
  metadata.Actions.Get(firstPath.StartAction).Reward->Award(user);
  user.Paths()[firstPath].IsOpened.SetValue(true);
  user.BiomesVisited().Add().SetValue(firstPath.Biome);  // the player isn't told that they arrived in a new land

  if (point.Step) PlayStoryUpTo(user, *point.Step);
}

void CheckStartPoint(const Metadata& metadata, std::string_view startPoint) {
  ReadStartPoint(metadata, startPoint);
}

std::string StartPointToPlayFrom(const Metadata& metadata, std::string_view startPoint) {
  CheckStartPoint(metadata, startPoint);  // first, so that an error names what the user has typed
  constexpr std::string_view board = "board";
  if (!startPoint.starts_with(board)) return std::string(startPoint);
  return fmt::format("main_1{}", startPoint.substr(board.size()));
}

bool IsFeatureOpen(IUser& user, std::string_view feature) {
  return user.GetCounter(fmt::format("{}_open", feature)).Amount() > 0;
}

}  // namespace Zendrik::LocalGame
