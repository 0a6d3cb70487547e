#pragma once

#include <string>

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

  Framework::Bytes Image() const {
    Framework::BinaryWriteStream stream;
    User.WriteBinary(stream);
    return stream.ToArray();
  }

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
