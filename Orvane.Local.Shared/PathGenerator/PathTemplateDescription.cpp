#include "Orvane.Local.Shared/PathGenerator/PathTemplateDescription.h"

namespace Zendrik::Shared {

void PathTemplateDescription::DeclareFields(Fields<PathTemplateDescription> fields) {
  fields("rules", &PathTemplateDescription::Rules);
  fields("blackboard", &PathTemplateDescription::Blackboard);
  fields("start_tile", &PathTemplateDescription::StartTile);
  fields("free_tiles", &PathTemplateDescription::FreeTiles);
  fields("progress_max", &PathTemplateDescription::ProgressMax, 0);
  fields("progress_counter", &PathTemplateDescription::ProgressCounter);
}

}  // namespace Zendrik::Shared
