/*
 * Checks records that describe themselves: DeclareFields names the members, and DeclareVariants
 * names the kinds an owning pointer can hold. From these declarations come deep copies, printed
 * text, and JSON in both directions. JsonFieldReader gathers mistakes with their places and goes
 * on, while FromJson throws a FormatError. The types declared here cover two bases, nested owned
 * records, tags used twice, and maps that keep their order.
 */
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"
#include "Orvane.Framework/Fields/JsonText.h"
#include "Orvane.Framework/Fields/Records.h"

namespace Framework {
namespace {

enum class Color { Red = 1, Green = 2 };

struct Shape {
  virtual ~Shape() = default;
  Color Paint = Color::Red;
  // The third argument is what a reader sets when the field is missing. It differs from the
  // initial Red of the member, so the tests can tell which of the two was used.
  static void DeclareFields(Fields<Shape> fields) { fields("paint", &Shape::Paint, Color::Green); }
  static void DeclareVariants(Variants<std::unique_ptr<Shape>> variants);
};
struct Named {
  virtual ~Named() = default;
  std::string Name;
  static void DeclareFields(Fields<Named> fields) { fields("name", &Named::Name); }
};
struct Group : Shape, Named {
  std::vector<std::unique_ptr<Shape>> Parts;
  OrderedMap<int, std::string> Notes;
  static void DeclareFields(Fields<Group> fields) {
    Shape::DeclareFields(fields);
    Named::DeclareFields(fields);
    fields("parts", &Group::Parts);
    fields("notes", &Group::Notes);
  }
};
// Defined down here because Group derives from Shape and is not complete before this point.
void Shape::DeclareVariants(Variants<std::unique_ptr<Shape>> variants) {
  variants.Add<Group>("group");
  variants.Add<Shape>("shape");
}

TEST(Fields, CopyReachesTheMembersOfEveryBaseAndOwnedRecord) {
  Group house;
  house.Paint = Color::Green;
  house.Name = "house";
  house.Notes.Set(7, "old");
  house.Notes.Set(2, "big");
  auto roof = std::make_unique<Group>();
  roof->Name = "roof";
  house.Parts.push_back(std::move(roof));
  house.Parts.push_back(std::make_unique<Shape>());
  house.Parts.push_back(nullptr);

  Group copy;
  CopyFields(copy, house);
  EXPECT_EQ(Print(copy),
            "Group { paint = Green, name = house, parts = [Group { paint = Red, name = roof, parts = [], notes = {} }, "
            "Shape { paint = Red }, ], notes = {7: old, 2: big} }");

  // The copy owns records of its own, so a new name there must not reach the original.
  dynamic_cast<Group&>(*copy.Parts[0]).Name = "floor";
  EXPECT_EQ(dynamic_cast<Group&>(*house.Parts[0]).Name, "roof");
}

TEST(JsonFieldReader, FillsRecords) {
  JsonFieldReader reader(JsonFieldReader::Gaps::Keep);
  Group house;
  // With Gaps::Keep a missing field without a declared default leaves the member as it was, so
  // this name survives the read.
  house.Name = "house";
  // The ordered form of the parser is needed: the plain one sorts keys, and "2" would come before
  // "7" in the notes. A kind is given as an object with its tag as the key, or as the bare tag
  // when no fields are set; null gives an empty pointer.
  reader.Read(nlohmann::ordered_json::parse(R"({
    "paint": "Red", "notes": {"7": "old", "2": "big"}, "parts": [{"group": {"name": "roof"}}, "shape", null]
  })"),
              house);
  EXPECT_THAT(reader.Problems(), testing::IsEmpty());
  EXPECT_EQ(Print(house),
            "Group { paint = Red, name = house, parts = [Group { paint = Green, name = roof, parts = [], notes = {} }, "
            "Shape { paint = Green }, ], notes = {7: old, 2: big} }");
}

TEST(JsonFieldReader, TellsAllMistakesWithTheirPlaces) {
  JsonFieldReader reader(JsonFieldReader::Gaps::Report);
  Group house;
  // One document with many mistakes: each is reported, and reading goes on with the next field.
  // The number for paint lies above 2147483647, the largest of 32 bits.
  reader.Read(nlohmann::ordered_json::parse(R"({
    "paint": 3000000000, "colour": 1, "notes": {"seven": "old", "2": 2},
    "parts": [{"group": {"name": "roof", "paint": "Blue", "parts": {}, "notes": {}}}, "circle", {"group": {}, "shape": {}}, null, 5]
  })"),
              house);
  // Unknown fields come first, then the fields in the order of their declaration, so those of
  // notes come last although the text has them before parts. With Gaps::Report a null part is a
  // mistake too.
  EXPECT_THAT(
      reader.Problems(),
      testing::ElementsAre(  //
          "/: unknown field \"colour\"", "/paint: expected a whole number of 32 bits, not 3000000000",
          "/: missing field \"name\"", "/parts/0/group/paint: expected a member of the enumeration, not \"Blue\"",
          "/parts/0/group/parts: expected a list, not object", "/parts/1: \"circle\" is not a kind of Shape",
          "/parts/2: expected one kind of Shape, as {\"kind\": {fields}}",
          "/parts/3: expected one kind of Shape, as {\"kind\": {fields}}",
          "/parts/4: expected one kind of Shape, as {\"kind\": {fields}}",
          "/notes/seven: expected a whole number of 32 bits, not \"seven\"", "/notes/2: expected a text, not 2"));
}

struct Door {
  virtual ~Door() = default;
  static void DeclareFields(Fields<Door>) {}
  static void DeclareVariants(Variants<std::unique_ptr<Door>> variants) {
    variants.Add<Door>("door");
    // The same tag again, without an alias, so a text "door" could mean either. Reading throws
    // instead of choosing one.
    variants.Add<Door>("door");
  }
};

TEST(Fields, RefuseKindsThatTextCannotTellApart) {
  std::unique_ptr<Door> door;
  EXPECT_THROW(JsonFieldReader(JsonFieldReader::Gaps::Keep).Read("door", door), ArgumentError);
}

struct Gate {
  virtual ~Gate() = default;
  static void DeclareFields(Fields<Gate>) {}
  static void DeclareVariants(Variants<std::unique_ptr<Gate>> variants);
};
struct BackGate : Gate {};
void Gate::DeclareVariants(Variants<std::unique_ptr<Gate>> variants) {
  variants.Add<Gate>("gate");
  // The second argument is the alias that stands for this kind in text, since the tag itself
  // already means Gate.
  variants.Add<BackGate>("gate", "back_gate");
}

TEST(Fields, NameTheSecondKindOfATagByItsAlias) {
  std::unique_ptr<Gate> gate;
  JsonFieldReader reader(JsonFieldReader::Gaps::Keep);
  reader.Read("back_gate", gate);
  EXPECT_TRUE(dynamic_cast<BackGate*>(gate.get()));
  // The second read into the same pointer must put a plain Gate in place of the BackGate.
  reader.Read("gate", gate);
  EXPECT_FALSE(dynamic_cast<BackGate*>(gate.get()));
}

struct Score {
  // These initial values are what a record read by FromJson keeps where the text has no such
  // field.
  std::string Player = "nobody";
  std::int64_t Points = 7;
  static void DeclareFields(Fields<Score> fields) {
    fields("player", &Score::Player);
    fields("points", &Score::Points);
  }
  bool operator==(const Score&) const = default;
};
struct Saved {
  std::vector<Score> Scores;
  OrderedMap<std::string, double> Weights;
  OrderedMap<int, std::string> Notes;
  std::optional<std::string> Title;
  Color Paint = Color::Green;
  Date Day{};
  static void DeclareFields(Fields<Saved> fields) {
    fields("scores", &Saved::Scores);
    fields("weights", &Saved::Weights);
    fields("notes", &Saved::Notes);
    fields("title", &Saved::Title);
    fields("paint", &Saved::Paint);
    fields("day", &Saved::Day);
  }
};

TEST(Fields, RecordsComeBackFromTheirJsonText) {
  Saved saved;
  // The number is odd and far above 2 to the power of 53, so it would be rounded if it passed
  // through a double. The text needs escapes for its quote and line break, and the second score is
  // all defaults.
  saved.Scores = {{"Zoë \"\n", -9'000'000'000'000'000'001}, {}};
  saved.Weights.Set("a/b", 0.1);
  // JSON keys are texts, so a negative number has to survive being turned into one and back.
  saved.Notes.Set(-3, "below");
  saved.Paint = Color::Red;
  saved.Day = Date(std::chrono::milliseconds(1'700'000'000'123));
  const auto read = FromJson<Saved>(ToJson(saved));
  ASSERT_TRUE(read);
  EXPECT_EQ(read->Scores, saved.Scores);
  // Saved has no comparison of its own, so its printed form stands in for one and covers the
  // remaining fields, with the unset title among them.
  EXPECT_EQ(Print(*read), Print(saved));
}

TEST(Fields, JsonTextOfAnotherVersionIsRead) {
  // Fields that the record does not know are skipped, and those missing keep their defaults, so
  // Points becomes 3 and Player stays "nobody".
  EXPECT_EQ(FromJson<Score>(R"({"points": 3, "rank": {"name": "new"}})"), (Score{"nobody", 3}));
  EXPECT_EQ(FromJson<Score>("null"), std::nullopt);
  // 100,000 nested lists could exhaust the stack of a reader that calls itself for each level. The
  // result must be a FormatError like the others.
  const std::string deep = R"({"player": )" + std::string(100'000, '[') + std::string(100'000, ']') + "}";
  // Even the unknown field "rank" must hold a number that fits, and a field given twice is refused
  // even when both values agree.
  for (const std::string_view broken : {"", "{", "[1, 2, 3]", R"({"points": "3"})", R"({"player": null})", "\"\xff\"",
                                        R"({"rank": 1e999})", R"({"points": 1, "points": 1})", deep.c_str()}) {
    EXPECT_THROW(FromJson<Score>(broken), FormatError) << broken;
  }
}

}  // namespace
}  // namespace Framework
