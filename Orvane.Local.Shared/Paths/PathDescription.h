#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Randoms/RandomEntry.h"

namespace Zendrik::Shared {

// A location with a board of its own, such as the forest. The player opens them in the order of the configuration.
struct PathDescription : Description {
  using Description::Description;

  std::string StartAction;              // the id of the action that takes the player there
  std::string PathArea;                 // the client's name for how the location looks
  std::string Template;                 // the id of the template by which its tiles are chosen
  std::string Biome;                    // the id of its kind of landscape
  AmountPointer RecommendedPowerScore;  // how much power the player should have there

  static void DeclareFields(Fields<PathDescription> fields);
};

// A kind of landscape, and which weather it can have. In the forest, it rains one time in four.
struct BiomeDescription : Description {
  using Description::Description;

  std::vector<RequirementRandomEntry<std::string>> WeatherVariants;

  static void DeclareFields(Fields<BiomeDescription> fields);
};

}  // namespace Zendrik::Shared
