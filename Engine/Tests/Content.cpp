#include <gmock/gmock.h>

#include <map>
#include <nlohmann/json.hpp>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Content/ContentReader.h"
#include "Engine/Objects/World.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct ILabel {
  virtual ~ILabel() = default;
  virtual std::string Shown() const = 0;
};

struct Text : Component, ILabel {
  std::string Value = "none";
  Color Paint;
  int Shows = 0;  // not stored

  std::string Shown() const override { return Value; }
  static void DeclareFields(Framework::Fields<Text> fields) {
    fields("Value", &Text::Value);
    fields("Paint", &Text::Paint);
  }
};

// One of several classes, which may hold others.
struct Condition {
  virtual ~Condition() = default;
  static void DeclareFields(Framework::Fields<Condition>) {}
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
  static void DeclareFields(Framework::Fields<Say> fields) {
    Command::DeclareFields(fields);
    fields("Term", &Say::Term);
  }
};
struct Story : DataAsset {
  std::vector<Ref<Command>> Commands;
  Ref<Story> Next;
  Ref<Object> Scenery;
  static void DeclareFields(Framework::Fields<Story> fields) {
    fields("Commands", &Story::Commands);
    fields("Next", &Story::Next);
    fields("Scenery", &Story::Scenery);
  }
};

struct Panel : Component {
  Ref<Object> Root;
  Ref<ILabel> Title;
  std::vector<Ref<Text>> Rows;
  Ref<Story> Tale;
  std::unique_ptr<Condition> Open;

  static void DeclareFields(Framework::Fields<Panel> fields) {
    fields("Root", &Panel::Root);
    fields("Title", &Panel::Title);
    fields("Rows", &Panel::Rows);
    fields("Tale", &Panel::Tale);
    fields("Open", &Panel::Open);
  }
};

const Register<Text, Level, Shown, All, Command, Say, Story, Panel> classes;

// Files by key, loaded when they are first asked for.
class ContentTest : public testing::Test {
 protected:
  Entity* Load(std::string_view key) {
    const std::string name(key.substr(0, key.find('/')));
    if (!Files.contains(name)) return nullptr;
    const auto [loaded, isNew] = Loaded.try_emplace(name);
    if (isNew) {
      for (const std::string& problem : ReadContent(ParseContent(Files[name]), name, loaded->second,
                                                    [&](std::string_view other) { return Load(other); })) {
        Problems.push_back(name + problem);
      }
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
};

constexpr const char* PanelFile = R"({
  "position": [1, 2, 3], "rotation": [0, 90, 0],
  "Panel": {
    "Root": "#Panel", "Title": "#Title", "Rows": ["#Row/Text", null, "#Title"], "Tale": "Intro",
    "Open": { "All": { "Of": [{ "Level": { "Least": 3 } }, null, { "Shown": { "Label": "#Row/Text" } }, "Level"] } }
  },
  "children": [
    { "name": "Title", "Text": { "Value": "Inventory", "Paint": [1, 0, 0] } },
    { "name": "Row", "active": false, "children": [{ "name": "Text", "Text": { "enabled": false } }] }
  ]
})";

TEST_F(ContentTest, ReadsATemplate) {
  Files = {{"Panel", PanelFile}, {"Intro", R"({ "Story": {} })"}};
  const Object& panel = Load<Object>("Panel");
  EXPECT_THAT(Problems, IsEmpty());

  EXPECT_EQ(panel.Name(), "Panel");
  EXPECT_NEAR(Distance(panel.ToWorld().Point({0, 0, 1}), {2, 2, 3}), 0, 1e-6);
  const Text& title = *panel.FindChild("Title")->Find<Text>();
  const Text& row = *panel.FindChild("Row/Text")->Find<Text>();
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
  original.Find<Panel>()->Title = original.FindChild("Row/Text")->Find<Text>();
  original.FindChild("Title")->Find<Text>()->Shows = 7;
  Text outside;
  original.Find<Panel>()->Rows.push_back(&outside);

  // A template in the scene, then a copy of that live object.
  Object& live = world.ActiveScene().Add(original.Clone());
  Object& copy = live.AddChild(live.Clone());
  for (Object* each : {&live, &copy}) {
    const Text& title = *each->FindChild("Title")->Find<Text>();
    const Text& row = *each->FindChild("Row/Text")->Find<Text>();
    const Panel& panel = *each->Find<Panel>();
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

}  // namespace
}  // namespace Engine
