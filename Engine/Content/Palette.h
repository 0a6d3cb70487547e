#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Engine/Content/DataAsset.h"
#include "Engine/Geometry/Vectors.h"

// Colours by name. Content writes a colour in one of these ways:
//
//   [1, 0.5, 0]   "#FFC83D"   "#FFC83D80"
//   "Gold"           from the palette whose address is "Palette"
//   "Forest/Leaf"    from another palette
//   "Gold 60%"       any of the texts, with its opacity
namespace Engine {

struct Palette : DataAsset {
  Framework::OrderedMap<std::string, Color> Colors;

  static constexpr Framework::Members<&Palette::Colors> DeclareFields;
};

// Nothing when the text is no colour.
std::optional<Color> ParseColor(std::string_view text, Framework::FunctionRef<const Palette*(std::string_view)> find);
// The same with the palettes of the application's content, if there is any.
std::optional<Color> ParseColor(std::string_view text);

}  // namespace Engine
