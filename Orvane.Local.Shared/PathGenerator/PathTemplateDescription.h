#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {

struct IRule;
using RulePointer = std::shared_ptr<const IRule>;

// A rule that may choose the next tile of a path, such as "every 54th tile is a boss". For each new tile, one rule
// after the other is called in these steps:
//
// 1. Before
// 2. TryGetTile, unless an earlier rule has chosen the tile already
// 3. Skip, unless this rule has chosen the tile
// 4. After
struct IRule {
  virtual ~IRule() = default;

  virtual void Before(IUser& user, Blackboard& blackboard) const = 0;
  // Returns the tile that this rule chooses, or null if it leaves the choice to the next rule.
  virtual const TileDescription* TryGetTile(IUser& user, Blackboard& blackboard) const = 0;
  // The branches of a fork have rules of their own: `forced` is true if the tile was chosen by those.
  virtual void Skip(IUser& user, Blackboard& blackboard, bool forced) const = 0;
  virtual void After(IUser& user, Blackboard& blackboard) const = 0;

  static void DeclareVariants(Variants<RulePointer> variants);
};

// The rules by which the tiles of a path, or of a fork's branch, are chosen.
struct PathTemplateDescription : Description {
  using Description::Description;

  std::vector<RulePointer> Rules;      // by priority; the last one must always choose a tile
  std::string Blackboard;              // the id of the blackboard on which the rules keep what they remember
  std::string StartTile;               // the kind of tile with which a path begins
  std::vector<std::string> FreeTiles;  // where the dice may lead when nothing else is possible
  int ProgressMax = 0;                 // how many steps it takes from one boss to the next
  std::string ProgressCounter;         // not used

  static void DeclareFields(Fields<PathTemplateDescription> fields);
};

}  // namespace Zendrik::Shared
