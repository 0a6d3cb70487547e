#pragma once

#include "Engine/Content/DataAsset.h"

namespace Engine {

// A file that is taken as it stands: text, or bytes of any kind.
struct TextAsset : DataAsset {
  std::string Bytes;
};

}  // namespace Engine
