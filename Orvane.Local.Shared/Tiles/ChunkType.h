#pragma once

namespace Zendrik::Shared {

// A chunk is a group of mostly six tiles. If one of them isn't Default, such as a Boss, the whole chunk has its type.
enum class ChunkType { Start, Boss, Crossroad, Danger, Reward, Mystery, Default };

}  // namespace Zendrik::Shared
