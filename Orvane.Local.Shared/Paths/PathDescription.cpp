/*
 * Ties the field names used in the configuration to the members of the path and biome
 * descriptions.
 */
#include "Orvane.Local.Shared/Paths/PathDescription.h"

namespace Zendrik::Shared {

void PathDescription::DeclareFields(Fields<PathDescription> fields) {
  fields("start_action", &PathDescription::StartAction);
  fields("path_area", &PathDescription::PathArea);
  fields("template", &PathDescription::Template);
  // SetWeatherReward looks up the BiomeDescription by this id to find the possible weather.
  fields("biome", &PathDescription::Biome);
  fields("recommended_power_score", &PathDescription::RecommendedPowerScore);
}

void BiomeDescription::DeclareFields(Fields<BiomeDescription> fields) {
  fields("weather_variants", &BiomeDescription::WeatherVariants);
}

}  // namespace Zendrik::Shared
