#include "Orvane.Local.Shared/PathGenerator/Blackboard.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

void BlackboardDescription::DeclareFields(Fields<BlackboardDescription> fields) {
  fields("Counters", &BlackboardDescription::Counters);
}

std::string WrapCounterId(std::string_view blackboardId, std::string_view counterId) {
  return fmt::format("blackboard_{}_counter_{}", blackboardId, counterId);
}

// Each tile needs the same few counters, so those that were found are kept.
ICounterData& Blackboard::GetCounter(std::string_view key) {
  for (const auto& [known, counter] : _found) {
    if (known == key) return *counter;
  }
  ICounterData& counter = _user.GetCounter(WrapCounterId(Description.Id(), key));
  _found.emplace_back(key, &counter);
  return counter;
}

void Blackboard::Clear() {
  for (const std::string& key : Description.Counters) {
    ICounterData& counter = GetCounter(key);
    counter.SetAmount(counter.Description.DefaultValue->GetLong(_user));
  }
}

// The rules that choose the tiles of a path keep counts on a blackboard, such as the tiles since the last boss. When
// the path forks, each branch gets its own blackboard, and goes on with the counts of the path's, `source`. The
// branch's "next_boss" gets the value of "boss", because the one name contains the other.
void Blackboard::CopyState(Blackboard& source) {
  const auto contains = [](const std::string& text, const std::string& part) { return text.find(part) != text.npos; };
  const std::vector<std::string>& sourceKeys = source.Description.Counters;
  for (const std::string& key : Description.Counters) {
    const auto match = std::ranges::find_if(
        sourceKeys, [&](const std::string& sourceKey) { return contains(key, sourceKey) || contains(sourceKey, key); });
    if (match != sourceKeys.end()) GetCounter(key).SetAmount(source.GetCounter(*match).Amount());
  }
}

std::vector<std::string> Blackboard::GetValues() {
  std::vector<std::string> values;
  for (const std::string& key : Description.Counters) values.push_back(key + ":" + GetCounter(key).ToString());
  return values;
}

}  // namespace Zendrik::Shared
