// The build checks the configuration; this checks that it would say what is wrong.
#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Serialization/ConfigurationIds.h"
#include "Orvane.Local.Shared/Serialization/JsonCompiler.h"

namespace Zendrik::LocalGame {
namespace {

using namespace Shared::Serialization;
using testing::AllOf;
using testing::HasSubstr;

TEST(Ids, ThatLeadNowhereAreToldWithTheirPlaces) {
  std::vector<ConfigurationSource> sources;
  for (const auto& file : std::filesystem::directory_iterator("Content/Configuration")) {
    if (file.path().extension() != ".json") continue;
    std::ifstream input(file.path());
    sources.push_back({file.path().filename(), std::string(std::istreambuf_iterator<char>(input), {})});
  }

  // One of each way to write them: in a piece, in a short form, as a key, and in a list.
  const auto misspell = [&](std::string_view file, std::string_view id, std::string_view wrong) {
    std::string& json = std::ranges::find(sources, file, &ConfigurationSource::Name)->Json;
    json.replace(json.find(id), id.size(), wrong);
  };
  misspell("Friends.json", R"("friend_gift": {"requirement": "$never", "reward": [{"counter": ["energy")",
           R"("friend_gift": {"requirement": "$never", "reward": [{"counter": ["enregy")");
  misspell("Mining.json", R"("recovery_ms": "auto_mining_timer")", R"("recovery_ms": "auto_mining_time")");
  misspell("Store.json", R"("banners": ["builder_bundle")", R"("banners": ["bilder_bundle")");
  try {
    CheckIds(sources, CompileJson<Shared::Metadata>(JoinSources(sources)));
    ADD_FAILURE() << "They were let through.";
  } catch (const Framework::FormatError& error) {
    EXPECT_THAT(error.what(),
                AllOf(HasSubstr("Friends.json: actions/friend_gift/reward/"), HasSubstr("\"enregy\""),
                      HasSubstr("Mining.json: counters/current_mining_amount/"), HasSubstr("\"auto_mining_time\""),
                      HasSubstr("Store.json: stores/default/banners/0: \"bilder_bundle\"")));
    EXPECT_EQ(std::ranges::count(std::string_view(error.what()), '\n'), 2);
  }
}

}  // namespace
}  // namespace Zendrik::LocalGame
