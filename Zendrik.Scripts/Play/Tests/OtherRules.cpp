// The client has to show whatever a configuration can hold, not only what the game's own does.
#include <filesystem>
#include <nlohmann/json.hpp>

#include "Orvane.Framework/Fields/JsonFieldReader.h"
#include "Orvane.Framework/Streams/GZip.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Serialization/ConfigurationSources.h"
#include "Orvane.Local.Shared/Serialization/JsonCompiler.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {
namespace {

using OtherRules = GameTest;

// The game's own configuration with the changes of OtherRules.json.
Framework::Bytes OtherConfiguration() {
  using namespace Shared::Serialization;
  const std::filesystem::path changesFile = "Zendrik.Scripts/Play/Tests/OtherRules.json";
  std::vector<ConfigurationSource> sources{{changesFile, Engine::ReadWholeFile(changesFile)}};
  for (const auto& file : std::filesystem::directory_iterator("Content/Configuration")) {
    if (file.path().extension() == ".json")
      sources.push_back({file.path().filename(), Engine::ReadWholeFile(file.path())});
  }
  auto whole = Framework::ParseJson(JoinSources(sources));
  const auto changes = whole["changes"];
  whole.erase("changes");
  whole.merge_patch(changes);
  return Framework::CompressGZip(CompileJson<Shared::Metadata>(whole.dump()));
}

TEST_F(OtherRules, ArePlayedWithEverythingOpenAndNothingFails) {
  StartAt = "everything";
  ReplaceServer(OtherConfiguration());
  Player.ExpectsErrors = true;
  Start();
  Quit();
  // Raiders damage only what is built.
  for (const std::string& id : ServerUser().GetBuilder("BUILDER_BASE_1").Description.Buildings) {
    Shared::BuildingData& building = ServerUser().GetBuilding(id);
    building.GradeIndex.SetValue(building.Description.TotalGrades() - 1);
  }

  Bot bot(*this, {});
  bot.Play(300);
  EXPECT_THAT(Player.Errors, testing::Each(testing::HasSubstr("There is no asset")));  // of what is new
}

}  // namespace
}  // namespace Zendrik::Game
