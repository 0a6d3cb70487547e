/*
 * Tests run a LoadModel and its controller against content that holds one text, song. Load hands
 * out a unit by reference, Read turns the wait for it into a coroutine, Step lets pending loads
 * finish, and Unload gives the unit back. The controller has to be active when Load is called, so
 * the fixture activates it in its constructor.
 */
#include "AssetManagement/LoadModel.h"

#include <gmock/gmock.h>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Content/TextAsset.h"
#include "Engine/Tests/ContentTest.h"

namespace AssetManagement {
namespace {

using Engine::TextAsset;
using Framework::Awaiter;
using testing::ElementsAre;
using testing::HasSubstr;

struct LoadModelTest : Engine::ContentTest {
  LoadModelTest() : ContentTest({{"song.txt", "la la"}}) { Controller.Activate(); }

  // The unit is held by reference across the co_await; unloading it meanwhile leaves the Awaiter
  // abandoned instead of completed.
  static Awaiter<std::string> Read(const LoadUnitModel<TextAsset>& unit) {
    co_await unit;
    co_return unit.Result() ? unit.Result()->Bytes : "nothing";
  }

  LoadModel Model;
  // Declared after Model, which it refers to, and so destroyed before it.
  LoadModelController Controller{Model};
};

TEST_F(LoadModelTest, EachUnitHoldsItsAsset) {
  LoadUnitModel<TextAsset>& first = Model.Load<TextAsset>("song");
  LoadUnitModel<TextAsset>& second = Model.Load<TextAsset>("song");
  const Awaiter<std::string> reading = Read(first);
  EXPECT_FALSE(reading.IsCompleted());
  EXPECT_EQ(first.Result(), nullptr);
  Step();
  EXPECT_EQ(reading.GetResult(), "la la");
  LoadUnitModel<TextAsset>& third = Model.Load<TextAsset>("song");
  EXPECT_TRUE(third.IsCompleted()) << "what is there is loaded within the call";

  // This Ref does not keep the asset: it turns false once the last of the three units is unloaded.
  const Engine::Ref<TextAsset> song = second.Result();
  Model.Unload(&first);
  EXPECT_THROW(Model.Unload(&first), Framework::KeyNotFoundError);
  Model.Unload(nullptr);
  Step();
  EXPECT_TRUE(song);
  Model.Unload(&second);
  Model.Unload(&third);
  Step();
  EXPECT_FALSE(song);
}

TEST_F(LoadModelTest, AFailedLoadCompletesWithNothing) {
  // No Step is needed here: a missing asset has completed its unit before GetResult is called.
  EXPECT_EQ(Read(Model.Load<TextAsset>("poem")).GetResult(), "nothing");
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("There is no asset"), "[client_error] Object poem load not Succeeded",
                                  "[client_error] Loaded null object for key is poem"));
}

TEST_F(LoadModelTest, UnloadingEndsTheWaitsForAUnit) {
  LoadUnitModel<TextAsset>& unloaded = Model.Load<TextAsset>("song");
  const Awaiter<std::string> waiting = Read(unloaded);
  std::string gone;
  const Framework::Listener listener(Model.Unloading, [&](AnyLoadUnitModel& unit) { gone = unit.Key(); });
  Model.Unload(&unloaded);
  EXPECT_EQ(gone, "song");
  EXPECT_TRUE(waiting.IsAbandoned());

  // A unit loaded while the controller is inactive is not picked up when it activates later.
  Controller.Deactivate();
  LoadUnitModel<TextAsset>& unheard = Model.Load<TextAsset>("song");
  Controller.Activate();
  Step();
  EXPECT_FALSE(unheard.IsCompleted()) << "nobody was there to load it";
  Model.Unload(&unheard);

  auto model = std::make_unique<LoadModel>();
  LoadModelController controller(*model);
  controller.Activate();
  const Awaiter<std::string> left = Read(model->Load<TextAsset>("song"));
  model.reset();
  Step();
  EXPECT_TRUE(left.IsAbandoned());
}

}  // namespace
}  // namespace AssetManagement
