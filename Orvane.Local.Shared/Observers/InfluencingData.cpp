#include "Orvane.Local.Shared/Observers/InfluencingData.h"

#include <string>

#include "Orvane.Framework/Values/Value.h"

namespace Zendrik::Shared {

void InfluencingData::WriteBinary(Framework::BinaryWriteStream& stream) const {
  for (const IData* item : Items) item->WriteBinary(stream);
}

// The keys are the positions of the items: "0", "1" and so on. Items without a value are left out.
Framework::IValue InfluencingData::WriteValue() const {
  std::vector<std::string> keys(Items.size());  // `values` only refers to them
  std::vector<std::pair<std::string_view, Framework::IValue>> values;
  for (std::size_t i = 0; i < Items.size(); ++i) {
    Framework::IValue value = Items[i]->WriteValue();
    if (value.IsNull()) continue;
    keys[i] = std::to_string(i);
    values.emplace_back(keys[i], std::move(value));
  }
  if (values.empty()) return Framework::NullValue();
  return Framework::DictionaryValue(std::move(values));
}

void InfluencingData::Observe(Framework::Replication::DataObserver& observer) {
  for (IData* item : Items) item->Observe(observer);
}

}  // namespace Zendrik::Shared
