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

// The first rule that chooses a tile decides, but all rules are called, so that they can count.
const TileDescription& TileGenerator::GetTile() const {
  const Nesting nesting(_template);  // throws an error if the rules' rewards generate tiles themselves, without an end
  const TileDescription* chosen = nullptr;
  for (const RulePointer& rule : _template.Rules) {
    rule->Before(_user, _blackboard);
    const TileDescription* const tile = chosen ? nullptr : rule->TryGetTile(_user, _blackboard);
    if (tile) {
      chosen = tile;
    } else {
      rule->Skip(_user, _blackboard, /*forced=*/false);
    }
    rule->After(_user, _blackboard);
  }
  if (chosen) return *chosen;
  throw Framework::InvalidOperationError(fmt::format("Can't generate tile for path template: {}.Blackboard values: {}",
                                                     _template.Id(), fmt::join(_blackboard.GetValues(), ",")));
}

// The branches of a fork have rules of their own. When those have chosen a tile, this lets the path's rules count it,
// too. They have to know, for example, how far the last boss is away.
void TileGenerator::ApplySkip() const {
  const Nesting nesting(_template);  // throws an error if the rules' rewards generate tiles themselves, without an end
  for (const RulePointer& rule : _template.Rules) {
    rule->Before(_user, _blackboard);
    rule->Skip(_user, _blackboard, /*forced=*/true);  // `forced` lets a rule with a list of tiles leave one out
    rule->After(_user, _blackboard);
  }
}

}  // namespace Zendrik::Shared
