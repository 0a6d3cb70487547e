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

void AddWeight(TileWeightsData& weights, const TileDescription& tile) {
  if (!weights.ContainsKey(tile.Id())) weights.Add(tile.Id()).UseInPoolWeight.SetValue(tile.UseInPoolWeight);
}

void AddTileWeights(IUser& user) {
  DiceRollRandomSharedData& dice = user.CurrentPath().DiceRollRandom;
  for (const TileDescription& tile : user.Metadata().Tiles) {
    if (tile.ChunkType == ChunkType::Start) continue;
    AddWeight(dice.TileWeights, tile);

    const auto addSubTiles = [&](const RandomTileWeightReward& draw) {
      if (!dice.SubTileWeights.ContainsKey(tile.Id())) dice.SubTileWeights.Add(tile.Id());
      for (const std::string& id : draw.Tiles) AddWeight(dice.SubTileWeights[tile.Id()], user.Metadata().Tiles.Get(id));
    };
    ForEach<RandomTileWeightReward>(*tile.StandReward, addSubTiles);
    ForEach<RandomTileWeightReward>(*tile.PassReward, addSubTiles);
  }
}

// By its id, so that a stream more in the configuration leaves the others as they were.
std::int64_t SeedOf(std::string_view stream, std::uint64_t seed) {
  std::vector<std::uint32_t> parts{static_cast<std::uint32_t>(seed), static_cast<std::uint32_t>(seed >> 32)};
  parts.insert(parts.end(), stream.begin(), stream.end());
  std::seed_seq sequence(parts.begin(), parts.end());
  return static_cast<std::int64_t>(std::mt19937_64(sequence)());
}

// That of the name, and those whose ids go on after it with "_".
void AwardAll(IUser& user, std::string_view name) {
  for (const ActionDescription& action : user.Metadata().Actions) {
    const std::string_view id = action.Id();
    if (id.starts_with(name) && (id.size() == name.size() || id[name.size()] == '_')) action.Reward->Award(user);
  }
}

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
  bool IsPastTutorial = false, ShutsTheRest = false;
  std::vector<std::string_view> Features = {};
  const StoryLineStepDescription* Step = nullptr;
};

StartPoint ReadStartPoint(const Metadata& metadata, std::string_view name) {
  if (name.empty()) return {};
  const std::vector<std::string_view> all = AllFeatures(metadata);
  if (name == "everything") return {.IsPastTutorial = true, .Features = all};

  std::vector<std::string_view> words;
  for (const auto word : std::views::split(name, '+')) words.emplace_back(word.begin(), word.end());
  const std::string_view first = words.front();
  StartPoint point{.IsPastTutorial = true, .ShutsTheRest = first == "board"};
  for (const StoryLineStepDescription& step : metadata.StoryLineSteps) {
    if (step.Id() != first) continue;
    point.IsPastTutorial = step.StoryLine != "tutorial";
    point.Step = &step;
  }
  for (const std::string_view feature : all) {
    if (std::erase(words, feature) > 0) point.Features.push_back(feature);
  }
  if ((point.ShutsTheRest || point.Step) && words == std::vector{first}) return point;
  throw Framework::ArgumentError(fmt::format(
      "There is no start point \"{}\". There are \"everything\", the ids of story steps, and \"board\". The last two "
      "may be followed by any of +{}.",
      name, fmt::join(all, " +")));
}

void PlayStoryUpTo(IUser& user, const StoryLineStepDescription& goal) {
  StoryLineData& line = user.StoryLines()[user.Metadata().StoryLines.Get(goal.StoryLine)];
  for (const StoryLineStepDescription& step : user.Metadata().StoryLineSteps) {
    if (step.StoryLine != goal.StoryLine) continue;
    line.SetStep(step);
    AwardAll(user, "start_at_" + step.Id());
    if (&step == &goal) return;
    line.CompleteStep();
  }
}

}  // namespace

void SetUpNewPlayer(IUser& user, std::uint64_t seed, std::int64_t now, std::string_view startPoint) {
  const Metadata& metadata = user.Metadata();
  const StartPoint point = ReadStartPoint(metadata, startPoint);
  user.Time().CurrentTime.SetValue(now);
  for (const auto& [description, random] : user.Randoms()) random.SetSeed(SeedOf(description.Id(), seed));

  user.EquipmentCollection().Current.SetValue(&metadata.EquipmentCollection.Enum()[0]);
  user.Customization().SelectedGender.SetValue(&GenderDescription::Enum().Male);

  AddTileWeights(user);
  AwardAll(user, "new_player");
  if (!startPoint.empty()) AwardAll(user, "equip_prison_set");
  AwardAll(user, point.IsPastTutorial ? "start_past_tutorial" : "start_in_tutorial");
  user.GetCounter("features_shut").SetAmount(point.ShutsTheRest);
  // All are open before the first is given its means, which may belong to another.
  for (const std::string_view feature : point.Features) user.GetCounter(fmt::format("{}_open", feature)).SetAmount(1);
  for (const std::string_view feature : point.Features) AwardAll(user, fmt::format("start_with_{}", feature));

  // Without the action's requirement, which is for a player who is on a path already.
  const PathDescription& firstPath = metadata.Paths.Enum()[0];
  metadata.Actions.Get(firstPath.StartAction).Reward->Award(user);
  user.Paths()[firstPath].IsOpened.SetValue(true);
  // No land that they could arrive in.
  user.BiomesVisited().Add().SetValue(firstPath.Biome);
  if (point.Step) PlayStoryUpTo(user, *point.Step);
}

void CheckStartPoint(const Metadata& metadata, std::string_view startPoint) {
  ReadStartPoint(metadata, startPoint);
}

std::string StartPointToPlayFrom(const Metadata& metadata, std::string_view startPoint) {
  CheckStartPoint(metadata, startPoint);
  constexpr std::string_view board = "board";
  const bool isBoard = startPoint.starts_with(board);
  return fmt::format("{}{}", isBoard ? "main_1" : "", startPoint.substr(isBoard ? board.size() : 0));
}

bool IsFeatureOpen(IUser& user, std::string_view feature) {
  return user.GetCounter(fmt::format("{}_open", feature)).Amount() > 0;
}

}  // namespace Zendrik::LocalGame
