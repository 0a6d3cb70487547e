#pragma once

namespace Zendrik::Game {

class IBlockCameraByStoryLineInfo {
 public:
  virtual ~IBlockCameraByStoryLineInfo() = default;

  // The player may not move the camera.
  virtual bool IsBlockedByStoryLine() const = 0;
};

}  // namespace Zendrik::Game
