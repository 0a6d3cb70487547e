// Draws the pictures that clients fetch from the web: a portrait of each made-up player at "/UsersAvatars/ID", and the
// game's icon, which is shown with an invitation.
#include <array>
#include <cmath>

#include "Engine/Rendering/Sprite.h"
#include "LocalServer/Feature.h"
#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"

namespace LocalServer {
namespace {

// Returns how far a point is from the edge of a box with round corners. The distance is negative if the point lies
// inside of the box. `right` and `below` say where the point lies, counted from the middle of the box.
double DistanceFromBox(double right, double below, double width, double height, double radius) {
  // A box with round corners has all points that are at most `radius` away from a smaller box with sharp corners. So
  // measure how far the point is from the smaller box, and subtract the radius. For example, a box of 60 x 40 with a
  // radius of 10 has a smaller box of 40 x 20.
  const double across = std::abs(right) - width / 2 + radius;  // how far the point is beside the smaller box
  const double down = std::abs(below) - height / 2 + radius;   // how far it is above or below the smaller box
  const bool isInSmallerBox = across <= 0 && down <= 0;
  if (isInSmallerBox) return std::max(across, down) - radius;  // by the nearest edge
  return std::hypot(std::max(across, 0.0), std::max(down, 0.0)) - radius;
}

// `distance` is how many pixels the pixel's middle is away from the edge of a box; inside of the box, it is negative. A
// pixel on the edge is covered by half, so that the edge looks smooth.
double ShareCovered(double distance) {
  return std::clamp(0.5 - distance, 0.0, 1.0);
}

// A square picture that is put together from boxes with rounded corners. Places and sizes are in percent of the
// picture's size, and colours are written like 0xRRGGBB.
class Sketch {
 public:
  Sketch(int size, std::uint32_t background) : _size(size), _pixels(static_cast<std::size_t>(size * size)) {
    Box(background, 50, 50, 110, 110, 0);
  }

  // Draws a box with round corners. x and y are its middle, and `radius` is that of the corners. All are in percent of
  // the picture's size.
  void Box(std::uint32_t color, double x, double y, double width, double height, double radius) {
    const double pixelsPerPercent = _size / 100.0;
    const auto pixelAt = [&](double place) { return std::clamp(static_cast<int>(place * pixelsPerPercent), 0, _size); };
    constexpr double margin = 2;  // also look at a few pixels beside the box, because its edge is smooth
    const int firstRow = pixelAt(y - height / 2 - margin), endRow = pixelAt(y + height / 2 + margin);
    const int firstColumn = pixelAt(x - width / 2 - margin), endColumn = pixelAt(x + width / 2 + margin);
    for (int row = firstRow; row < endRow; ++row) {
      for (int column = firstColumn; column < endColumn; ++column) {
        const double right = (column + 0.5) / pixelsPerPercent - x;  // where the pixel's middle lies
        const double below = (row + 0.5) / pixelsPerPercent - y;
        const double distance = DistanceFromBox(right, below, width, height, radius) * pixelsPerPercent;
        Mix(color, ShareCovered(distance), _pixels[static_cast<std::size_t>(row * _size + column)]);
      }
    }
  }
  // Draws two boxes, like two eyes. `apart` is how far each of them is from the picture's middle.
  void Pair(std::uint32_t color, double apart, double y, double width, double height, double radius) {
    for (const double side : {-1, 1}) Box(color, 50 + side * apart, y, width, height, radius);
  }

  std::string Png() const { return Engine::MakePng({_size, _size}, /*channels=*/3, _pixels.data()); }

 private:
  using Pixel = std::array<std::uint8_t, 3>;  // red, green and blue

  static void Mix(std::uint32_t color, double share, Pixel& pixel) {
    const std::uint32_t channels[] = {color >> 16 & 0xFF, color >> 8 & 0xFF, color & 0xFF};
    for (std::size_t i = 0; i < pixel.size(); ++i) {
      pixel[i] = static_cast<std::uint8_t>(std::lerp(pixel[i], channels[i], share));
    }
  }

  const int _size;
  std::vector<Pixel> _pixels;
};

// Uses the same colours and styles as the game's characters (Content/Characters/Looks.set.json).
std::string PortraitOf(const MadeUpPlayer& person) {
  constexpr std::uint32_t skins[] = {0xFFD2A6, 0xD99C68, 0x8D5A3B};
  constexpr std::uint32_t hairs[] = {0x4A3022, 0xF5D468, 0xC99A3E, 0x96602F, 0xD9662B, 0xD8DCE6};
  constexpr std::uint32_t backgrounds[] = {0x7FC8F8, 0x8FDB9A, 0xFFB3A7, 0x5FB9B0, 0xA9B4F5, 0xF6A9D4, 0x6E9BD8};
  constexpr std::uint32_t coats[] = {0x2F86E8, 0xF0443E, 0x3D8B55, 0x39435C, 0xE8892F};
  const std::uint32_t skin = skins[person.SkinColor], hair = hairs[person.HairColor];
  const bool isMan = person.Gender == Zendrik::Shared::GenderType::Male;
  const int style = person.HairStyle;

  Sketch sketch(128, backgrounds[person.PublicId % std::ssize(backgrounds)]);

  // What is drawn first lies behind what follows. First comes the hair behind the head.
  if (!isMan && style == 0) sketch.Box(hair, 80, 52, 16, 44, 8);   // a ponytail
  if (!isMan && style == 1) sketch.Pair(hair, 34, 52, 16, 30, 8);  // pigtails
  if (!isMan && style == 3) sketch.Box(hair, 50, 15, 24, 22, 11);  // a bun
  if (!isMan && style == 4) sketch.Box(hair, 50, 58, 66, 74, 14);  // long hair
  if (!isMan && style == 5) sketch.Box(hair, 50, 48, 66, 54, 14);  // a bob
  const bool hasCurls = style == (isMan ? 4 : 6);
  if (hasCurls) sketch.Pair(hair, 22, 36, 32, 38, 16);

  // Shoulders, collar, ears and face.
  sketch.Box(coats[person.PublicId % std::ssize(coats)], 50, 100, 72, 42, 16);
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
  const int beard = person.BeardStyle;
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
  // The path ends in the name of a made-up player's avatar.
  HttpAnswer Portrait(const HttpRequest& request) {
    const std::string avatar = request.Path.substr(request.Path.rfind('/') + 1);
    const auto person = std::ranges::find(MadeUpPlayers(), avatar, &MadeUpPlayer::Avatar);
    return person == MadeUpPlayers().end() ? HttpAnswer{404, ""} : HttpAnswer{200, PortraitOf(*person)};
  }

  // Answers with the game's icon: a white die that shows a five, with a red dot in its middle.
  HttpAnswer Icon(const HttpRequest&) {
    constexpr std::uint32_t green = 0x3DB868, grey = 0xC9D2E3, white = 0xFFFFFF, black = 0x232838, red = 0xF0443E;
    // All places and sizes are in percent of the picture's size.
    constexpr double die = 66, dieCorner = 15;   // the die's size, and the radius of its corners
    constexpr double dot = 13, dotRadius = 6.5;  // a box with such round corners is a circle
    constexpr double middle = 48;                // the height at which the middle of the die's face lies
    constexpr double toOuterDot = 17;            // how far the outer dots are from there, in both directions

    Sketch sketch(200, green);                              // 200 x 200 pixels
    sketch.Box(grey, 50, middle + 6, die, die, dieCorner);  // the die's lower edge
    sketch.Box(white, 50, middle, die, die, dieCorner);     // its face
    // Each Pair draws one dot on the left and one on the right.
    sketch.Pair(black, toOuterDot, middle - toOuterDot, dot, dot, dotRadius);
    sketch.Pair(black, toOuterDot, middle + toOuterDot, dot, dot, dotRadius);
    sketch.Box(red, 50, middle, dot, dot, dotRadius);
    return {200, sketch.Png()};
  }
};

const Joins<Portraits> services;

}  // namespace
}  // namespace LocalServer
