#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {

struct IRule;
using RulePointer = std::shared_ptr<const IRule>;

// Decides about the next tile. In each sweep a rule gets Before, then TryGetTile or Skip or both, then After.
struct IRule {
  virtual ~IRule() = default;

  virtual void Before(IUser& user, Blackboard& blackboard) const = 0;
  // Null when it declines.
  virtual const TileDescription* TryGetTile(IUser& user, Blackboard& blackboard) const = 0;
  // It yields nothing in this sweep. Forced: no rule does, for the tile comes from another template.
  virtual void Skip(IUser& user, Blackboard& blackboard, bool forced) const = 0;
  virtual void After(IUser& user, Blackboard& blackboard) const = 0;

  static void DeclareVariants(Variants<RulePointer> variants);
};

// How the tiles of a path, or of a fork's branch, are laid.
struct PathTemplateDescription : Description {
  using Description::Description;

  std::vector<RulePointer> Rules;  // the first that yields a tile wins, and the last must always do so
  std::string Blackboard;
  std::string StartTile;
  std::vector<std::string> FreeTiles;  // for the dice
  int ProgressMax = 0;                 // the steps that fill the progress bar
  std::string ProgressCounter;

  static void DeclareFields(Fields<PathTemplateDescription> fields);
};

}  // namespace Zendrik::Shared
