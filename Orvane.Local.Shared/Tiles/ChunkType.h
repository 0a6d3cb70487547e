#pragma once

namespace Zendrik::Shared {

// The board is built in chunks of a few tiles. A tile of any kind but Default makes its chunk one of that kind.
enum class ChunkType { Start, Boss, Crossroad, Danger, Reward, Mystery, Default };

}  // namespace Zendrik::Shared
