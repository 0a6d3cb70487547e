#pragma once

namespace Zendrik::Shared {

// The board consists of chunks, mostly of six tiles. Most tiles have the type Default. If a chunk has a tile of another
// type, such as Boss, the whole chunk has this type.
enum class ChunkType { Start, Boss, Crossroad, Danger, Reward, Mystery, Default };

}  // namespace Zendrik::Shared
