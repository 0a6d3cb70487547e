#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>

#include "Engine/Content/ContentReader.h"

namespace Engine {

// Writes content as ReadContent reads it, without the fields that are as the constructor leaves them. The call gives
// the key of other content that is referred to; assets without a key are written where they are referred to. A template
// is written with all it has of the templates inside it.
nlohmann::ordered_json WriteContent(const Content& content,
                                    Framework::FunctionRef<std::string(const Entity& other)> keyOf);

}  // namespace Engine
