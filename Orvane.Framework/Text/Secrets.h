#pragma once

#include <string>
#include <string_view>

namespace Framework {

// Replaces a secret by "..." everywhere in a text, also where it is encoded as part of an address. Use it for texts
// from outside, such as the errors of a service, which may repeat what was sent to it. Something shorter than 8 bytes
// isn't replaced: it could be part of any word.
std::string WithoutSecret(std::string text, std::string_view secret);

}  // namespace Framework
