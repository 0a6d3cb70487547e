/*
 * Tests views built from JSON together with the models, animations and effects that drive them. A
 * chest view is bound to a model, then values set on the model are read back from the view's
 * texts, buttons and clip events. Further tests cover show and hide animations that interrupt each
 * other, the vertices and materials of image effects, and the texts and URLs made by helper
 * functions.
 */
#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Orvane.DataBinding/Models/CompositeDisposable.h"
#include "Orvane.DataBinding/Tests/BindingTest.h"
#include "Zendrik.Scripts/Common/Application/UrlHelpers.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Common/Texts/TimeLocalization.h"
#include "Zendrik.Scripts/Interface/Animations/ClipEvents.h"
#include "Zendrik.Scripts/Interface/Animations/ViewAnimation.h"
#include "Zendrik.Scripts/Interface/Components/FlaggedButton.h"
#include "Zendrik.Scripts/Interface/Effects/EffectImages.h"

namespace Zendrik::Game {
namespace {

using namespace DataBinding;
using Engine::Object;
using testing::ElementsAre;
using testing::IsEmpty;

// Has a member for each bound behaviour of the Chest view. A behaviour names its member in the
// JSON, as with "Buzz", or leaves it out and is matched by the name of its object, as with
// "Count".
struct ChestTestModel : ModelAsset {
  StringReactivePropertyAsset Count, Hint, Clip;
  Int64ReactivePropertyAsset Cost;
  ClipEventSOCommandAsset Opened;
  VibrationFeedbackPropertyAsset Buzz;
  ReferenceProperty<FlaggedButton> Take;

  using Self = ChestTestModel;
  static constexpr Members<&Self::Count, &Self::Hint, &Self::Clip, &Self::Cost, &Self::Opened, &Self::Buzz, &Self::Take>
      DeclareFields{};
};

struct BoundViewsTest : BindingTest {
  BoundViewsTest()
      : BindingTest({{"Words.en.terms",
                      "count = {[NUM]} left\nmetric_minutes = m\nmetric_days = d\n"
                      "widget_raid_heist_minutes_ago = {[TIME]}m\n"
                      "widget_raid_heist_hours_ago = {[TIME]}h\n"},
                     {"Views.set.json", R"({
    "Chest": { "UIBindingBrain": {}, "VibrationFeedbackComponent": {}, "VibrationFeedbackBehaviour": "Buzz",
      "Animation": { "Clips": { "Open": { "Length": 0.5, "Events": [
        { "Time": 0.2, "Method": "Transmit", "Asset": { "ClipEventSO": { "EventIndex": 1, "IntArg": 5 } } }] } } },
      "StringToAnimationViewBehaviour": "Clip", "ClipEventTransmitter": [1],
      "AnimationTransmitterCallbackBehaviour": { "Member": "Opened", "Index": 1 },
      "children": { "Count": { "Text": {}, "Localize": "count", "StringToParamLocalizeViewBehaviour": {} },
                    "Hint": { "Text": {}, "Localize": {}, "StringToLocalizeBehaviour": {} },
                    "Cost": { "Text": {}, "Int64ToFormattedCounterTextViewBehaviour": { "Type": "Price", "Format": "x{0}" } },
                    "Take": { "Button": {}, "FlaggedButton": {} } } },
    "ByClips": { "ViewAnimationBase": {}, "Animation": { "Clips": { "Show": 0.5, "Hide": 0.5 } } },
    "ByOneGroup": { "ViewSingleAnimation": {}, "TweenAnimationGroup": {}, "ScaleAnimation": 0.1, "AlphaAnimation": 0.5 },
    "ByTwoGroups": { "ViewDoubleAnimation": {}, "children": {
      "ShowGroup": { "TweenAnimationGroup": {}, "ScaleAnimation": 0.5 },
      "HideGroup": { "TweenAnimationGroup": {}, "ScaleAnimation": 0.5 } } },
    "Tiles": { "Rectangle": "100x100",
               "CustomVFXImageComponent": { "TypeRendering": "TiledAndOffset", "CountSprite": 3, "SpaceOffset": 10 } },
    "Card": { "Rectangle": "80x40", "PopupBlinkComponent": {}, "BlinkComponentAnimation": { "To": 1, "Duration": 1 } }
  })"}}) {}

  CompositeDisposable Listeners;
};

TEST_F(BoundViewsTest, TermsClipsAndPartsAreBound) {
  const auto model = MakeModel<ChestTestModel>();
  Object& chest = Make("Chest");
  chest.Find<UIBindingBrain>()->Initialize(*model);
  EXPECT_THAT(chest.Find<UIBindingBrain>()->UnboundMembers(), IsEmpty());
  // Here the value goes from the view to the model: the binding hands over the component itself.
  EXPECT_EQ(model->Buzz.Value(), chest.Find<VibrationFeedbackComponent>());

  model->Count.SetValue("3");
  EXPECT_EQ(At<Engine::Text>(chest, "Count").Value(), "3 left");
  // An empty value clears the whole text. The term isn't filled in, or " left" would remain.
  model->Count.SetValue("");
  EXPECT_EQ(At<Engine::Text>(chest, "Count").Value(), "");
  // 12301 is 12.301 thousand. The Price type rounds up to the next tenth, 12.4, and the format
  // puts the x in front.
  model->Cost.SetValue(12301);
  EXPECT_EQ(At<Engine::Text>(chest, "Cost").Value(), "x12.4K");
  model->Hint.SetValue("");
  EXPECT_FALSE(chest.FindChild("Hint")->IsActive());

  std::vector<int> opened;
  Listeners.Listen(model->Opened, [&](const Ref<ClipEventSO>& event) { opened.push_back(event->IntArg); });
  // Setting the value plays the clip. Its event at 0.2 s has index 1, which the transmitter passes
  // on and the callback behaviour sends to Opened, with 5 as its argument.
  model->Clip.SetValue("Open");
  Steps(5);
  EXPECT_THAT(opened, ElementsAre(5));

  {
    // The flag lives only in this block. While it exists its false disables the button, and its
    // destruction is enough to enable it again.
    Shared::ConstFlag busy(false);
    model->Take.Value()->Interactable.AddFlag(busy);
    EXPECT_FALSE(At<Engine::Button>(chest, "Take").IsInteractable());
  }
  EXPECT_TRUE(At<Engine::Button>(chest, "Take").IsInteractable());
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(BoundViewsTest, AShowThatAHideCutsShortIsOverAtOnce) {
  for (const char* kind : {"ByClips", "ByOneGroup", "ByTwoGroups"}) {
    ViewAnimation& animation = *Make(kind).Find<ViewAnimation>();
    std::string heard;
    animation.InvokeAfterShowCompletion([&] { heard += "cut "; });
    animation.PlayShowAnimation();
    Steps(2);
    // The hide starts while the show still runs, so the show's callback must be heard right away.
    // The hide takes 0.5 s: three frames leave it unfinished, three more complete it. Each
    // callback is used once, which is why the second show adds no further "cut ". In ByOneGroup
    // the longer of the two animations decides when the group is over.
    animation.InvokeAfterHideCompletion([&] { heard += "hidden "; });
    animation.PlayHideAnimation();
    Steps(3);
    EXPECT_EQ(heard, "cut ") << kind;
    Steps(3);
    animation.InvokeAfterShowCompletion([&] { heard += "shown"; });
    animation.PlayShowAnimation();
    Steps(6);
    EXPECT_EQ(heard, "cut hidden shown") << kind;
  }
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(BoundViewsTest, EffectsAreMadeOfQuads) {
  const auto& tiles = Make("Tiles").Find<Engine::Image>()->Mesh().Vertices;
  // Three tiles of 4 vertices each make 12. Their width is 3 * 100 plus 2 gaps of 10, thus 320,
  // and centred that reaches from -160 to 160.
  ASSERT_EQ(tiles.size(), 12u);
  EXPECT_EQ(tiles.front().Position.X, -160);
  EXPECT_EQ(tiles.back().Position.X, 160);

  auto& image = *Make("Tiles").Find<CustomVFXImageComponent>();
  EXPECT_FALSE(image.Material());
  image.TypeShaderForRendering = TypeShader::VFX;
  image.GrayscaleValue = 0.5f;
  image.UpdateMaterialProperties();
  EXPECT_EQ(image.Material()->GetFloat("_GrayscaleValue"), 0.5f);
  image.TypeShaderForRendering = TypeShader::Flipbook;
  // The place of a pair in this list is the number of its BlendType, so the order must follow the
  // enum.
  const std::pair<int, int> factors[] = {{5, 10}, {1, 10}, {1, 1}, {2, 0}};
  for (int blend = 0; const auto& [own, behind] : factors) {
    image.Blend = static_cast<BlendType>(blend++);
    image.UpdateMaterialProperties();
    EXPECT_EQ(image.Material()->GetFloat("_SrcBlend"), own);
    EXPECT_EQ(image.Material()->GetFloat("_DstBlend"), behind);
  }

  Object& card = Make("Card");
  auto& sweep = *card.Find<BlinkComponentAnimation>();
  sweep.StopAndReset();
  // Counted after the reset, so that only the vertices of the image without the sweep are
  // included.
  const std::size_t plain = card.Find<Engine::Image>()->Mesh().Vertices.size();
  sweep.SetCurrentTime(0.5f);
  const auto& lit = card.Find<Engine::Image>()->Mesh().Vertices;
  // The sweep adds two quads behind the plain vertices. The second one starts at plain + 4, where
  // it is bright, and fades to nothing at its last vertex.
  ASSERT_EQ(lit.size(), plain + 8);
  EXPECT_EQ(lit.back().Position.X, 10);
  EXPECT_EQ(lit.back().Color.A, 0);
  EXPECT_GT(lit[plain + 4].Color.A, 100);
}

TEST_F(BoundViewsTest, TimesTakeTheLargestUnitThatIsReached) {
  EXPECT_EQ(ConvertSecondsToLocalizedTimeAbbreviation(3599), "59m");
  EXPECT_EQ(ConvertSecondsToLocalizedTimeAbbreviation(90000), "1d");
  // A limit still belongs to the smaller unit: exactly one hour is "60m", and a millisecond more
  // is "1h". Negative times give the least value, "1m", and anything over 24 hours gives no text.
  const std::pair<std::int64_t, const char*> cases[] = {
      {-5, "1m"}, {3'600'000, "60m"}, {3'600'001, "1h"}, {86'400'000, "24h"}, {86'400'001, ""}};
  for (const auto& [elapsed, text] : cases) EXPECT_EQ(ConvertToTimeAgoShortTextFromMilliseconds(0, elapsed), text);
}

TEST(UrlHelpers, ALaterParameterReplacesAnEarlierOne) {
  // The value of b keeps its second equals sign, since only the first one splits. The c without a
  // value and the empty part at the end are dropped.
  EXPECT_EQ(UrlHelpers::AppendUrlParams("x", UrlHelpers::ParseUrlParams("y?a=1&b=2=3&c&a=4&")), "x?a=4&b=2=3");
}

}  // namespace
}  // namespace Zendrik::Game
