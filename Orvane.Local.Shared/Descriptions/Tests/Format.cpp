/*
 * Pins down how descriptions look as JSON, as bytes and in a player's deltas, and checks how the
 * rules answer bad configurations. Format walks the types from Metadata and yields a text to
 * compare with Format.txt, along with the families it met. CollectKinds walks values that were
 * read, so that a test can tell whether made-up configurations held every kind of those families.
 * Other tests compare with bytes written by hand. The last ones give broken or random
 * configurations to a player, where an error is an accepted answer.
 */
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gmock/gmock.h>

#include <fstream>
#include <set>
#include <sstream>

#include "Orvane.Framework/Fields/JsonFieldWriter.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Tests/Samples.h"
#include "Orvane.Local.Shared/Randoms/RandomRewards.h"
#include "Orvane.Local.Shared/Schedules/SchedulePredicates.h"
#include "Orvane.Local.Shared/Serialization/BinarySerializer.h"
#include "Orvane.Local.Shared/Stashes/StashData.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace Zendrik::Shared {

namespace {

using namespace Framework;
using Json = nlohmann::ordered_json;

// Everything that the configuration's file can hold, found by following the fields from its root.
class Format {
 public:
  // The fields of Metadata come first, then each family in the order in which it was first met. So
  // a new field in the middle can also move whole families in the text.
  Format() {
    Text = "Metadata\n";
    for (const Field& field : FieldsOf<Metadata>()) Text += fmt::format("  {}:{}\n", field.Name, Describe(*field.Type));
    // Called just to put PayResult into Objects, since no field of Metadata leads to it. The
    // returned name is dropped.
    Describe(FieldTypeOf<PayResult>::Type);
    // Describe appends each family that it meets for the first time, so Objects grows while this
    // loop runs. An index survives that, where an iterator would not. The loop ends once no family
    // leads to a new one.
    for (std::size_t i = 0; i < Objects.size(); ++i) {
      const VariantList& family = Objects[i]->Variants();
      Text += TypeName(*family.Base) + (family.IsFamily ? "\n" : "");
      // The number is the kind's place in its family, so a kind inserted in the middle would
      // renumber all those after it.
      for (int index = 0; const Variant& kind : family.Items) {
        if (family.IsFamily) Text += fmt::format("  {} {} {}", index++, kind.Tag, TypeName(*kind.Type));
        Text += Describe(kind.Fields()) + "\n";
      }
    }
  }

  std::vector<const ObjectType*> Objects;
  std::string Text;

 private:
  std::string Describe(const FieldList& fields) {
    std::vector<std::string> parts;
    for (const Field& field : fields) parts.push_back(fmt::format("{}:{}", field.Name, Describe(*field.Type)));
    return fmt::format("({})", fmt::join(parts, " "));
  }
  // Records, lists and maps are spelled out in place, while an object is given by the name of its
  // base and gets its own lines later.
  std::string Describe(const FieldType& type) {
    switch (type.Kind) {
      case FieldKind::Record:
        return Describe(static_cast<const RecordType&>(type).Fields());
      case FieldKind::List:
        return "[" + Describe(static_cast<const ListType&>(type).Element) + "]";
      case FieldKind::Map: {
        const auto& map = static_cast<const MapType&>(type);
        // This needs its own statement. Describe may append to Objects, and C++ doesn't fix which
        // operand of + is evaluated first, so within one expression the order of families could
        // differ between compilers.
        const std::string key = Describe(map.Key);
        return "{" + key + "=" + Describe(map.Value) + "}";
      }
      case FieldKind::Object: {
        const auto& object = static_cast<const ObjectType&>(type);
        // Listing each family once, and writing just its name here, also ends the walk for
        // families that contain themselves, such as a reward made of rewards.
        if (std::ranges::find(Objects, &object) == Objects.end()) Objects.push_back(&object);
        return TypeName(*object.Variants().Base);
      }
      default:
        return EnumName(type.Kind);
    }
  }
};

// Files and servers that are out there rely on every line of it.
TEST(Format, IsAsWrittenDown) {
  std::ifstream written("Orvane.Local.Shared/Descriptions/Tests/Format.txt");
  std::istringstream format(Format().Text);
  // Runs until both texts have ended. If one is shorter, its missing line is read as an empty one
  // and compared with the other's text, so lines missing at the end are noticed too.
  for (int number = 1; format || written; ++number) {
    std::string line, writtenLine;
    std::getline(format, line);
    std::getline(written, writtenLine);
    ASSERT_EQ(line, writtenLine) << "Line " << number << " of Format.txt: a new kind has its line there, at the end of "
                                 << "its family. No other may change.";
  }
}

// Declared ahead because the two overloads call each other: a record leads to its fields, and a
// field may hold a record.
void CollectKinds(const FieldType& type, const void* value, std::set<const Variant*>& kinds);

void CollectKinds(const FieldList& fields, const void* record, std::set<const Variant*>& kinds) {
  for (const Field& field : fields) CollectKinds(*field.Type, field.In(record), kinds);
}

// Follows a value in memory by means of its type, and adds the kind of each object on the way.
// Plain values such as numbers and texts add nothing.
void CollectKinds(const FieldType& type, const void* value, std::set<const Variant*>& kinds) {
  if (type.Kind == FieldKind::Record) {
    CollectKinds(static_cast<const RecordType&>(type).Fields(), value, kinds);
  } else if (type.Kind == FieldKind::List) {
    const auto& list = static_cast<const ListType&>(type);
    // Elements lie Size bytes apart from the first one, so with a Size of 16 the third starts at
    // byte 32.
    for (std::size_t i = 0; i < list.Count(value); ++i)
      CollectKinds(list.Element, static_cast<const std::byte*>(list.First(value)) + i * list.Element.Size, kinds);
  } else if (type.Kind == FieldKind::Map) {
    const auto& map = static_cast<const MapType&>(type);
    // Just the held values are followed, not the keys.
    map.ForEach(value, [&](const void*, const void* held) { CollectKinds(map.Value, held, kinds); });
  } else if (type.Kind == FieldKind::Object) {
    const std::type_info* held;
    // Get also sets `held` to the type of the object, which then selects the kind whose fields fit
    // that object.
    const void* object = static_cast<const ObjectType&>(type).Get(value, held);
    const Variant* kind = static_cast<const ObjectType&>(type).Variants().Find(*held);
    kinds.insert(kind);
    CollectKinds(kind->Fields(), object, kinds);
  }
}

// Each seed makes one configuration, which must be the same after it was read and written back.
// Over all seeds, every kind must turn up at least once, so a new kind that the samples miss fails
// here by name.
TEST(Format, TakesEveryKindFromJsonToTheFileAndBack) {
  std::set<const Variant*> met;
  for (int seed = 0; seed < 6; ++seed) {
    const Json authored = Samples(seed, {"a", "b", "c", "d", "e", "f", "g", "h"}).Of(FieldTypeOf<Metadata>::Type);
    const TestConfiguration read(authored.dump());
    const Metadata& metadata = read;
    // Json::diff gives a list of patch steps, which is empty for equal documents. On failure, the
    // message shows just the places that differ.
    ASSERT_EQ(Json::diff(authored, JsonFieldWriter().Write(FieldTypeOf<Metadata>::Type, &metadata)).dump(), "[]");
    CollectKinds(FieldsOf<Metadata>(), &metadata, met);
  }
  // The loop binds to a member of the temporary Format, which keeps the whole Format alive until
  // the loop ends.
  for (const ObjectType* object : Format().Objects) {
    if (object == &FieldTypeOf<PayResult>::Type) continue;
    for (const Variant& kind : object->Variants().Items) EXPECT_TRUE(met.contains(&kind)) << TypeName(*kind.Type);
  }

  // No description holds these. Two of them are read as the kind before them.
  const VariantList& payments = FieldTypeOf<PayResult>::Type.Variants();
  for (const Variant& kind : payments.Items) {
    const Json authored = Samples(2, {"a"}).Of(payments, kind);
    const auto read = FromJson<PayResult>(authored.dump());
    const Json written = JsonFieldWriter().Write(FieldTypeOf<PayResult>::Type, &read);
    EXPECT_EQ(written.begin().key(), kind.Tag == "blackboard"         ? "counter"
                                     : kind.Tag == "afk_success_skip" ? "afk_fail_skip"
                                                                      : kind.Tag);
    // The front is the value under the tag. It must survive even where the tag changes: a
    // "blackboard" comes back as a "counter" with the same content.
    if (kind.Tag != "composite") EXPECT_EQ(written.front(), authored.front());
  }
}

// Spaces may stand between bytes but not inside one: at a space the index moves by one, otherwise
// by two digits. So "66 03" gives 102 and 3.
Bytes FromHex(std::string_view hex) {
  Bytes bytes;
  for (std::size_t i = 0; i < hex.size(); i += hex[i] == ' ' ? 1 : 2) {
    if (hex[i] != ' ')
      bytes.push_back(static_cast<std::uint8_t>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16)));
  }
  return bytes;
}

// Worked out by hand. Numbers have their lowest byte first; a text is four bytes of twice its length plus one, and its
// letters follow the group of eight bytes that holds those.
TEST(Format, HasTheseBytes) {
  using Serialization::CompileJson;
  EXPECT_EQ(CompileJson<Descriptions<CounterDescription>>(R"({"f": {"bool": {"default_value": 1}}})"),
            FromHex("01000000 03000000 66 03000000"
                    "08000000 0000000000000000 08000000 ffffffffffffff7f"
                    "08000000 0100000000000000 08000000 0100000000000000"));
  EXPECT_EQ(CompileJson<AmountPointer>(R"({"first_schedule_next_ts": {"next_state": ["Active", "Completed"]}})"),
            FromHex("26000000 03000000 02000000 02 04"));
  // The ten letters of "max_rating" give a length of 2 * 10 + 1 = 21, which is 15 in hexadecimal.
  EXPECT_EQ(CompileJson<AmountPointer>(R"({"statistic": "max_rating"})"),
            FromHex("27000000 15000000 6d61785f726174696e67"));
  EXPECT_EQ(CompileJson<AmountPointer>(R"({"add": ["paths_passed", "path_index"]})"),
            FromHex("03000000 21000000 22000000"));
  EXPECT_EQ(CompileJson<TriggerPointer>(R"({"quest": ["q", "claim"]})"),
            FromHex("07000000 03000000 71 0b000000 00000000 636c61696d"));
  EXPECT_EQ(CompileJson<RewardPointer>(R"({"probability": ["r", 0.1, "empty"]})"),
            FromHex("08000000 03000000 72 cdcccc3d 07000000"));
  // Metadata has 53 collections, and each empty one takes four zero bytes. A further collection
  // changes this number.
  EXPECT_EQ(CompileJson<Metadata>("{}"), Bytes(53 * 4));

  const Bytes twoDefaults =
      FromHex("01000000 03000000 66 03000000 0a000000 0a000000 0a000000 08000000 0100000000000000");
  BinaryReadStream stream(twoDefaults);
  Descriptions<CounterDescription> counters;
  ASSERT_TRUE(Serialization::TryDeserialize(stream, counters));
  EXPECT_TRUE(Amount::IsPrimitive(counters.Get("f").DefaultValue.get())) << "the second one stays";
}

// A delta has a mark for each child of a record, in their order.
TEST(Format, HasTheChildrenOfAPlayerInTheirPlaces) {
  TestPlayer player(
      R"({"builders": {"camp": {"next_builder_action": "next", "raid_availability_requirement": "true"}}})");
  BinaryWriteStream delta;
  // Writes false for each child that is passed over and true for the wanted one, then leaves `at`
  // behind it. With `at` at 1 and child 3, it writes false, false, true, and `at` becomes 4.
  const auto skipTo = [&](int& at, int child) {
    for (; at <= child; ++at) delta.WriteBool(at == child);
  };
  int root = 1, shared = 1, time = 1;
  skipTo(root, 3);
  // The marks of the inner record follow at once after its own mark in the root. After child 16
  // the root goes on without further marks, so this must be the inner record's last child.
  skipTo(shared, 16);
  delta.WriteBool(true);
  delta.WriteString("1.0");
  skipTo(root, 8);
  skipTo(time, 1);
  delta.WriteLong(777, 0, 253402300799999);
  delta.WriteBool(false);
  skipTo(root, 33);
  delta.WriteBool(true);
  skipTo(root, 42);
  delta.WriteInt(1, 0, MaxInt);
  delta.WriteBool(true);
  delta.WriteString("forest");
  // Stands right behind the delta. If ReadDelta took too many or too few bits, this number would
  // not come back below.
  delta.WriteInt(12345);

  const Bytes bytes = delta.ToArray();
  BinaryReadStream stream(bytes);
  ASSERT_TRUE(player.User.ReadDelta(stream));
  EXPECT_EQ(player.User.ReadOnly().FirstVersion.Value(), "1.0");
  EXPECT_EQ(player.User.Time().Now(), 777);
  EXPECT_EQ(player.User.LastCompletedBuilder().Value(), &player.Configuration.Builders.Get("camp"));
  EXPECT_TRUE(player.User.IsVisitedBiome("forest"));
  std::int32_t after = 0;
  EXPECT_TRUE(stream.TryReadInt(after) && after == 12345) << "nothing follows the last child";
}

TEST(BrokenConfigurations, AreNamed) {
  // Each pair has the inside of a configuration and the start of its error. Each of the three
  // circles runs through a single description, so it is known beforehand which one Nesting will
  // name.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {R"("actions": {"go": {"reward": {"counter": ["gold", 1]}}})", "has not CounterDescription with id 'gold'"},
      {R"("actions": {"go": {"reward": {"conter": ["gold", 1]}}})",
       "/actions/go/reward: \"conter\" is not a kind of Reward"},
      {R"("counters": {"a": "default", "b": {"default": {"default_value": "a"}}})",
       "The player's \"counters\" is asked for before it is built"},
      {R"("stats": {"a": [{"add": [1, {"stat": "a"}]}]}, "actions": {"go": {"reward": {"repeated_reward": [{"stat": "a"}, "empty"]}}})",
       "A circle of references leads to StatDescription 'a'"},
      {R"("counters": {"a": {"recovery": {"recovery_ms": "a", "recovery_amount": 1, "max_recovery_amount": 1}}}, "actions": {"go": {"price": {"counter": ["a", 1]}}})",
       "A circle of references leads to RecoveryCounterDescription 'a'"},
      {R"("schedules": {"s": [{"schedule_next_ts": "s"}]}, "actions": {"go": {"requirement": {"schedule": "s"}}})",
       "A circle of references leads to ScheduleDescription 's'"},
      {R"("schedules": {"s": [0, true, [{"schedule_gap": 0}]]}, "actions": {"go": {"requirement": {"schedule": "s"}}})",
       "The schedule 's' has no range at 0"},
      {R"("stashes": {"s": {}}, "actions": {"go": {"requirement": {"stash_requirement": ["s", {"range": [0, 1, "current_stage"]}]}}})",
       "A stash has no"},
  };
  for (const auto& [json, error] : cases) {
    // The tripled braces put the JSON into one pair of braces. Building the player and making the
    // action both happen inside ErrorOf, so the error may come from either.
    EXPECT_THAT(ErrorOf([&] { TestPlayer(fmt::format("{{{}}}", json)).Make("go"); }),
                testing::StartsWith(std::string(error)));
  }
}

// One of which a player can be made: where state is built from the descriptions, they are made up until it can be.
Json MakeUpConfiguration(Samples& samples) {
  Json json = samples.Of(FieldTypeOf<Metadata>::Type);
  // The front holds the fields of the counter's kind. A constant is needed because a made-up
  // amount could ask for the player's counters while they are still being built, which is an
  // error.
  for (auto& counter : json["counters"]) counter.front()["default_value"] = 1;
  // These ids are not among those of the samples, so they have to be added by hand.
  for (const char* id : {"step", "path_direction", "dice_roll_max", "energy"}) json["counters"][id] = "default";
  const std::string_view demanding[] = {"quests", "offers",       "offer_collections",
                                        "events", "daily_quests", "chance_cards"};
  for (const std::string_view key : demanding) json.erase(key);
  const auto build = [&] {
    const TestConfiguration metadata(json.dump());
    const UserClientData user(metadata);
  };
  // Adds the collections one at a time, so json can be built again before the next one is tried.
  // Each try draws new values. After four failures the collection stays out.
  for (const std::string_view key : demanding) {
    for (int tries = 0; tries < 4 && !json.contains(key); ++tries) {
      // The result of find is used unchecked, so each key above must be the name of a field of
      // Metadata.
      json[key] = samples.Of(*std::ranges::find(FieldsOf<Metadata>(), key, &Field::Name)->Type);
      if (ErrorOf(build) != "no error") json.erase(key);
    }
  }
  return json;
}

// Made-up configurations whose few ids refer to each other at random: the rules may refuse them with an error of their
// own, but never crash, hang or throw anything else.
TEST(BrokenConfigurations, NeverCrashTheRules) {
  const std::vector<std::string> ids = {"supply", "rate"};
  int ran = 0, refused = 0;
  for (int seed = 0; seed < 4; ++seed) {
    SCOPED_TRACE(seed);
    Samples samples(seed, ids);
    const TestConfiguration metadata(MakeUpConfiguration(samples).dump());
    // Declared before the user and so destroyed after it: everything made below outlives the
    // player that it was used on.
    std::vector<std::shared_ptr<const void>> kept;
    UserClientData user(metadata);
    const auto run = [&](FunctionRef<void()> call) { ++(ErrorOf(call) == "no error" ? ran : refused); };
    // The first parameter only tells the compiler which family is meant, and its value is ignored.
    const auto runEach = [&]<class Pointer>(const Pointer&, auto use) {
      const VariantList& family = FieldTypeOf<Pointer>::Type.Variants();
      for (const Variant& kind : family.Items) {
        // A starting depth of 1 instead of 0 makes these trees one level shallower.
        const auto made = FromJson<Pointer>(samples.Of(family, kind, 1).dump());
        kept.push_back(made);
        Influences influences;
        run([&] { made->CollectInfluences(user, influences); });
        run([&] { use(*made, user); });
        // The stash is looked up inside the call, so a failing lookup counts as refused too.
        run([&] { use(*made, user.GetStash("rate")); });
      }
    };
    run([&] { user.ActivateAll(); });
    // Made-up dates go from -1 to 4, so 1 lies among them and 5 after them all. Both rounds use
    // the same player, with whatever the calls before have changed.
    for (const std::int64_t time : {1, 5}) {
      run([&] { user.Time().CurrentTime.SetValue(time); });
      runEach(RewardPointer(), [](const Reward& reward, IUser& on) { reward.Award(on); });
      runEach(AmountPointer(), [](const Amount& amount, IUser& on) { amount.GetLong(on); });
      runEach(RequirementPointer(), [](const Requirement& requirement, IUser& on) { requirement.IsMet(on); });
      runEach(PricePointer(), [](const Price& price, IUser& on) { price.Pay(on); });
    }
    // Not passed to `run`, so an error here fails the test.
    user.DeactivateAll();
  }
  // Both outcomes must be common, or the samples would test little. With 1000 calls that ran,
  // between 101 and 999 must have been refused.
  EXPECT_GT(ran, refused);
  EXPECT_GT(refused, ran / 10);
}

}  // namespace

}  // namespace Zendrik::Shared
