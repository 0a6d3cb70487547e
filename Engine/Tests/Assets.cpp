/*
 * Tests how assets and scenes are loaded, shared and let go, using small content files that the
 * fixture provides. A load is asked for by key and completes in the next Step, after which its
 * handle gives the result or the error. A Ref watches an asset without keeping it alive and turns
 * empty when the asset is gone. As unused assets go during a frame, a Step comes between a release
 * and that check.
 */
#include "Engine/Content/Assets.h"

#include <gmock/gmock.h>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Content/AssetReference.h"
#include "Engine/Content/TextAsset.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Tests/ContentTest.h"
#include "Orvane.Tools/Awaiting/AwaitModelTask.h"

namespace Engine {
namespace {

using Framework::Awaiter;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

// Part points at another asset, which is loaded along with this one, while Popup gives the key of
// an object.
struct Look : DataAsset {
  int Size = 0;
  Ref<Look> Part;
  AssetReference<Object> Popup;

  Awaiter<int> Measure() {
    for (int i = 0; i < 3; ++i) co_await NextFrame();
    co_return Size;
  }
  static void DeclareFields(Framework::Fields<Look> fields) {
    fields("Size", &Look::Size);
    fields("Part", &Look::Part);
    fields("Popup", &Look::Popup);
  }
};
struct Lamp : Component {
  Ref<Look> Style;
  static void DeclareFields(Framework::Fields<Lamp> fields) { fields("Style", &Lamp::Style); }
};
const Register<Look, Lamp> classes;

// The castle refers to the gate. The JSON of broken stops in the middle, while flawed is sound
// JSON with two bad fields. Street and Hall are lists and are opened as scenes. The Look in Hall
// is written in place and has no file of its own.
struct AssetsTest : ContentTest {
  AssetsTest()
      : ContentTest(
            {{"Looks/Big/castle.json", R"({ "Look": { "Size": 9, "Part": "gate", "Popup": "Lantern" } })"},
             {"Looks/gate.json", R"({ "Look": { "Size": 2 } })"},
             {"Looks/broken.json", R"({ "Look": )"},
             {"Looks/flawed.json", R"({ "Look": { "Size": "wide", "Part": "nothing" } })"},
             {"names.txt", "Ann\nBen\n"},
             {"Lantern.json", R"({ "Lamp": { "Style": "gate" } })"},
             {"Street.json", R"([{ "template": "Lantern" }, { "name": "Second", "Lamp": { "Style": "castle" } }])"},
             {"Hall.json", R"([{ "Lamp": { "Style": { "Look": { "Size": 4 } } } }])"}}) {}

  template <class T>
  LoadHandle<T> Load(std::string_view key) {
    const LoadHandle<T> handle = Application->Assets().Load<T>(key);
    Step();
    EXPECT_TRUE(handle.IsDone()) << key;
    return handle;
  }
};

TEST_F(AssetsTest, HoldersShareAnAssetUntilTheLastReleases) {
  Assets& assets = Application->Assets();
  const LoadHandle<Look> first = assets.Load<Look>("castle");
  EXPECT_FALSE(first.IsDone());
  EXPECT_EQ(first.Result(), nullptr);
  int completions = 0;
  Framework::Listener completed(first.Completed(), [&] { ++completions; });
  Step();
  EXPECT_EQ(completions, 1);
  EXPECT_EQ(first.Percent(), 1);
  ASSERT_NE(first.Result(), nullptr);
  EXPECT_EQ(first.Result()->Part->Size, 2);
  EXPECT_EQ(first.Result()->Popup.Key, "Lantern");

  const LoadHandle<Look> second = assets.Load<Look>("castle");
  EXPECT_TRUE(second.IsDone()) << "what is there already is loaded within the call";
  EXPECT_EQ(second.Result(), first.Result());
  const Ref<Look> castle = first.Result(), gate = castle->Part;

  first.Release();
  EXPECT_FALSE(first.IsValid());
  EXPECT_THROW(first.IsDone(), Framework::InvalidOperationError);
  Step();
  EXPECT_TRUE(castle && gate) << "one holder is left, and the gate is part of the castle";

  // The gate now has a holder of its own, so it outlives the castle, which goes with its last
  // handle.
  const LoadHandle<Look> ofPart = assets.Load<Look>("gate");
  second.Release();
  Step();
  EXPECT_FALSE(castle);
  EXPECT_TRUE(gate);
  ofPart.Release();
  Step();
  EXPECT_FALSE(gate);
}

TEST_F(AssetsTest, AFailedLoadKeepsItsError) {
  // Keys are matched with their case, so "Castle" isn't found. "castle/Part" names a field, not an
  // asset inside the file. Lantern exists but has the wrong type, and Street, a list, counts as no
  // asset at all.
  const struct {
    const char* Key;
    const char* Error;
  } cases[] = {{"nothing", "There is no asset \"nothing\"."},         {"Castle", "There is no asset \"Castle\"."},
               {"castle/Part", "There is no asset \"castle/Part\"."}, {"Lantern", "Lantern (Object) is no Look."},
               {"Street", "There is no asset \"Street\"."},           {"broken", "broken.json: parse error at line 1"}};
  for (const auto& [key, error] : cases) {
    Logged.clear();
    std::string stack;
    const Framework::Listener log(Log::Written(), [&](const LogEntry& entry) { stack = entry.Stack; });
    const LoadHandle<Look> handle = Load<Look>(key);
    EXPECT_THAT(stack, HasSubstr("(Engine/Content/Assets.cpp:")) << key;
    EXPECT_EQ(handle.Status(), LoadStatus::Failed);
    EXPECT_EQ(handle.Result(), nullptr);
    EXPECT_THAT(Framework::Describe(handle.Error()), HasSubstr(error));
    EXPECT_THAT(Logged, ElementsAre(HasSubstr(error)));
    // Done tells just that the load has ended, so it doesn't throw. Awaiting the handle itself
    // asks for the result, and throws the error.
    EXPECT_NO_THROW(handle.Done().GetResult());
    const auto wait = [&]() -> Awaiter<Look*> { co_return co_await handle; };
    EXPECT_THROW(wait().GetResult(), Framework::Error);
  }

  Logged.clear();
  // A bad field doesn't fail the load: it is logged with its place and keeps its default, so Size
  // is 0.
  EXPECT_EQ(Load<Look>("flawed").Result()->Size, 0);
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("flawed.json/Look/Size: expected"),
                                  HasSubstr("flawed.json/Look/Part: there is no \"nothing\"")));

  Write("Looks/broken.json", R"({ "Look": { "Size": 3 } })");
  EXPECT_EQ(Load<Look>("broken").Result()->Size, 3) << "a mended file can be loaded";
}

TEST_F(AssetsTest, ReleasingEndsTheWaitsForALoad) {
  Assets& assets = Application->Assets();
  const auto wait = [](LoadHandle<Look> handle) -> Awaiter<int> { co_return (co_await handle)->Size; };
  const LoadHandle<Look> released = assets.Load<Look>("castle"), kept = assets.Load<Look>("castle"),
                         givenUp = assets.Load<Look>("gate");
  const Awaiter<int> failing = wait(released), succeeding = wait(kept);
  // Both handles load the same castle, but a wait belongs to the handle it was begun with. This
  // one ends at once, without a Step, and the other still gets its 9.
  released.Release();
  EXPECT_THROW(failing.GetResult(), Framework::InvalidOperationError);
  givenUp.ReleaseWhenDone();
  EXPECT_TRUE(givenUp.IsValid());
  Step();
  EXPECT_EQ(succeeding.GetResult(), 9);
  EXPECT_FALSE(givenUp.IsValid());
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(AssetsTest, WaitsForALoadEndWithTheApplication) {
  const auto local = std::make_shared<int>();
  // The coroutine keeps a copy of the pointer in its frame, so the count tells how many frames
  // exist: the local one and two waits make 3. A count of 1 after the reset means that both frames
  // were destroyed, and not left suspended.
  const auto wait = [](auto handle, std::shared_ptr<int>) -> Awaiter<> { co_await handle; };
  const Awaiter<> ofAsset = wait(Application->Assets().Load<Look>("castle"), local);
  const Awaiter<> ofScene = wait(Application->Assets().OpenScene("Street"), local);
  EXPECT_EQ(local.use_count(), 3);
  Application.reset();
  EXPECT_EQ(local.use_count(), 1);
}

TEST_F(AssetsTest, AnErrorOfOneWhoWaitedKeepsNoOtherWaiting) {
  const LoadHandle<Look> first = Application->Assets().Load<Look>("castle");
  const LoadHandle<Look> second = Application->Assets().Load<Look>("castle");
  // Throws as soon as the load resumes it. The error must be logged and not keep the second handle
  // from being done.
  const auto wait = [&]() -> Tools::AwaitModelTask<> {
    co_await first;
    throw Framework::Error("a failing task");
  };
  const auto failing = wait();
  Step();
  EXPECT_TRUE(second.IsDone());
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("a failing task")));
}

TEST_F(AssetsTest, FilesAreFoundByAddressAndFolder) {
  Assets& assets = Application->Assets();
  // An address is the file name without folder and extension, and the folders on the way are
  // labels: the castle in Looks/Big has both Looks and Big.
  EXPECT_THAT(assets.Labelled("Looks"), ElementsAre("castle", "broken", "flawed", "gate"));
  EXPECT_THAT(assets.Labelled("Big"), ElementsAre("castle"));
  EXPECT_THAT(assets.Labelled("Small"), IsEmpty());
  EXPECT_EQ(Load<TextAsset>("names").Result()->Bytes, "Ann\nBen\n");

  // Two troubles for the index: a second file with the address gate, and a link that points at
  // itself and can't be followed. Both are logged, and the gate in Looks stays.
  Write("Other/gate.json", "{}");
  std::filesystem::create_symlink("endless", Folder / "content" / "endless");
  const ContentIndex index(Folder / "content");
  EXPECT_EQ(index.Find("gate")->Path.parent_path().filename(), "Looks");
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("endless: "), HasSubstr("has the same address")));
}

TEST_F(AssetsTest, ACopyHoldsItsTemplate) {
  Object& street = Application->World().ActiveScene().Add("street");
  const Awaiter<Object*> copying = Application->Assets().Instantiate("Lantern", &street);
  // The parent of this copy is destroyed before the load has ended, so the copy has no place left,
  // and the wait is cancelled instead of giving an object.
  const Awaiter<Object*> orphaned = Application->Assets().Instantiate("Lantern", &street.AddChild("gone"));
  DestroyNow(*street.FindChild("gone"));
  Step();
  EXPECT_THROW(orphaned.GetResult(), Framework::CancelledError);
  Object* const copy = copying.GetResult();
  EXPECT_EQ(copy->Parent(), &street);
  // The test has no handle here: the copy alone holds the Lantern, and with it the gate, until it
  // is destroyed.
  const Ref<Look> style = copy->Find<Lamp>()->Style;
  Step();
  EXPECT_TRUE(style);
  Destroy(*copy);
  Step();
  EXPECT_FALSE(style);
}

TEST_F(AssetsTest, AnAssetStaysWhileItsCoroutineRuns) {
  const LoadHandle<Look> gate = Load<Look>("gate");
  // Measure reads Size after three frames, long after the release. The running coroutine must keep
  // its Look, even the one in Hall, whose scene is closed meanwhile.
  const Awaiter<int> ofFile = gate.Result()->Measure();
  gate.Release();
  const LoadHandle<Scene> hall = Application->Assets().OpenScene("Hall");
  Step();
  const Awaiter<int> ofScene = hall.Result()->Roots()[0]->Find<Lamp>()->Style->Measure();
  Forget(Application->Assets().Close(*hall.Result()));
  for (int i = 0; i < 4; ++i) Step();
  EXPECT_EQ(ofFile.GetResult(), 2);
  EXPECT_EQ(ofScene.GetResult(), 4);
}

TEST_F(AssetsTest, OneContentIsOpenAsSeveralScenes) {
  Assets& assets = Application->Assets();
  const LoadHandle<Scene> first = assets.OpenScene("Street");
  // Later loads the scene but leaves it without roots until Activate is called.
  const LoadHandle<Scene> second = assets.OpenScene("Street", Assets::Activation::Later);
  EXPECT_EQ(first.Percent(), 0);
  Step();
  EXPECT_EQ(first.Percent(), 1);
  Scene& street = *first.Result();
  Scene& later = *second.Result();
  EXPECT_THAT(street.Roots(), SizeIs(2));
  EXPECT_THAT(later.Roots(), IsEmpty());
  assets.Activate(later);
  // The second call must change nothing: there are still two roots, not four.
  assets.Activate(later);
  EXPECT_THAT(later.Roots(), SizeIs(2));
  const Ref<Look> style = later.Roots()[1]->Find<Lamp>()->Style;
  EXPECT_EQ(street.Roots()[1]->Find<Lamp>()->Style, style);

  const Awaiter<> closing = assets.Close(street), again = assets.Close(street);
  EXPECT_FALSE(closing.IsCompleted());
  Step();
  EXPECT_TRUE(closing.IsCompleted() && again.IsCompleted());
  EXPECT_EQ(first.Result(), nullptr);
  EXPECT_TRUE(style) << "the other scene refers to it";
  Forget(assets.Close(later));
  Step();
  EXPECT_FALSE(style);

  // One key has no file. The other is a single object in braces, which can't be opened as a scene.
  const LoadHandle<Scene> missing = assets.OpenScene("Nowhere"), wrong = assets.OpenScene("Lantern");
  Step();
  EXPECT_EQ(missing.Status(), LoadStatus::Failed);
  EXPECT_EQ(wrong.Status(), LoadStatus::Failed);
}

}  // namespace
}  // namespace Engine
