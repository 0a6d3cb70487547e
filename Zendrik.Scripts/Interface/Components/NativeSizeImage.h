#pragma once

#include "Engine/Interface/Image.h"

namespace Zendrik::Game {

// An image that always has the size of its sprite.
class NativeSizeImage : public Engine::Image {
 protected:
  void SetAllDirty() override;
};

}  // namespace Zendrik::Game
