#include "Engine.Devices/Drawing/Picture.h"

#include <fmt/format.h>
#include <stb/stb_image_write.h>

#include "Orvane.Framework/Errors/Errors.h"

namespace Engine {

Color32 Picture::At(Vector2 place) const {
  if (!Rect{{}, {static_cast<float>(Size.X), static_cast<float>(Size.Y)}}.Contains(place)) {
    throw Framework::IndexError();
  }
  return Pixels[(Size.Y - 1 - static_cast<int>(place.Y)) * Size.X + static_cast<int>(place.X)];
}

void Picture::SaveAsPng(const std::filesystem::path& file) const {
  if (!stbi_write_png(file.c_str(), Size.X, Size.Y, sizeof(Color32), Pixels.data(), 0)) {
    throw Framework::Error(fmt::format("The picture \"{}\" can't be written.", file.string()));
  }
}

}  // namespace Engine
