#pragma once

#include "Engine/Content/DataAsset.h"

namespace Engine {

// A file that is loaded as it is: a text, or any other bytes.
struct TextAsset : DataAsset {
  std::string Bytes;
};

}  // namespace Engine
