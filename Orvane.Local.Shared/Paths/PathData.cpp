/*
 * Raises a path's stage up to a limit, and finds its free tiles through the template that its
 * description names.
 */
#include "Orvane.Local.Shared/Paths/PathData.h"

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/PathGenerator/PathTemplateDescription.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// MaxInt is the greatest number that can be stored.
void PathData::NextStage() {
  // At MaxInt the stage stays as it is, because adding 1 would overflow.
  if (Stage.Value() < MaxInt) Stage.SetValue(Stage.Value() + 1);
}

const std::vector<std::string>& PathData::GetFreeTiles() const {
  return _user.Metadata().PathTemplates.Get(Description.Template).FreeTiles;
}

}  // namespace Zendrik::Shared
