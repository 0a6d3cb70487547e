#include "AssetManagement/AssetLoader.h"

#include <gmock/gmock.h>

#include "AssetManagement/SceneLoader.h"
#include "Engine/Classes/FieldTypes.h"
#include "Engine/Content/DataAsset.h"
#include "Engine/Tests/ContentTest.h"

namespace AssetManagement {
namespace {

using Framework::Awaiter;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

struct Card : Engine::DataAsset {
  int Size = 0;
  static void DeclareFields(Framework::Fields<Card> fields) { fields("Size", &Card::Size); }
};
struct Dealer : Engine::Component {};
const Engine::Register<Card, Dealer> classes;

// A loader's holder whose waits note what they were given.
struct AssetLoaderTest : Engine::ContentTest {
  AssetLoaderTest()
      : ContentTest({{"ace.json", R"({ "Card": { "Size": 11 } })"},
                     {"king.json", R"({ "Card": { "Size": 4 } })"},
                     {"torn.json", R"({ "Card": )"},
                     {"Table.json", R"({ "Dealer": {} })"},
                     {"Chair.json", R"({ "name": "Chair" })"},
                     {"Hall.json", R"([{ "template": "Table" }])"}}) {}

  std::vector<std::string> Noted;

  Awaiter<> Note(std::string who, Awaiter<Card*> load) {
    try {
      Card* const card = co_await std::move(load);
      Noted.push_back(who + (card ? " has " + std::to_string(card->Size) : " has none"));
    } catch (const Framework::InvalidOperationError&) {
      Noted.push_back(who + " failed");
    }
  }
  std::vector<std::string> TakeNoted() { return std::exchange(Noted, {}); }
};

TEST_F(AssetLoaderTest, OneLoadServesAllWhoAsk) {
  AssetLoader<Card> loader;
  std::vector<float> percents;
  const Awaiter<> first =
      Note("first",
           loader.LoadAssetAsync("ace", [&](const LoadStatus& status) { percents.push_back(status.PercentProgress); }));
  const Awaiter<> second = Note("second", loader.LoadAssetAsync("ace"));
  const Awaiter<> missing = Note("missing", loader.LoadAssetAsync("joker"));
  EXPECT_THAT(TakeNoted(), ElementsAre("missing has none"));
  EXPECT_EQ(loader.LoadAssetAsync("").GetResult(), nullptr) << "and says nothing";
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("joker")));
  EXPECT_EQ(loader.GetAsset("ace"), nullptr);
  EXPECT_EQ(loader.TryGetAsset("ace"), std::nullopt);
  EXPECT_THROW(loader.GetAsset("king"), Framework::KeyNotFoundError);
  Step();
  EXPECT_THAT(TakeNoted(), UnorderedElementsAre("first has 11", "second has 11"));
  EXPECT_THAT(percents, ElementsAre(0)) << "the end is not reported";
  EXPECT_EQ(loader.TryGetAsset("ace"), loader.GetAsset("ace"));
  EXPECT_EQ(loader.TryGetAsset("joker"), nullptr) << "a failed load is over";

  const Awaiter<> again = Note("again", loader.LoadAssetAsync("ace", [](const LoadStatus&) { FAIL(); }));
  EXPECT_THAT(TakeNoted(), ElementsAre("again has 11")) << "what is there comes at once";
}

TEST_F(AssetLoaderTest, AReleasedKeyIsLoadedAnew) {
  AssetLoader<Card> loader;
  const Awaiter<> waiting = Note("first", loader.LoadAssetAsync("ace"));
  const Awaiter<> watching = Note("second", loader.LoadAssetAsync("ace", [](const LoadStatus&) {}));
  loader.Release("ace");
  loader.Release("ace");
  EXPECT_THAT(TakeNoted(), ElementsAre("first failed"));
  const Awaiter<> anew = Note("third", loader.LoadAssetAsync("ace"));
  Step();
  EXPECT_THAT(TakeNoted(), UnorderedElementsAre("second failed", "third has 11"));

  const Engine::Ref<Card> ace = loader.GetAsset("ace");
  Engine::Object& table = AddObject("table");
  loader.Bind("ace", table);
  Destroy(table);
  Step();
  EXPECT_FALSE(ace) << "it went with the table";
}

TEST_F(AssetLoaderTest, AFailedLoadIsTriedAgainOnceReleased) {
  AssetLoader<Card> loader;
  const Awaiter<> torn = Note("torn", loader.LoadAssetAsync("torn"));
  Step();
  Write("torn.json", R"({ "Card": { "Size": 7 } })");
  const Awaiter<> still = Note("still", loader.LoadAssetAsync("torn"));
  loader.Release("torn");
  const Awaiter<> mended = Note("mended", loader.LoadAssetAsync("torn"));
  Step();
  EXPECT_THAT(TakeNoted(), ElementsAre("torn has none", "still has none", "mended has 7"));
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("torn.json: parse error")));
}

TEST_F(AssetLoaderTest, WaitsEndWithTheLoader) {
  auto loader = std::make_unique<AssetLoader<Card>>();
  const Awaiter<> disposed = Note("disposed", loader->LoadAssetAsync("ace"));
  loader->Dispose();
  EXPECT_THAT(TakeNoted(), ElementsAre("disposed has none"));

  const Awaiter<> loaded = Note("loaded", loader->LoadAssetAsync("ace"));
  Step();
  EXPECT_THAT(TakeNoted(), ElementsAre("loaded has 11")) << "a disposed loader still loads";
  const Engine::Ref<Card> ace = loader->GetAsset("ace");
  const Awaiter<> left = Note("left", loader->LoadAssetAsync("king"));
  Engine::Object& table = AddObject("table");
  loader->Bind("ace", table);
  loader.reset();
  Destroy(table);
  Step();
  EXPECT_TRUE(left.IsAbandoned());
  EXPECT_THAT(Noted, IsEmpty());
  EXPECT_FALSE(ace);
}

TEST_F(AssetLoaderTest, AComponentIsLoadedWithItsTemplate) {
  AssetLoader<Dealer> loader;
  const Awaiter<Dealer*> table = loader.LoadAssetAsync("Table"), empty = loader.LoadAssetAsync("Chair");
  Step();
  EXPECT_EQ(table.GetResult()->Owner().Name(), "Table");
  EXPECT_EQ(empty.GetResult(), nullptr);
  EXPECT_THAT(Logged, ElementsAre("Chair (Object) is no Dealer."));
}

TEST_F(AssetLoaderTest, ScenesTellTheirProgressToTheEnd) {
  std::vector<float> percents;
  const auto progress = [&](const LoadStatus& status) { percents.push_back(status.PercentProgress); };
  const Awaiter<Engine::Scene*> opening = SceneLoader::LoadAsync("Hall", {}, progress);
  const Awaiter<Engine::Scene*> missing = SceneLoader::LoadAsync("Cellar");
  Step();
  EXPECT_THAT(percents, ElementsAre(0, 1));
  EXPECT_THROW(missing.GetResult(), Framework::Error);
  Engine::Scene* const hall = opening.GetResult();
  EXPECT_THAT(hall->Roots(), testing::SizeIs(1));

  const Engine::Ref<Engine::Scene> open = hall;
  const Awaiter<> closing = SceneLoader::ReleaseAsync(*hall, progress);
  EXPECT_FALSE(closing.IsCompleted());
  Step();
  EXPECT_TRUE(closing.IsCompleted());
  EXPECT_THAT(percents, ElementsAre(0, 1, 1));
  EXPECT_FALSE(open);
}

}  // namespace
}  // namespace AssetManagement
