/*
 * Checks how models and widgets stay in step once a view has been built from a JSON template. A
 * brain pairs the model's fields with the view's children by name. After that, a value set on the
 * model shows up in a widget, and a click, slider move or typed text travels back to the model.
 * Later tests drive the same path through view models and their manager, which load views over
 * several frames, so those tests step until a callback has run or something was logged. The last
 * tests cover the helpers underneath: disposal order, strings read as numbers, and number
 * patterns.
 */
#include "Engine/Interface/InputField.h"
#include "Engine/Interface/Text.h"
#include "Engine/Interface/ValueWidget.h"
#include "Engine/Text/Localization.h"
#include "Orvane.DataBinding/Behaviours/NumberFormat.h"
#include "Orvane.DataBinding/Models/CompositeDisposable.h"
#include "Orvane.DataBinding/Screens/DataBindingUIManager.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.DataBinding/Tests/BindingTest.h"

namespace DataBinding {
namespace {

using Engine::Button;
using Engine::Object;
using Engine::Text;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The number decides which state or option is picked, not the place in this list. Gold is 2, so it
// selects "#Shiny", the third entry of Tier's group, and the option at index 2 of the Choice
// dropdown.
enum class Rank { Gold = 2, Wood = 0, Iron = 1 };

// Field names have to match child names in the "Gift" template. Forgotten has no such child and is
// reported as unbound, while Spare has none either but is listed under "Unused", which keeps it
// out of that report.
struct GiftModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, CanClaim;
  StringReactivePropertyAsset Title, Amount, Nickname, Spare, Forgotten;
  Int64ReactivePropertyAsset Points;
  EnumReactivePropertyAsset Tier, Choice;
  SingleReactivePropertyAsset Volume;
  UIBindingBrainPropertyAsset Row;
  RectTransformArrayReactivePropertyAsset Slots;
  VoidCommandAsset Claim;
  Int32CommandAsset Notch;
  // The template's own model sets 2 instead, so the value tells whether a model was made from the
  // template or from this default.
  float Delay = 0.5f;

  using Self = GiftModel;
  static constexpr Members<&Self::IsActive, &Self::CanClaim, &Self::Title, &Self::Amount, &Self::Nickname, &Self::Spare,
                           &Self::Forgotten, &Self::Points, &Self::Tier, &Self::Choice, &Self::Volume, &Self::Row,
                           &Self::Slots, &Self::Claim, &Self::Notch, &Self::Delay>
      DeclareFields{};
};

// Shares the name Forgotten with GiftModel, but here it does bind, because the "Row" template has
// a child of that name.
struct RowModel : ModelAsset {
  StringReactivePropertyAsset Forgotten;
  static constexpr Members<&RowModel::Forgotten> DeclareFields{};
};

struct Host : Engine::Component {
  DataBindingUIManager Manager;
  static constexpr Members<&Host::Manager> DeclareFields{};
};

// The templates name these types as JSON keys, so they must be registered before a test loads one.
const Engine::Register<GiftModel, RowModel, Host> classes;

// Builds the views from one set of templates. "Amount" appears twice on purpose of scope: once
// directly in Gift and once below Claim, where the model's Amount must not reach it. "Wrong" pairs
// a string behaviour with an unknown name and with the integer Points.
struct BrainTest : BindingTest {
  BrainTest()
      : BindingTest({{"Views.set.json", R"({
    "Row": { "UIBindingBrain": {}, "children": { "Forgotten": { "Text": "row" } } },
    "Gift": { "UIBindingBrain": { "Unused": ["Spare"], "Model": { "GiftModel": { "Delay": 2 } } }, "children": {
      "Title": { "Text": "authored" },
      "Amount": { "Text": "0" },
      "Points": { "Text": {}, "Int64ToTextViewBehaviour": { "Format": "{0:N0} pts" } },
      "Nickname": { "InputField": {} },
      "Tier": { "StateGroup": ["#Plain", null, "#Shiny"], "children": { "Plain": {}, "Shiny": {} } },
      "Choice": { "Dropdown": { "Options": ["a", "b", "c"] } },
      "Volume": { "Slider": { "Max": 5 }, "WholeSliderValueChangeCallbackBehaviour": "Notch" },
      "Row": { "template": "Row", "Rectangle": "top 300x80" },
      "Slots": { "children": { "A": {}, "B": {} } },
      "Claim": { "Button": {}, "BooleanToButtonViewBehaviour": "CanClaim", "children": { "Amount": { "Text": "far" } } } } },
    "Wrong": { "UIBindingBrain": {}, "Text": {}, "StringToTextViewBehaviour": ["Nobody", "Points"] },
    "Host": { "Host": { "Manager": { "SingletonViewModelsData": [[{ "GiftModel": {} }, "Gift", "#Host"]],
                                     "MultipleViewModelsData": [[{ "RowModel": {} }, "Row"]] } } }
  })"}}) {}

  // Each call makes a new view on the same Model, so a test that calls it twice gets two views
  // sharing one model.
  Object& Bound() {
    Object& view = Make("Gift");
    view.Find<UIBindingBrain>()->Initialize(*Model);
    return view;
  }

  // Declared before Listeners, so it is destroyed after them, unless a test resets it earlier.
  std::unique_ptr<GiftModel> Model = MakeModel<GiftModel>();
  CompositeDisposable Listeners;
};

TEST_F(BrainTest, MembersFindTheirWidgets) {
  // Set before binding, so the view has to fetch the current values and not merely wait for
  // changes.
  Model->Amount.SetValue("12");
  Model->Points.SetValue(-1234567);
  Object& view = Bound();
  EXPECT_THAT(Logged, IsEmpty());
  EXPECT_THAT(view.Find<UIBindingBrain>()->UnboundMembers(), ElementsAre("Forgotten"));
  EXPECT_FALSE(view.IsActive());
  // Title was never set, so binding leaves the text from the template alone instead of clearing
  // it.
  EXPECT_EQ(At<Text>(view, "Title").Value(), "authored");
  EXPECT_EQ(At<Text>(view, "Amount").Value(), "12");
  EXPECT_EQ(At<Text>(view, "Claim/Amount").Value(), "far");
  EXPECT_EQ(At<Text>(view, "Points").Value(), "-1,234,567 pts");
  EXPECT_FALSE(At<Button>(view, "Claim").IsInteractable());
  // Here data flows the other way: binding fills Row with the child's brain and Slots with the two
  // children A and B.
  EXPECT_EQ(Model->Row.Value(), &At<UIBindingBrain>(view, "Row"));
  EXPECT_EQ(Model->Slots.Value().size(), 2u);
  EXPECT_FALSE(view.FindChild("Tier/Shiny")->IsActive());

  Model->IsActive.SetValue(true);
  Model->Tier.SetValue(Rank::Gold);
  // This also needs the parents to be active, which is why IsActive was set first.
  EXPECT_TRUE(view.FindChild("Tier/Shiny")->IsActiveInScene());
  EXPECT_FALSE(view.FindChild("Tier/Plain")->IsActive());
  // A brain that is already bound refuses a second model. Dispose has to come first, as a later
  // test does.
  EXPECT_THROW(view.Find<UIBindingBrain>()->Initialize(*Model), Framework::InvalidOperationError);
}

TEST_F(BrainTest, WhatThePlayerDoesReachesTheModel) {
  Model->IsActive.SetValue(true);
  Model->Choice.SetValue(Rank::Gold);
  Object& view = Bound();
  std::vector<int> heard;
  // The -1 marks a claim, so one list can record both commands in the order they arrive.
  Listeners.Listen(Model->Claim, [&] { heard.push_back(-1); });
  Listeners.Listen(Model->Notch, [&](int notch) { heard.push_back(notch); });
  At<Button>(view, "Claim").Clicked.Raise();
  // The command gets whole numbers, with halves going to the even neighbour: 2.5 gives 2 and 3.5
  // gives 4. Volume itself keeps 3.5.
  At<Engine::Slider>(view, "Volume").SetValue(2.5f);
  At<Engine::Slider>(view, "Volume").SetValue(3.5f);
  At<Engine::InputField>(view, "Nickname").SetText("Ada");
  EXPECT_EQ(At<Engine::Dropdown>(view, "Choice").Value(), 2);
  At<Engine::Dropdown>(view, "Choice").SetValue(1);
  EXPECT_THAT(heard, ElementsAre(-1, 2, 4));
  EXPECT_EQ(Model->Volume.Value(), 3.5f);
  EXPECT_EQ(Model->Nickname.Value(), "Ada");
  EXPECT_EQ(Model->Choice.Value().As<Rank>(), Rank::Iron);

  Model.reset();  // either end may go first
  // The widgets remain usable without their model: neither command is heard again, so the list
  // stays at three entries.
  At<Button>(view, "Claim").Clicked.Raise();
  At<Engine::Slider>(view, "Volume").SetValue(1);
  EXPECT_EQ(heard.size(), 3u);
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(BrainTest, AModelOutlivesItsViewsAndABrainItsModels) {
  int claims = 0;
  Listeners.Listen(Model->Claim, [&] { ++claims; });
  Model->Title.SetValue("first");
  Destroy(Bound());
  // Without this, the next view would show "first". The values go back to unset, but the listener
  // on Claim stays and counts the click below.
  Model->ResetValues();
  Object& view = Bound();
  EXPECT_EQ(At<Text>(view, "Title").Value(), "authored");
  EXPECT_EQ(Model->Row.Value(), &At<UIBindingBrain>(view, "Row"));
  At<Button>(view, "Claim").Clicked.Raise();
  EXPECT_EQ(claims, 1);

  UIBindingBrain& brain = *view.Find<UIBindingBrain>();
  // Made from the template's model, hence the Delay of 2.
  const auto other = MakeModel<GiftModel>(Make("Gift").Find<UIBindingBrain>()->ModelAsset());
  EXPECT_EQ(other->Delay, 2);
  brain.Dispose();
  brain.Initialize(*other);
  // After the switch, the old model no longer reaches the view, and the click goes to the other
  // model's Claim, so `claims` stays at 1.
  Model->Title.SetValue("stale");
  other->Amount.SetValue("7");
  At<Button>(view, "Claim").Clicked.Raise();
  EXPECT_EQ(At<Text>(view, "Title").Value(), "authored");
  EXPECT_EQ(At<Text>(view, "Amount").Value(), "7");
  EXPECT_EQ(claims, 1);
}

// Both mistakes are logged rather than thrown. The type mismatch comes first, although the
// template lists "Nobody" before "Points".
TEST_F(BrainTest, BehavioursThatFitNoMemberAreErrors) {
  Make("Wrong").Find<UIBindingBrain>()->Initialize(*Model);
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("doesn't fit GiftModel.Points"), HasSubstr("has no member \"Nobody\"")));
}

TEST_F(BrainTest, ListenersMayLeaveAndSetWhileTheyAreTold) {
  std::vector<std::int64_t> heard;
  CompositeDisposable once;
  // The callback removes itself and then still reads `kept`, which it owns, so it must stay alive
  // until it returns. Its nested SetValue(40) tells the second listener 40 before the outer round
  // tells it 5. The value ends as 40, and setting 40 again is told too, giving 40, 5, 40.
  once.Listen(Model->Points, [&, kept = std::string(40, 'x')](std::int64_t) {
    once.Clear();
    Model->Points.SetValue(static_cast<std::int64_t>(kept.size()));
  });
  Listeners.Listen(Model->Points, [&](std::int64_t points) { heard.push_back(points); });
  Model->Points.SetValue(5);
  EXPECT_EQ(Model->Points.Value(), 40);
  Model->Points.SetValue(40);
  EXPECT_THAT(heard, ElementsAre(40, 5, 40));
}

TEST_F(BrainTest, TheLibrarysViewModelsDoInOrderWhatWasAskedWhileTheyLoad) {
  using Gift = DataBindingSingletonViewModel<GiftModel>;
  Object& host = Make("Host");
  DataBindingUIManager& manager = host.Find<Host>()->Manager;
  // The factory supplies the singletons by type, and Get finds the view model under the same type.
  manager.Initialize({}, [] {
    DataBindingUIManager::Singletons singletons;
    singletons[typeid(Gift)] = std::make_unique<Gift>();
    return singletons;
  });
  Gift& gift = manager.Get<Gift>();
  ChildViewModel<RowModel> row(gift.Model().Row, "row");
  // The key "row" is already taken in this manager.
  EXPECT_THROW(ChildViewModel<RowModel>(gift.Model().Row, "row"), Framework::DuplicateKeyError);
  std::string order;
  gift.Show([&] { order += host.Children()[0]->IsActive() ? "shown " : "off "; });
  gift.Show([&] { order += "again "; });
  gift.Hide([&] { order += "hidden"; });
  // The view is still loading, so the three requests only wait. They then run in the order they
  // were made, and the view ends up hidden.
  ASSERT_EQ(order, "");
  while (order.empty() && Logged.empty()) Step();
  EXPECT_EQ(order, "shown again hidden");
  ASSERT_EQ(host.Children().size(), 1u);
  const Object& view = *host.Children()[0];
  EXPECT_FALSE(view.IsActive());

  // The row took over the instance nested in the Gift view, so its text changes without a load of
  // its own.
  row.Model().Forgotten.SetValue("adopted");
  EXPECT_EQ(At<Text>(view, "Row/Forgotten").Value(), "adopted");
  // After the release, Show has to load a new instance. It gets the text from the model, which was
  // kept, and the 300x80 that Gift gives its Row, since the "Row" template states no size.
  row.ReleaseInstanceIfRequired();
  Step();
  row.Show();
  while (!row.HasPrefabInstance() && Logged.empty()) Step();
  EXPECT_EQ(At<Text>(view, "Row/Forgotten").Value(), "adopted");
  EXPECT_EQ(At<Engine::Rectangle>(view, "Row").Size(), (Engine::Vector2{300, 80}));

  manager.Dispose();
  Step();
  // `row` is still in scope here, so its destructor runs after the manager has already dropped it.
  EXPECT_FALSE(manager.Contains("row"));
  EXPECT_THAT(host.Children(), IsEmpty());
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(BrainTest, AViewModelOfTheLibraryMayBeDestroyedByWhatWaitedForItsLoad) {
  DataBindingUIManager& manager = Make("Host").Find<Host>()->Manager;
  manager.Initialize({}, [] { return DataBindingUIManager::Singletons(); });
  auto gift = std::make_unique<DataBindingSingletonViewModel<GiftModel>>();
  // The callback destroys the view model that is calling it, so nothing of it may be touched
  // afterwards, and the waiting Hide must be dropped.
  gift->Show([&] { gift.reset(); });
  // Had the callback run at once, `gift` would be null and the next line would dereference it.
  ASSERT_TRUE(gift) << "it is still loading";
  gift->Hide([] { ADD_FAILURE() << "called after the end"; });
  while (gift && Logged.empty()) Step();
  manager.Dispose();
  EXPECT_THAT(Logged, IsEmpty());
}

TEST(CompositeDisposable, EndsItsItemsInOrderAndLateOnesAtOnce) {
  std::string ended;
  CompositeDisposable items;
  const auto add = [&](char name) { return items.Add(DisposeAction([&ended, name] { ended += name; })); };
  add('a');
  const auto second = add('b');
  // Removing 'b' ends it first. Dispose then ends 'a' and runs this item, whose 'c' ends at once
  // because disposal has begun, and 'd' follows: "bacd".
  items.Add(DisposeAction([&] { add('c'); }));
  add('d');
  EXPECT_TRUE(items.Remove(second));
  EXPECT_FALSE(items.Remove(second));
  items.Dispose();
  EXPECT_EQ(ended, "bacd");
  EXPECT_EQ(items.Count(), 0u);
}

TEST(StringToLong, ReadsTheBytesAsASignedNumber) {
  EXPECT_EQ(StringToLong("abc"), 6513249);
  // The first byte is the lowest. In UTF-8 this letter is C3 A9, which gives 0xA9C3, and the set
  // top bit makes it negative.
  EXPECT_EQ(StringToLong("é"), 0xA9C3 - 0x10000);
  // The ninth byte weighs 2^64, which is 2 * (2^63 - 1) + 2, so it counts as 2 * 0x61.
  EXPECT_EQ(StringToLong("aaaaaaaaa"), 0x6161616161616161 + 2 * 0x61);  // 2^64 leaves 2
  EXPECT_THROW(StringToLong(""), Framework::ArgumentError);
}

TEST(NumberFormat, FollowsThePattern) {
  Engine::Localization::UseFolder({});  // without the language of the test before
  // Halves are rounded away from zero here (2.5 gives 3), a result that rounds to zero loses its
  // minus sign, and doubled braces stand for one literal brace.
  const struct {
    std::string_view Format;
    double Value;
    std::string_view Text;
  } cases[] = {{"", 1.5, "1.5"},
               {"", 0, "0"},
               {"{0} pts", -7, "-7 pts"},
               {"{0:N1}", 1234.56, "1,234.6"},
               {"{0:F0}", 2.5, "3"},
               {"{0:F0}", -0.2, "0"},
               {"{0:0.##}", 0.5, "0.5"},
               {"{0:D3}", 7, "007"},
               {"{{{0:P0}}}", 0.25, "{25%}"}};
  for (const auto& [format, value, text] : cases) EXPECT_EQ(FormatText(format, value), text) << format;
  // In turn: an index other than 0, a brace left open, a lone closing brace, and an unknown
  // pattern letter.
  for (const char* wrong : {"{1}", "{0", "}", "{0:Q}"}) EXPECT_THROW(FormatText(wrong, 1.0), Framework::FormatError);
}

// The two languages swap their separators, so a number written with the wrong one is easy to tell.
struct GermanTest : BindingTest {
  GermanTest()
      : BindingTest(
            {{"Words.en.terms", "number_group_separator = ,\nnumber_decimal_separator = .\n"},
             {"Words.de.terms", "language_de = Deutsch\nnumber_group_separator = .\nnumber_decimal_separator = ,\n"}}) {
  }
};

TEST_F(GermanTest, PatternsWriteNumbersAsTheLanguageDoes) {
  ASSERT_TRUE(Engine::Localization::SetLanguage("de"));
  EXPECT_EQ(FormatText("{0:N1}", 1234.56), "1.234,6");
  // An empty format ignores the language and keeps the point.
  EXPECT_EQ(FormatText("", 1234.5), "1234.5");
}

}  // namespace
}  // namespace DataBinding
