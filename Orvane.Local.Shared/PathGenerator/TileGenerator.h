#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {

// Gives tile after tile by a template's rules. All that it remembers is in the template's blackboard and the player's
// random streams, so a new one goes on where another has stopped.
class TileGenerator {
 public:
  TileGenerator(IUser& user, const PathTemplateDescription& pathTemplate);

  Blackboard& GetBlackboard() const { return _blackboard; }
  const TileDescription& GetStartTile() const;
  // Throws an InvalidOperationError when no rule yields one.
  const TileDescription& GetTile() const;
  // Lets the rules count a tile that they did not lay.
  void ApplySkip() const;

 private:
  IUser& _user;
  const PathTemplateDescription& _template;
  Blackboard& _blackboard;
};

}  // namespace Zendrik::Shared
