#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Engine/Content/DataAsset.h"
#include "Engine/Geometry/Vectors.h"

// A list of colours with names. In content, a colour can be written in these ways:
//
//   [1, 0.5, 0]      red, green and blue, from 0 to 1
//   "#FFC83D"        the same in hexadecimal digits; "#FFC83D80" is half transparent
//   "Gold"           a colour of the palette whose address is "Palette"
//   "Forest/Leaf"    a colour of another palette, "Forest"
//   "Gold 60%"       any of these texts, with its opacity
namespace Engine {

struct Palette : DataAsset {
  Framework::OrderedMap<std::string, Color> Colors;

  static constexpr Framework::Members<&Palette::Colors> DeclareFields;
};

// Returns nothing if the text isn't a colour. `find` returns the palette with this address, or null.
std::optional<Color> ParseColor(std::string_view text, Framework::FunctionRef<const Palette*(std::string_view)> find);
// Takes the palettes from the application's content.
std::optional<Color> ParseColor(std::string_view text);

}  // namespace Engine
