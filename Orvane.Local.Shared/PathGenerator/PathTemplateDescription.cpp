#include "Orvane.Local.Shared/PathGenerator/PathTemplateDescription.h"

namespace Zendrik::Shared {

// The path on which the player walks is laid tile by tile. Its template says how the tiles are chosen.
void PathTemplateDescription::DeclareFields(Fields<PathTemplateDescription> fields) {
  fields("rules", &PathTemplateDescription::Rules);            // the first rule that chooses a tile decides
  fields("blackboard", &PathTemplateDescription::Blackboard);  // where the rules keep their counts
  fields("start_tile", &PathTemplateDescription::StartTile);
  fields("free_tiles", &PathTemplateDescription::FreeTiles);  // where the dice may lead if nothing else is possible
  fields("progress_max", &PathTemplateDescription::ProgressMax, 0);       // the number of steps between two bosses
  fields("progress_counter", &PathTemplateDescription::ProgressCounter);  // not used
}

}  // namespace Zendrik::Shared
