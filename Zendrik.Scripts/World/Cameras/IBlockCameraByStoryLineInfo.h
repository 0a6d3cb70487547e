#pragma once

namespace Zendrik::Game {

class IBlockCameraByStoryLineInfo {
 public:
  virtual ~IBlockCameraByStoryLineInfo() = default;

  // Returns true while a lesson uses the camera to show something, so that the player can't move it.
  virtual bool IsBlockedByStoryLine() const = 0;
};

}  // namespace Zendrik::Game
