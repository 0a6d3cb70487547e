/*
 * Walks a character along a row of tiles by a random number of steps. MoveCharacter checks the
 * throw and starts Move, which then advances a little in each frame. They share _isMoving, which
 * turns away further calls during a walk, and _currentTile, which keeps the place between walks.
 */
#include "Zendrik.Scripts/World/Development/TempInputController.h"

#include <algorithm>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Objects/Object.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<TempInputController> classes;

}  // namespace

void TempInputController::DeclareFields(Framework::Fields<TempInputController> fields) {
  fields("CharacterTransform", &TempInputController::_character);
  fields("CharacterAnimator", &TempInputController::_characterAnimator);
  fields("StartMoveTrigger", &TempInputController::_startMoveTrigger);
  fields("StopMoveTrigger", &TempInputController::_stopMoveTrigger);
  fields("MoveBetweenTileTime", &TempInputController::_moveBetweenTileTime);
}

// Developers can try out a board with this tool. It throws an error at the end of the board.
void TempInputController::MoveCharacter() {
  if (_isMoving) return;
  const int steps = 1 + _random.Next(6);  // throws a die
  const std::size_t lastTile = _currentTile + static_cast<std::size_t>(steps);
  // With 10 tiles and the character on tile 7, a throw of 2 reaches tile 9, but a throw of 3
  // fails. Nothing has been changed by then, so a new throw is possible.
  if (lastTile >= _tiles.size()) throw Framework::IndexError();  // the board ends before it
  _isMoving = true;
  _characterAnimator->SetTrigger(_startMoveTrigger);
  StartRoutine(Move(steps));
}

Framework::Awaiter<> TempInputController::Move(int steps) {
  for (int step = 0; step < steps; ++step) {
    const Engine::Vector3 from = _tiles.at(_currentTile);
    const Engine::Vector3 to = _tiles.at(_currentTile + 1);
    _character->SetRotation(Engine::Rotation::Looking(to - from));

    float secondsLeft = _moveBetweenTileTime;
    while (secondsLeft > 0) {
      co_await Engine::EndOfFrame();
      // Stopping at 0 makes the last share exactly 1, so the character ends on the tile and not
      // beyond it.
      secondsLeft = std::max(secondsLeft - Engine::Time::Delta(), 0.0f);
      _character->SetPosition(Lerp(from, to, 1 - secondsLeft / _moveBetweenTileTime));
    }
    // Moves on only after the arrival, so that the next step starts from the tile just reached.
    ++_currentTile;
  }
  _characterAnimator->SetTrigger(_stopMoveTrigger);
  _isMoving = false;
}

}  // namespace Zendrik::Game
