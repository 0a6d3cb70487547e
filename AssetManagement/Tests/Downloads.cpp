#include <gmock/gmock.h>

#include "AssetManagement/AssetManager.h"
#include "AssetManagement/AssetsDownloadContainer.h"
#include "AssetManagement/PreloadAssetsContainer.h"
#include "Engine/Tests/ContentTest.h"

namespace AssetManagement {
namespace {

using Framework::Awaiter;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct DownloadsTest : Engine::ContentTest {
  DownloadsTest()
      : ContentTest({{"Hud/Icon.json", R"({ "name": "Icon" })"},
                     {"Hud/Label.json", R"({ "name": "Label" })"},
                     {"Toast.json", R"({ "name": "Toast" })"},
                     {"start.json", R"({ "PreloadAssetsContainer": { "references": ["Toast"], "labels": ["Hud"] } })"},
                     {"empty.json", R"({ "PreloadAssetsContainer": {} })"}}) {}

  // The reports of a container, each under the name of its receiver.
  Progress<AssetsDownloadStatus> Receiver(const std::string& name) {
    return [this, name](const AssetsDownloadStatus& status) {
      Reports.push_back(name + " " + std::to_string(int(status.PercentProgress * 100)) + "% " +
                        std::to_string(int(status.Status)));
    };
  }
  std::vector<std::string> TakeReports() { return std::exchange(Reports, {}); }

  std::vector<std::string> Reports;
};

TEST_F(DownloadsTest, ThereIsContentOnceInitialised) {
  EXPECT_NO_THROW(AssetManager::Init().GetResult());
  const Engine::Assets none(Folder / "nowhere");
  EXPECT_THROW(AssetManager::Init().GetResult(), Framework::InvalidOperationError);
}

TEST_F(DownloadsTest, ADownloadIsSharedAndReported) {
  std::vector<std::shared_ptr<Engine::LoadOperation>> operations;
  AssetsDownloadContainer container({"Hud", "Board"}, [&](const std::vector<std::string>&) {
    return Engine::AnyLoadHandle(operations.emplace_back(std::make_shared<Engine::LoadOperation>()));
  });
  container.TrackProgress(Receiver("a"));
  container.TrackProgress(Receiver("b"));
  const Awaiter<AssetsDownloadResult> first = container.StartDownloadAsync(), joined = container.StartDownloadAsync();
  ASSERT_THAT(operations, testing::SizeIs(1));
  EXPECT_THAT(TakeReports(), ElementsAre("a 0% 2", "b 0% 2"));
  operations[0]->Percent = 0.5;
  Step();
  EXPECT_THAT(TakeReports(), ElementsAre("a 50% 2", "b 50% 2"));
  operations[0]->Succeed({}, nullptr);
  Step();
  EXPECT_THAT(TakeReports(), ElementsAre("a 100% 3", "b 100% 3"));
  EXPECT_TRUE(first.GetResult().IsSuccess() && joined.GetResult().IsSuccess());

  const Awaiter<AssetsDownloadResult> failing = container.StartDownloadAsync();
  operations[1]->Fail(std::make_exception_ptr(Framework::Error("The connection was lost.")));
  Step();
  EXPECT_FALSE(failing.GetResult().IsSuccess());
  EXPECT_THAT(TakeReports(), ElementsAre("a 0% 2", "b 0% 2", "a 0% 1", "b 0% 1"));
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("[Asset Manager] Error while download container with labels Hud,Board")));
}

TEST_F(DownloadsTest, ContentThatComesWithTheGameIsThere) {
  AssetsDownloadContainer container({"Hud"});
  container.TrackProgress(Receiver("a"));
  EXPECT_TRUE(container.StartDownloadAsync().GetResult().IsSuccess());
  EXPECT_THAT(Reports, ElementsAre("a 100% 3"));
}

TEST_F(DownloadsTest, TemplatesArePreloadedUntilTheyAreFlushed) {
  const auto load = [this](std::string_view key) {
    const auto handle = Application->Assets().Load<PreloadAssetsContainer>(key);
    Step();
    return handle.Result();
  };
  PreloadAssetsContainer& container = *load("start");
  std::vector<float> percents;
  container.TrackProgress([&](const LoadStatus& status) { percents.push_back(status.PercentProgress); });
  const Awaiter<> raising = container.Raise();
  EXPECT_THAT(percents, ElementsAre(0, 0.5));
  Step();
  EXPECT_TRUE(raising.IsCompleted());
  EXPECT_THAT(percents, ElementsAre(0, 0.5, 1));
  const auto isLoaded = [this](std::string_view key) {
    return Application->Assets().Load<Engine::Object>(key).IsDone();
  };
  EXPECT_TRUE(isLoaded("Toast") && isLoaded("Icon") && isLoaded("Label"));

  container.Flush();
  Step();
  EXPECT_FALSE(isLoaded("Toast"));
  EXPECT_TRUE(load("empty")->Raise().IsCompleted());
  EXPECT_THAT(Logged, IsEmpty());
}

}  // namespace
}  // namespace AssetManagement
