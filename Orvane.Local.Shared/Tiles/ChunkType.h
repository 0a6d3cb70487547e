#pragma once

namespace Zendrik::Shared {

// The board consists of chunks, mostly of six tiles. A chunk has the type of its first tile that isn't Default.
enum class ChunkType { Start, Boss, Crossroad, Danger, Reward, Mystery, Default };

}  // namespace Zendrik::Shared
