#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {

// Chooses one tile after another by the rules of a path template. What the rules remember is kept on the template's
// blackboard and in the player's random streams. So a new TileGenerator goes on where the last one has stopped.
class TileGenerator {
 public:
  TileGenerator(IUser& user, const PathTemplateDescription& pathTemplate);

  Blackboard& GetBlackboard() const { return _blackboard; }
  const TileDescription& GetStartTile() const;
  // Throws an InvalidOperationError if no rule chooses a tile.
  const TileDescription& GetTile() const;
  // Lets the rules count a tile on a branch of a fork, which has rules of its own.
  void ApplySkip() const;

 private:
  IUser& _user;
  const PathTemplateDescription& _template;
  Blackboard& _blackboard;
};

}  // namespace Zendrik::Shared
