#include "Orvane.Local.Shared/PathGenerator/TileGenerator.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/PathGenerator/Blackboard.h"
#include "Orvane.Local.Shared/PathGenerator/PathTemplateDescription.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

TileGenerator::TileGenerator(IUser& user, const PathTemplateDescription& pathTemplate)
    : _user(user), _template(pathTemplate), _blackboard(user.GetBlackboard(pathTemplate.Blackboard)) {}

const TileDescription& TileGenerator::GetStartTile() const {
  return _user.Metadata().Tiles.Get(_template.StartTile);
}

const TileDescription& TileGenerator::GetTile() const {
  const Nesting nesting(_template);
  const TileDescription* tile = nullptr;
  for (const RulePointer& rule : _template.Rules) {
    rule->Before(_user, _blackboard);
    const TileDescription* yielded = tile ? nullptr : rule->TryGetTile(_user, _blackboard);
    if (yielded) {
      tile = yielded;
    } else {
      rule->Skip(_user, _blackboard, false);
    }
    rule->After(_user, _blackboard);
  }
  if (tile) return *tile;
  throw Framework::InvalidOperationError(fmt::format("Can't generate tile for path template: {}.Blackboard values: {}",
                                                     _template.Id(), fmt::join(_blackboard.GetValues(), ",")));
}

void TileGenerator::ApplySkip() const {
  const Nesting nesting(_template);
  for (const RulePointer& rule : _template.Rules) {
    rule->Before(_user, _blackboard);
    rule->Skip(_user, _blackboard, true);
    rule->After(_user, _blackboard);
  }
}

}  // namespace Zendrik::Shared
