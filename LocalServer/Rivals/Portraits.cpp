// Draws the pictures that clients fetch from the web: a portrait of each rival at "/UsersAvatars/ID", and the game's
// icon, which is shown with an invitation.
#include <stb/stb_image_write.h>

#include <array>
#include <cmath>

#include "LocalServer/Feature.h"
#include "LocalServer/Rivals/Rivals.h"

namespace LocalServer {
namespace {

// A square picture that is put together from boxes with rounded corners. Places and sizes are in percent of the
// picture's size, and colours are written like 0xRRGGBB.
class Sketch {
 public:
  Sketch(int size, std::uint32_t background) : _size(size), _pixels(static_cast<std::size_t>(size * size)) {
    Box(background, 50, 50, 110, 110, 0);
  }

  // Draws a box with round corners over what is there already. x and y are the middle of the box, and radius is that of
  // its corners.
  void Box(std::uint32_t color, double x, double y, double width, double height, double radius) {
    // Only the pixels that the box can touch are looked at.
    const double scale = _size / 100.0;  // pixels per percent
    const auto pixel = [&](double place) { return std::clamp(static_cast<int>(place * scale), 0, _size); };
    for (int row = pixel(y - height / 2 - 1); row < pixel(y + height / 2 + 2); ++row) {
      for (int column = pixel(x - width / 2 - 1); column < pixel(x + width / 2 + 2); ++column) {
        // Compute how far the pixel's middle is from the edge of the box: a positive distance lies outside of the box,
        // a negative one inside. For this, think of a smaller box, whose edges lie `radius` further inside. `across`
        // and `down` say how far the pixel is outside of the smaller box. All points that are `radius` away from the
        // smaller box form the edge of the real one, with its round corners.
        const double across = std::abs((column + 0.5) / scale - x) - width / 2 + radius;
        const double down = std::abs((row + 0.5) / scale - y) - height / 2 + radius;
        const double outside =
            std::hypot(std::max(across, 0.0), std::max(down, 0.0)) + std::min(std::max(across, down), 0.0) - radius;

        // The box covers pixels inside of it wholly, and those at its edge partly, so that the edge looks smooth. Mix
        // the box's red, green and blue into the pixel by that share.
        const double cover = std::clamp(0.5 - outside * scale, 0.0, 1.0);
        for (int shift = 16; std::uint8_t& channel : _pixels[static_cast<std::size_t>(row * _size + column)]) {
          channel = static_cast<std::uint8_t>(std::lerp(channel, color >> shift & 0xFF, cover));
          shift -= 8;
        }
      }
    }
  }
  // Draws the same box twice, like two eyes: one to the left of the picture's middle, and one to the right. `apart` is
  // how far each of them is from the middle.
  void Pair(std::uint32_t color, double apart, double y, double width, double height, double radius) {
    for (const double side : {-1, 1}) Box(color, 50 + side * apart, y, width, height, radius);
  }

  // Returns the picture as a PNG file.
  std::string Png() const {
    std::string file;
    const auto append = [](void* to, void* bytes, int size) {
      static_cast<std::string*>(to)->append(static_cast<const char*>(bytes), static_cast<std::size_t>(size));
    };
    constexpr int bytesPerPixel = 3;
    stbi_write_png_to_func(append, &file, _size, _size, bytesPerPixel, _pixels.data(), /*stride_in_bytes=*/0);
    return file;
  }

 private:
  const int _size;
  std::vector<std::array<std::uint8_t, 3>> _pixels;
};

// Draws the rival's head, with the same colours and styles as the figure has in the game. The styles' numbers are those
// of Content/Characters/Looks.set.json.
std::string PortraitOf(const Rival& rival) {
  constexpr std::uint32_t skins[] = {0xFFD2A6, 0xD99C68, 0x8D5A3B};
  constexpr std::uint32_t hairs[] = {0x4A3022, 0xF5D468, 0xC99A3E, 0x96602F, 0xD9662B, 0xD8DCE6};
  constexpr std::uint32_t backgrounds[] = {0x7FC8F8, 0x8FDB9A, 0xFFB3A7, 0x5FB9B0, 0xA9B4F5, 0xF6A9D4, 0x6E9BD8};
  constexpr std::uint32_t coats[] = {0x2F86E8, 0xF0443E, 0x3D8B55, 0x39435C, 0xE8892F};
  const std::uint32_t skin = skins[rival.SkinColor], hair = hairs[rival.HairColor];
  const bool isMan = rival.Gender == Zendrik::Shared::GenderType::Male;
  const int style = rival.HairStyle;

  Sketch sketch(128, backgrounds[rival.PublicId % std::ssize(backgrounds)]);

  // What is drawn first lies behind what follows. First comes the hair behind the head.
  if (!isMan && style == 0) sketch.Box(hair, 80, 52, 16, 44, 8);   // a ponytail
  if (!isMan && style == 1) sketch.Pair(hair, 34, 52, 16, 30, 8);  // pigtails
  if (!isMan && style == 3) sketch.Box(hair, 50, 15, 24, 22, 11);  // a bun
  if (!isMan && style == 4) sketch.Box(hair, 50, 58, 66, 74, 14);  // long hair
  if (!isMan && style == 5) sketch.Box(hair, 50, 48, 66, 54, 14);  // a bob
  const bool hasCurls = style == (isMan ? 4 : 6);
  if (hasCurls) sketch.Pair(hair, 22, 36, 32, 38, 16);

  // Shoulders, collar, ears and face.
  sketch.Box(coats[rival.PublicId % std::ssize(coats)], 50, 100, 72, 42, 16);
  sketch.Box(0xFFC83D, 50, 80, 40, 10, 5);
  sketch.Pair(skin, 27, 54, 8, 12, 4);
  sketch.Box(skin, 50, 51, 52, 52, 12);

  // Hair on top and at the sides. Men have short sides, except with sideburns.
  sketch.Box(hair, 50, 27, 56, 17, 8);
  const bool hasShortSides = isMan && style != 3;
  if (hasShortSides) {
    sketch.Pair(hair, 25, 37, 7, 18, 3);
  } else {
    sketch.Pair(hair, 25, 43, 7, 30, 3);
  }
  if (isMan && style == 1) sketch.Box(hair, 50, 36, 50, 9, 3);    // a fringe
  if (!isMan || style == 2) sketch.Box(hair, 38, 34, 28, 13, 6);  // hair on the forehead
  if (!isMan && style == 2) sketch.Box(hair, 76, 72, 11, 42, 5);  // a braid

  // Eyes, cheeks, beard and mouth.
  sketch.Pair(0x232838, 11, 51, 6, 11, 3);
  sketch.Pair(0xFF9D8F, 18, 61, 8, 4, 2);
  const int beard = rival.BeardStyle;
  if (beard == 2) sketch.Box(hair, 50, 76, 14, 10, 4);
  if (beard == 3) sketch.Box(hair, 50, 75, 46, 7, 3);
  if (beard == 4) sketch.Pair(hair, 22, 62, 10, 22, 4);
  if (beard >= 5) sketch.Box(hair, 50, 66 + beard, beard == 5 ? 36 : 52, 8 + 2 * beard, 9);
  if (beard == 1) sketch.Box(hair, 50, 62, 22, 5, 2.5);
  sketch.Box(0xA8453C, 50, 68, 12, 3.5, 1.7);
  return sketch.Png();
}

class Portraits final : public Feature {
 public:
  explicit Portraits(UserRoom& room) : Feature(room) {
    for (const std::string method : {"GET", "HEAD"}) {
      Route(method + " /UsersAvatars/", &Portraits::Portrait);
      Route(method + " /icons/App_Icon_200.png", &Portraits::Icon);
    }
  }

 private:
  // Answers with the portrait of a rival. The path ends in the name of their avatar.
  HttpAnswer Portrait(const HttpRequest& request) {
    const std::string avatar = request.Path.substr(request.Path.rfind('/') + 1);
    const auto rival = std::ranges::find(Rivals(), avatar, &Rival::Avatar);
    return rival == Rivals().end() ? HttpAnswer{404, ""} : HttpAnswer{200, PortraitOf(*rival)};
  }

  // Answers with the game's icon: a white die that shows a five, with a red dot in its middle.
  HttpAnswer Icon(const HttpRequest&) {
    Sketch sketch(200, 0x3DB868);
    sketch.Box(0xC9D2E3, 50, 54, 66, 66, 15);  // the die's lower edge, in grey
    sketch.Box(0xFFFFFF, 50, 48, 66, 66, 15);
    for (const double y : {31, 65}) sketch.Pair(0x232838, 17, y, 13, 13, 6.5);
    sketch.Box(0xF0443E, 50, 48, 13, 13, 6.5);
    return {200, sketch.Png()};
  }
};

const Joins<Portraits> services;

}  // namespace
}  // namespace LocalServer
