#include "Orvane.Local.Shared/PathGenerator/Frequencies.h"

#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// The compiled configuration stores the position in this list, so a new kind goes to the end.
void IFrequencyProvider::DeclareVariants(Variants<FrequencyPointer> variants) {
  variants.Add<ConstFrequency>("const");
  variants.Add<RandomFrequency>("random");
}

void ConstFrequency::DeclareFields(Fields<ConstFrequency> fields) {
  fields("value", &ConstFrequency::Value, 0);
}

std::int64_t RandomFrequency::GetValue(IUser& user) const {
  return user.GetRandom(Random).FromRange(Min, Max, /*incSeed=*/false);  // so the next call returns the same
}

// From now on, GetValue returns another number.
void RandomFrequency::UpdateValue(IUser& user) const {
  RandomData& random = user.GetRandom(Random);
  random.SetSeed(random.Seed() + 1);
}

void RandomFrequency::DeclareFields(Fields<RandomFrequency> fields) {
  fields("min", &RandomFrequency::Min, 0);
  fields("max", &RandomFrequency::Max, 0);
  fields("random", &RandomFrequency::Random);
}

}  // namespace Zendrik::Shared
