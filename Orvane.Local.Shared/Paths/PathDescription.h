#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Randoms/RandomEntry.h"

namespace Zendrik::Shared {

// A location of the board game. Paths are played in the order of their collection.
struct PathDescription : Description {
  using Description::Description;

  std::string StartAction;  // takes the player there
  std::string PathArea;     // how it looks
  std::string Template;     // lays its tiles
  std::string Biome;
  AmountPointer RecommendedPowerScore;

  static void DeclareFields(Fields<PathDescription> fields);
};

struct BiomeDescription : Description {
  using Description::Description;

  std::vector<RequirementRandomEntry<std::string>> WeatherVariants;

  static void DeclareFields(Fields<BiomeDescription> fields);
};

}  // namespace Zendrik::Shared
