#pragma once

namespace Zendrik::Game {

// Tells the camera of a base whether a lesson is using it.
class IBlockCameraByStoryLineInfo {
 public:
  virtual ~IBlockCameraByStoryLineInfo() = default;

  // Returns true while a lesson uses the camera to show something, so that the player can't move it.
  virtual bool IsBlockedByStoryLine() const = 0;
};

}  // namespace Zendrik::Game
