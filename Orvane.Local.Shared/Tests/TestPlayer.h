#pragma once

#include <fmt/ranges.h>

#include <algorithm>
#include <iterator>
#include <map>
#include <string>
#include <vector>

#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Serialization/BinaryDeserializer.h"
#include "Orvane.Local.Shared/Serialization/JsonCompiler.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"

namespace Zendrik::Shared {

// What the JSON says, after its way through the configuration's file format.
template <class T>
void ReadJson(std::string_view json, T& element) {
  const Framework::Bytes bytes = Serialization::CompileJson<T>(json);
  Framework::BinaryReadStream stream(bytes);
  if (!Serialization::TryDeserialize(stream, element)) throw Framework::FormatError("The compiled JSON can't be read");
}

template <class T>
T FromJson(std::string_view json) {
  T element;
  ReadJson(json, element);
  return element;
}

struct TestConfiguration : Metadata {
  explicit TestConfiguration(std::string_view json) { ReadJson<Metadata>(json, *this); }
};

inline Framework::Bytes ImageOf(const IUser& user) {
  Framework::BinaryWriteStream stream;
  user.WriteBinary(stream);
  return stream.ToArray();
}

// Returns the places in which the second value differs, each with what is there now: "counters/energy/amount 51".
inline std::vector<std::string> ChangesBetween(const Framework::IValue& before, const Framework::IValue& now,
                                               const std::string& place = "") {
  if (before.ToString() == now.ToString()) return {};
  if (!before.IsDictionary() && !now.IsDictionary()) return {place + " " + now.ToString()};
  // What has its default is left out, so either may lack a key.
  std::map<std::string, Framework::IValue> keys;
  for (const Framework::IValue* value : {&before, &now}) {
    for (const auto& [key, inner] : value->TryAsMap()) keys.emplace(key.AsString(), key);
  }
  std::vector<std::string> changes;
  for (const auto& [name, key] : keys) {
    const std::string inner = place.empty() ? name : place + "/" + name;
    std::ranges::move(ChangesBetween(before.TryGetNode(key), now.TryGetNode(key), inner), std::back_inserter(changes));
  }
  return changes;
}

// Returns how a player differs from an image of that player or of another, or an empty text if they are the same:
//
//   const Framework::Bytes before = player.Image();
//   ...
//   EXPECT_EQ(DifferenceOf(before, player.User), "");
inline std::string DifferenceOf(const Framework::Bytes& image, const IUser& user) {
  if (image == ImageOf(user)) return "";
  UserClientData before(user.Metadata());
  Framework::BinaryReadStream stream(image);
  before.ReadImage(stream);
  return fmt::format("differs: {}", fmt::join(ChangesBetween(before.WriteValue(), user.WriteValue()), ", "));
}

// A new, active player of a configuration written in the test:
//
//   TestPlayer player(R"({"counters": {"supply": "default"}})");
//   player.Award(R"({"counter": ["supply", 5]})");
//   EXPECT_EQ(player.Counter("supply"), 5);
struct TestPlayer {
  explicit TestPlayer(std::string_view configuration, std::int64_t time = 0) : Configuration(configuration) {
    SetTime(time);
    User.ActivateAll();
  }
  ~TestPlayer() { User.DeactivateAll(); }

  TestConfiguration Configuration;
  UserClientData User{Configuration};

  void SetTime(std::int64_t time) { User.Time().CurrentTime.SetValue(time); }
  std::int64_t Counter(std::string_view id) { return User.GetCounter(id).Amount(); }
  void SetCounter(std::string_view id, std::int64_t value) { User.GetCounter(id).SetAmount(value); }

  IMakeResult Make(std::string_view action) { return Configuration.Actions.Get(action).Make(User); }
  std::int64_t Long(std::string_view amount) { return Keep<AmountPointer>(amount).GetLong(User); }
  double Double(std::string_view amount) { return Keep<AmountPointer>(amount).GetDouble(User); }
  RequirementResult Check(std::string_view requirement) { return Keep<RequirementPointer>(requirement).Check(User); }
  bool IsMet(std::string_view requirement) { return Check(requirement).IsRight(); }
  AwardResult Award(std::string_view reward) { return Keep<RewardPointer>(reward).Award(User); }

  // Lives as long as the player: results and observers refer to what they came from.
  template <class Pointer>
  const typename Pointer::element_type& Keep(std::string_view json) {
    const Pointer read = FromJson<Pointer>(json);
    _kept.push_back(read);
    return *read;
  }

  Framework::Bytes Image() const { return ImageOf(User); }

 private:
  std::vector<std::shared_ptr<const void>> _kept;
};

// The text of the error that the call throws.
template <class Call>
std::string ErrorOf(Call call) {
  try {
    call();
  } catch (const Framework::Error& error) {
    return error.what();
  }
  return "no error";
}

}  // namespace Zendrik::Shared
