// The client has to show whatever a configuration can hold, not only what the game's own does.
#include <filesystem>
#include <nlohmann/json.hpp>

#include "Orvane.Framework/Fields/JsonFieldReader.h"
#include "Orvane.Framework/Streams/GZip.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Serialization/ConfigurationSources.h"
#include "Orvane.Local.Shared/Serialization/JsonCompiler.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {
namespace {

using OtherRules = GameTest;

// The game's own configuration with the changes of OtherRules.json, before or after an update.
Framework::Bytes OtherConfiguration(bool isUpdated) {
  using namespace Shared::Serialization;
  const std::filesystem::path changesFile = "Zendrik.Scripts/Play/Tests/OtherRules.json";
  std::vector<ConfigurationSource> sources{{changesFile, Engine::ReadWholeFile(changesFile)}};
  for (const auto& file : std::filesystem::directory_iterator("Content/Configuration")) {
    if (file.path().extension() == ".json")
      sources.push_back({file.path().filename(), Engine::ReadWholeFile(file.path())});
  }
  auto whole = Framework::ParseJson(JoinSources(sources));
  const auto changes = whole["changes"], changesUntilUpdate = whole["changes_until_update"];
  whole.erase("changes");
  whole.erase("changes_until_update");
  whole.merge_patch(changes);
  if (!isUpdated) {
    whole.merge_patch(changesUntilUpdate);
    auto& backpacks = whole["equipment"]["equipment_backpack"]["intervals"];
    backpacks.push_back(backpacks.back());  // one more grade
  }
  return Framework::CompressGZip(CompileJson<Shared::Metadata>(whole.dump()));
}

TEST_F(OtherRules, ArePlayedWithEverythingOpenWhileUpdatesComeAndGo) {
  const Framework::Bytes old = OtherConfiguration(/*isUpdated=*/false);
  const Framework::Bytes updated = OtherConfiguration(/*isUpdated=*/true);
  StartAt = "everything";
  ReplaceServer(old);
  Player.ExpectsErrors = true;
  Start();
  Quit();
  // Raiders damage only what is built.
  for (const std::string& id : ServerUser().GetBuilder("BUILDER_BASE_1").Description.Buildings) {
    Shared::BuildingData& building = ServerUser().GetBuilding(id);
    building.GradeIndex.SetValue(building.Description.TotalGrades() - 1);
  }
  // The player has come further than the update allows.
  Shared::EquipmentData& backpack = ServerUser().GetEquipment("equipment_backpack");
  backpack.GradeIndex.SetValue(backpack.Description.TotalGrades() - 1);
  for (const char* id : {"afk_rewards_level", "daily_reward", "daily_reward_week_index"})
    ServerUser().GetCounter(id).SetAmount(100);  // stores the limit
  Play.Services.Room.PlayerOf("player1").Store();

  bool isUpdated = true;
  ReplaceServer(updated);
  Bot bot(*this, {.OnLeave = [&] {
    isUpdated = !isUpdated;
    ReplaceServer(isUpdated ? updated : old);
  }});
  constexpr int rolls = 250;
  bot.Play(rolls);
  EXPECT_GE(ServerUser().GetCounter("rolls_made").Amount(), rolls) << "an update has lost some";
  EXPECT_GT(ServerUser().GetCounter("min_tournament_second_cup").Amount(), 0) << "it never paid";
  // What is new has no look, and an update may cut off web requests.
  EXPECT_THAT(Player.Errors,
              testing::Each(testing::ContainsRegex("There is no asset|http://|the shop does not answer")));
}

}  // namespace
}  // namespace Zendrik::Game
