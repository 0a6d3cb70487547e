/*
 * Tests how JSON text becomes objects, components and data assets, and how these are copied. The
 * classes at the top declare their fields and methods and are registered, so that the reader can
 * make them by name. The fixture stands in for a content folder: a test fills Files, and Load
 * reads an entry at its first use and is called back for the other keys that it refers to.
 * Mistakes don't stop the reading but are logged, and are collected in Problems.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <map>
#include <nlohmann/json.hpp>

#include "Engine/Classes/AuthoredEvent.h"
#include "Engine/Classes/FieldTypes.h"
#include "Engine/Content/ContentIndex.h"
#include "Engine/Content/ContentReader.h"
#include "Engine/Log/Log.h"
#include "Engine/Objects/World.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// No Component itself, but a Ref to it can be set from content: the reader looks for a component
// that implements it.
struct ILabel {
  virtual ~ILabel() = default;
  virtual std::string Shown() const = 0;
};

struct Caption : Component, ILabel {
  std::string Value = "none";
  Color Paint;
  int Shows = 0;  // not stored

  std::string Shown() const override { return Value; }
  using Self = Caption;
  static constexpr Framework::Members<&Self::Value, &Self::Paint> DeclareFields;
};

// One of several classes, which may hold others.
struct Condition {
  virtual ~Condition() = default;
  static void DeclareFields(Framework::Fields<Condition>) {}
  // The possible kinds are the registered classes that derive from Condition, so a new kind needs
  // just its registration and no change here.
  static void DeclareVariants(Framework::Variants<std::unique_ptr<Condition>> variants) { AddRegistered(variants); }
};
struct Level : Condition {
  int Least = 1;
  static void DeclareFields(Framework::Fields<Level> fields) { fields("Least", &Level::Least); }
};
struct Shown : Condition {
  Ref<ILabel> Label;
  static void DeclareFields(Framework::Fields<Shown> fields) { fields("Label", &Shown::Label); }
};
struct All : Condition {
  std::vector<std::unique_ptr<Condition>> Of;
  static void DeclareFields(Framework::Fields<All> fields) { fields("Of", &All::Of); }
};

struct Command : DataAsset {
  float Delay = 0.5f;
  static void DeclareFields(Framework::Fields<Command> fields) { fields("Delay", &Command::Delay); }
};
struct Say : Command {
  std::string Term;
  // Adds to the fields of Command, so a Say can set Delay as well as Term.
  static constexpr Framework::MembersAfter<Command, &Say::Term> DeclareFields;
};
struct Story : DataAsset {
  std::vector<Ref<Command>> Commands;
  Ref<Story> Next;
  Ref<Object> Scenery;
  using Self = Story;
  static constexpr Framework::Members<&Self::Commands, &Self::Next, &Self::Scenery> DeclareFields;
};

struct Door : Component {
  AuthoredEvent<> Opened;
  Curve Swing = Curve::Linear();
  Framework::OrderedMap<int, std::string> Notes;
  LayerMask Seen;
  // Not among the declared fields, so a clone begins with an empty text.
  std::string Heard;

  void Open() {
    Heard += "open ";
    Opened.Raise();
  }
  void Play(const std::string& key) { Heard += key + " "; }
  void Knock(int times) { Heard += std::to_string(times) + " knocks "; }
  void Tell(const Story* story) { Heard += story ? story->Name() : "no story"; }

  using Self = Door;
  static constexpr Framework::Members<&Self::Opened, &Self::Swing, &Self::Notes, &Self::Seen> DeclareFields;
  // Events in content name methods by text, and find those listed here. The parameter decides what
  // the value must be: a text, a whole number or an asset.
  static void DeclareMethods(Methods<Door> methods) {
    methods("Open", &Door::Open);
    methods("Play", &Door::Play);
    methods("Knock", &Door::Knock);
    methods("Tell", &Door::Tell);
  }
};

struct Panel : Component {
  Ref<Object> Root;
  Ref<ILabel> Title;
  std::vector<Ref<Caption>> Rows;
  Ref<Story> Tale;
  std::unique_ptr<Condition> Open;

  using Self = Panel;
  static constexpr Framework::Members<&Self::Root, &Self::Title, &Self::Rows, &Self::Tale, &Self::Open> DeclareFields;
};

const Register<Caption, Level, Shown, All, Command, Say, Story, Panel, Door> classes;

// Files by key, loaded when they are first asked for.
class ContentTest : public testing::Test {
 protected:
  // A key is the name of a file, or goes on with a path inside it: "Outro/Bye" reads Outro and
  // then looks for Bye. The result is null if there is no such file, or if the file is a list of
  // several objects and so has no main one.
  Entity* Load(std::string_view key) {
    const std::string name(key.substr(0, key.find('/')));
    if (!Files.contains(name)) return nullptr;
    // The entry is made before its content is read. If that refers back to this name, as Intro and
    // Outro do to each other, the inner call finds the entry and returns instead of reading
    // forever. Entries of a std::map stay in place, so loaded->second remains valid when nested
    // loads add others.
    const auto [loaded, isNew] = Loaded.try_emplace(name);
    if (isNew) {
      ReadContent(Framework::ParseJson(Files[name]), name, name, loaded->second,
                  [this](std::string_view other, const Class*) { return Load(other); });
    }
    return name == key ? loaded->second.Main() : loaded->second.FindInside(key.substr(name.size() + 1));
  }
  template <class T>
  T& Load(std::string_view key) {
    return dynamic_cast<T&>(*Load(key));
  }

  std::map<std::string, std::string> Files;
  std::map<std::string, Content> Loaded;
  std::vector<std::string> Problems;
  // Declared after Problems, so it is destroyed first and can't write into a list that is gone.
  Framework::Listener<std::function<void(const LogEntry&)>> Entries{
      Log::Written(), [this](const LogEntry& entry) { Problems.push_back(entry.Text); }};
};

// A # leads to something in the same file, and a name without it to another file. In the list of
// conditions, "Level" is a short form without fields, and null leaves a gap that must be kept.
constexpr const char* PanelFile = R"({
  "position": [1, 2, 3], "rotation": [0, 90, 0],
  "Panel": {
    "Root": "#Panel", "Title": "#Title", "Rows": ["#Row/Text", null, "#Title"], "Tale": "Intro",
    "Open": { "All": { "Of": [{ "Level": { "Least": 3 } }, null, { "Shown": { "Label": "#Row/Text" } }, "Level"] } }
  },
  "children": [
    { "name": "Title", "Caption": { "Value": "Inventory", "Paint": [1, 0, 0] } },
    { "name": "Row", "active": false, "children": [{ "name": "Text", "Caption": { "enabled": false } }] }
  ]
})";

TEST_F(ContentTest, ReadsATemplate) {
  Files = {{"Panel", PanelFile}, {"Intro", R"({ "Story": {} })"}};
  const Object& panel = Load<Object>("Panel");
  EXPECT_THAT(Problems, IsEmpty());

  EXPECT_EQ(panel.Name(), "Panel");
  // Turned by 90 degrees around y, forward (0, 0, 1) becomes (1, 0, 0). Added to the position (1,
  // 2, 3), this gives (2, 2, 3).
  EXPECT_NEAR(Distance(panel.ToWorld().Point({0, 0, 1}), {2, 2, 3}), 0, 1e-6);
  const Caption& title = *panel.FindChild("Title")->Find<Caption>();
  const Caption& row = *panel.FindChild("Row/Text")->Find<Caption>();
  EXPECT_EQ(title.Paint, (Color{1, 0, 0, 1}));
  EXPECT_FALSE(row.IsEnabled() || row.Owner().Parent()->IsActive());

  const Panel& parts = *panel.Find<Panel>();
  EXPECT_EQ(parts.Root, &panel);
  EXPECT_EQ(parts.Title->Shown(), "Inventory");
  EXPECT_THAT(parts.Rows, ElementsAre(&row, nullptr, &title));
  EXPECT_EQ(parts.Tale, &Load<Story>("Intro"));
  const auto& all = dynamic_cast<All&>(*parts.Open).Of;
  ASSERT_EQ(all.size(), 4u);
  EXPECT_EQ(dynamic_cast<Level&>(*all[0]).Least, 3);
  EXPECT_EQ(all[1], nullptr);
  EXPECT_EQ(dynamic_cast<Shown&>(*all[2]).Label, &row);
  EXPECT_EQ(dynamic_cast<Level&>(*all[3]).Least, 1);
}

TEST_F(ContentTest, ACopyPointsAtItsOwnInsideAndAtTheSameAssets) {
  Files = {{"Panel", PanelFile}, {"Intro", R"({ "Story": {} })"}};
  World world;
  auto& original = Load<Object>("Panel");
  // Changes made in code after the reading must be copied too, except Shows, which isn't a field.
  // The caption called outside belongs to no tree of the template, so the copies must point at the
  // very same one.
  original.Find<Panel>()->Title = original.FindChild("Row/Text")->Find<Caption>();
  original.FindChild("Title")->Find<Caption>()->Shows = 7;
  Caption outside;
  original.Find<Panel>()->Rows.push_back(&outside);

  // A template in the scene, then a copy of that live object.
  Object& live = world.ActiveScene().Add(original.Clone());
  Object& copy = live.AddChild(live.Clone());
  for (Object* each : {&live, &copy}) {
    const Caption& title = *each->FindChild("Title")->Find<Caption>();
    const Caption& row = *each->FindChild("Row/Text")->Find<Caption>();
    const Panel& panel = *each->Find<Panel>();
    // References into the tree must have moved along: a Root that still meant the template would
    // be wrong here.
    EXPECT_EQ(panel.Root, each);
    EXPECT_EQ(panel.Title, &row);
    EXPECT_THAT(panel.Rows, ElementsAre(&row, nullptr, &title, &outside));
    EXPECT_EQ(dynamic_cast<Shown&>(*dynamic_cast<All&>(*panel.Open).Of[2]).Label, &row);
    EXPECT_EQ(panel.Tale, &Load<Story>("Intro"));
    EXPECT_EQ(title.Value, "Inventory");
    EXPECT_EQ(title.Shows, 0);
    EXPECT_FALSE(row.IsEnabled() || row.Owner().Parent()->IsActive());
    EXPECT_EQ(each->Local(), original.Local());
  }
}

// The second panel is changed where it is used: a given field replaces the old value, a component
// that is missing is added, null removes, and parts reaches children by their path, even the Icon
// that was just added. What isn't mentioned comes from the template.
TEST_F(ContentTest, ATemplateInATemplateKeepsWhatIsNotSaidAnew) {
  Files = {{"Panel", PanelFile},
           {"Intro", R"({ "Story": {} })"},
           {"Window", R"({
             "children": [
               { "template": "Panel" },
               { "template": "Panel", "name": "Second", "position": [0, 0, 0],
                 "Panel": { "Title": "#Window/Panel/Title", "Rows": ["#Second/Title"] },
                 "Caption": { "Value": "added" },
                 "parts": {
                   "Title": { "Caption": { "Value": "Shop" }, "children": [{ "name": "Icon" }] },
                   "Row": null,
                   "Title/Icon": { "active": false }
                 } }
             ] })"},
           {"Room", R"([{ "template": "Window", "parts": { "Second/Title": { "Caption": null } } }])"}};
  const Object& window = Load<Object>("Window");
  EXPECT_THAT(Problems, IsEmpty());
  const Object& first = *window.FindChild("Panel");
  const Object& second = *window.FindChild("Second");
  EXPECT_EQ(first.Find<Panel>()->Title->Shown(), "Inventory");
  EXPECT_EQ(first.Local().Position, (Vector3{1, 2, 3}));

  const Caption& title = *second.FindChild("Title")->Find<Caption>();
  EXPECT_EQ(title.Value, "Shop");
  EXPECT_EQ(title.Paint, (Color{1, 0, 0, 1}));
  EXPECT_EQ(second.Local().Position, Vector3{});
  EXPECT_EQ(second.Local().Rotation, first.Local().Rotation);
  EXPECT_EQ(second.Find<Caption>()->Value, "added");
  EXPECT_EQ(second.FindChild("Row"), nullptr);
  EXPECT_FALSE(second.FindChild("Title/Icon")->IsActive());
  EXPECT_EQ(second.Find<Panel>()->Root, &second);
  // The path starts at the root of the file, so this leads to the Title of the first panel. A list
  // is replaced as a whole: none of the three old rows is left beside the new one.
  EXPECT_EQ(second.Find<Panel>()->Title, first.FindChild("Title")->Find<Caption>());
  EXPECT_THAT(second.Find<Panel>()->Rows, ElementsAre(&title));

  const Object& room = Load<Object>("Room");
  // Parts also reach through two templates: Second comes from Window, and its Title from Panel.
  // Just the Caption is removed, and the object stays.
  EXPECT_EQ(room.FindChild("Second/Title")->Find<Caption>(), nullptr);
  EXPECT_EQ(room.Find<Panel>(), nullptr);
  EXPECT_THAT(Problems, IsEmpty());
}

TEST_F(ContentTest, ATemplateMayReferToOneThatIsMadeOfIt) {
  Files = {{"Row", R"({ "Panel": { "Root": "Window", "Title": "#Row" }, "Caption": { "Value": "3 of 5" } })"},
           {"Window", R"({ "children": [{ "template": "Row" }, { "template": "Row", "Panel": { "Root": "Row" } }] })"}};
  // The two rounds enter the circle at different files, with nothing loaded, because the first
  // file is still unfinished when the other one asks for it.
  for (const char* first : {"Row", "Window"}) {
    Loaded.clear();
    Load(first);
    EXPECT_THAT(Problems, IsEmpty());
    const Object& window = Load<Object>("Window");
    for (const auto& row : window.Children()) {
      EXPECT_EQ(row->Find<Caption>()->Value, "3 of 5") << first;
      EXPECT_EQ(row->Find<Panel>()->Title, row->Find<Caption>()) << first;
    }
    // The first copy keeps what Row says. The second one names Row, which means the template
    // itself and not the copy in the window.
    EXPECT_EQ(window.Children()[0]->Find<Panel>()->Root, &window) << first;
    EXPECT_EQ(window.Children()[1]->Find<Panel>()->Root, &Load<Object>("Row")) << first;
  }
}

TEST_F(ContentTest, AuthoredEventsCallMethodsOfTheirOwnTree) {
  Files = {{"Gate", R"({
              "Door": [{
                "Opened": [["#Other", "Knock", 3.7], ["#Other", "SetActive", 0, false], ["#Other", "Sing"],
                           { "Target": "#Gate", "Method": "Play", "Text": "creak" },
                           { "Target": "#Gate", "Method": "Tell", "Asset": "Intro" }],
                "Swing": [[0, 0, 0, 2], [0.5, 1]], "Notes": [[1, 3, 1], ["a", "b", "c", "d"]], "Seen": ["Ground"]
              }, {}],
              "children": [{ "name": "Other", "Door": {} }]
            })"},
           {"Intro", R"({ "Story": {} })"}};
  World world;
  Object& gate = world.ActiveScene().Add(Load<Object>("Gate").Clone());
  EXPECT_THAT(Problems, IsEmpty());
  ASSERT_EQ(gate.FindAll<Door>().size(), 2u);
  Door& door = *gate.Find<Door>();
  Door& other = *gate.Children()[0]->Find<Door>();
  // Halfway between the keys (0, 0) and (0.5, 1), a straight line gives 0.5. On the cubic curve,
  // the slope 2 at the start adds 2 * 0.5 * 0.125 = 0.125, and the flat end adds nothing, which
  // makes 0.625.
  EXPECT_NEAR(door.Swing.At(0.25f), 0.625f, 1e-6);
  EXPECT_EQ(door.Notes.Count(), 2u);
  // Keys and values are stored as two lists. The key 1 comes twice, and the later value "c" wins
  // over "a", while "d" has no key and is dropped.
  EXPECT_EQ(*door.Notes.Find(1), "c");
  EXPECT_EQ(door.Seen.Bits, 1u << LayerNumber("Ground"));

  std::string logged;
  const Framework::Listener log(Log::Written(), [&](const LogEntry& entry) { logged += entry.Text; });
  const Framework::Listener listener(door.Opened, [&] { door.Heard += " then code"; });
  door.Open();
  EXPECT_EQ(door.Heard, "open creak Intro then code");
  // A method is called on the components of the target that have it, here both Doors of the gate,
  // though just the first was opened.
  EXPECT_EQ(gate.FindAll<Door>()[1]->Heard, "creak Intro");
  // The 3.7 in the file is cut to the int that Knock takes.
  EXPECT_EQ(other.Heard, "3 knocks ");
  EXPECT_FALSE(other.Owner().IsActive());
  // A method that doesn't exist is noticed when the event is raised and not when the file is read,
  // and the calls after it still run.
  EXPECT_EQ(logged, "Other (Object) has no method \"Sing\".");

  // The copy calls its own parts, and nobody else's listeners.
  Door& copy = *world.ActiveScene().Add(gate.Clone()).Find<Door>();
  copy.Open();
  EXPECT_EQ(copy.Heard, "open creak Intro");
  EXPECT_EQ(other.Heard, "3 knocks ");
}

TEST_F(ContentTest, DataAssetsHoldOthersAndReferToEachOther) {
  Files = {{"Intro", R"({ "Story": {
              "Commands": [{ "Say": { "name": "Hello", "Term": "hi" } }, null, { "Command": {} }, "Outro/Bye"],
              "Next": "Outro", "Scenery": "Tree" } })"},
           {"Outro", R"({ "Story": { "Next": "Intro", "Commands": [{ "Say": { "name": "Bye", "Delay": 2 } }] } })"},
           {"Tree", R"({ "name": "Oak" })"}};
  auto& intro = Load<Story>("Intro");
  auto& outro = Load<Story>("Outro");
  EXPECT_THAT(Problems, IsEmpty());
  EXPECT_EQ(intro.Name(), "Intro");
  EXPECT_EQ(intro.Next, &outro);
  EXPECT_EQ(outro.Next, &intro);
  // The name given in the file goes before the key Tree. Intro gives none, and so is called like
  // its file.
  EXPECT_EQ(intro.Scenery->Name(), "Oak");
  ASSERT_EQ(intro.Commands.size(), 4u);
  EXPECT_EQ(dynamic_cast<Say&>(*intro.Commands[0]).Term, "hi");
  EXPECT_FALSE(intro.Commands[1]);
  EXPECT_EQ(intro.Commands[3], &Load<Say>("Outro/Bye"));
  EXPECT_EQ(intro.Commands[3]->Delay, 2);

  std::unique_ptr<DataAsset> copy = Clone<DataAsset>(intro);
  EXPECT_EQ(copy->Name(), "Intro");
  EXPECT_EQ(dynamic_cast<Story&>(*copy).Commands, intro.Commands);
  const Ref<DataAsset> reference = copy.get();
  copy.reset();
  EXPECT_FALSE(reference);
}

TEST(Classes, AreFoundByNameAndByBase) {
  const std::string story = "Engine::(anonymous namespace)::Story";
  EXPECT_EQ(Class::Find("Story"), &Class::Of<Story>());
  EXPECT_EQ(Class::Find(story), &Class::Of<Story>());
  EXPECT_EQ(Class::Find("story"), nullptr);
  EXPECT_EQ(Class::FindIgnoringCase("sTORY"), &Class::Of<Story>());
  EXPECT_EQ(Class::Find("Condition"), nullptr);  // not registered
  // Sorted by name, and not in the order of registration, which is Level, Shown, All.
  EXPECT_THAT(Class::DerivedFrom(typeid(Condition)),
              ElementsAre(&Class::Of<All>(), &Class::Of<Level>(), &Class::Of<Shown>()));
  EXPECT_THAT(Class::DerivedFrom(typeid(ILabel)), ElementsAre(&Class::Of<Caption>()));
}

// The tree of the whole file is made first, and its fields are read after that, so a field can
// refer to an object further down. This is why the misspelled field of object 0 is listed after
// the faults in the children of object 2. The mistake in Loop, which is reached through Tale,
// comes last.
TEST_F(ContentTest, TellsEachMistakeWithItsPlaceAndGoesOn) {
  Files = {{"Broken", R"([
              { "name": "A", "actve": true, "Txt": {}, "Story": {}, "layer": 5,
                "Caption": { "Valu": "x", "Value": 3, "Paint": [1, 2, 3, 4, 5] } },
              { "name": "B", "template": "Nowhere", "parts": { "Lost": {} } },
              { "name": "C", "Panel": { "Root": "#Twin", "Title": "#A/Far", "Rows": ["#B", 5, "Tale"], "Tale": "Gone",
                "Open": { "Closed": {} } },
                "children": [{ "name": "Twin" }, { "name": "Twin" }, 7] },
              { "name": "D", "Caption": { "Value": "good" } }
            ])"},
           {"Tale", R"({ "Story": { "Next": "Tale", "Scenery": "Loop" } })"},
           {"Loop", R"({ "children": [{ "template": "Loop" }] })"}};
  EXPECT_EQ(Load("Broken"), nullptr);
  EXPECT_THAT(
      Problems,
      ElementsAre("Broken/0/actve: is neither a property of objects nor a component class",
                  "Broken/0/Txt: is neither a property of objects nor a component class",
                  "Broken/0/Story: is neither a property of objects nor a component class",
                  "Broken/0/layer: expected a text, not 5", "Broken/1: there is no template \"Nowhere\"",
                  "Broken/1/parts/Lost: there is no object called \"Lost\"",
                  "Broken/2/children/2: expected an object in braces",
                  "Broken/0/Caption: Caption has no field \"Valu\"", "Broken/0/Caption/Value: expected a text, not 3",
                  "Broken/0/Caption/Paint: expected fields in braces, not array",
                  "Broken/2/Panel/Root: there are several objects called \"Twin\"",
                  "Broken/2/Panel/Title: there is no object called \"A/Far\"",
                  "Broken/2/Panel/Rows/0: B (Object) is no Caption",
                  "Broken/2/Panel/Rows/1: expected the name of what is referred to",
                  "Broken/2/Panel/Rows/2: Tale (Story) is no Caption", "Broken/2/Panel/Tale: there is no \"Gone\"",
                  "Broken/2/Panel/Open: \"Closed\" is not a kind of Condition",
                  "Loop/children/0: there is no template \"Loop\""));
  // B stays although its template is missing, and D isn't harmed by the mistakes before it.
  ASSERT_EQ(Loaded["Broken"].Objects.size(), 4u);
  EXPECT_EQ(Loaded["Broken"].Objects[3]->Find<Caption>()->Value, "good");
}

TEST(ContentText, TellsTheLineOfAMistakeAndThatAfterWhichABraceIsMissing) {
  const struct {
    const char *Text, *Problem;
  } cases[] = {
      {"{\n  \"name\": }  // comments are fine", "parse error at line 2, column 11"},
      {"{\n  \"A\": {\n    \"x\": { \"y\": \"}\" }\n  \"B\": {}\n}\n", "before line 4 don't match"},
      {"{\n  \"A\": {\n    \"x\": [1,\n          2],\n  },\n  \"B\": {\n}\n", "before line 7 don't match"},
      {"{\n  \"A\": {}\n  },\n  \"B\": {}\n}\n", "before line 4 don't match"},
      {"{\n  \"A\": {\n    \"x\": 1 }, \"B\": {\n    \"y\": {\n    \"z\": 1 } },\n  \"C\": {\n  \"D\": {}\n}\n",
       "before line 7 don't match"},
  };
  for (const auto& [text, problem] : cases) {
    try {
      Framework::ParseJson(text);
      ADD_FAILURE() << text;
    } catch (const Framework::FormatError& error) {
      EXPECT_THAT(error.what(), testing::HasSubstr(problem)) << text;
    }
  }

  // A set is only skimmed until something of it is loaded.
  const TemporaryFolder folder;
  // The unnamed stream is closed at the end of this statement, so the text is in the file before
  // the index reads it.
  std::ofstream(folder / "Kit.set.json") << cases[1].Text;
  std::string logged;
  const Framework::Listener log(Log::Written(), [&](const LogEntry& entry) { logged += entry.Text; });
  const ContentIndex index(folder);
  EXPECT_THAT(logged, testing::AllOf(testing::HasSubstr("Kit.set.json"), testing::HasSubstr(cases[1].Problem)));
}

}  // namespace
}  // namespace Engine
