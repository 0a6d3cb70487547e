#pragma once

#include <string>
#include <vector>

#include "Engine/Animation/Animator.h"
#include "Engine/Geometry/Vectors.h"
#include "Orvane.Tools/Random/Random.h"

namespace Zendrik::Game {

// With this tool, developers can try out a board without the rest of the game.
class TempInputController : public Engine::Component {
 public:
  void SetTilesArray(std::vector<Engine::Vector3> tiles) { _tiles = std::move(tiles); }
  void MoveCharacter();

  static void DeclareFields(Framework::Fields<TempInputController> fields);

 private:
  Framework::Awaiter<> Move(int steps);

  Engine::Ref<Engine::Object> _character;
  Engine::Ref<Engine::Animator> _characterAnimator;
  std::string _startMoveTrigger;
  std::string _stopMoveTrigger;
  float _moveBetweenTileTime = 0;

  std::vector<Engine::Vector3> _tiles;
  std::size_t _currentTile = 0;
  bool _isMoving = false;
  Tools::Random _random;
};

}  // namespace Zendrik::Game
