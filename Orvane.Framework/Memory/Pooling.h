#pragma once

namespace Framework {

// Whether memory is used again without going back to the allocator. Not under a sanitizer, for a block that is used
// again would hide a use after its end.
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
inline constexpr bool Pooling = false;
#else
inline constexpr bool Pooling = true;
#endif

}  // namespace Framework
