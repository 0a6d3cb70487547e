#include "Engine/Text/Atlas.h"

#include <algorithm>
#include <cstring>

#include "Orvane.Framework/Errors/Errors.h"

namespace Engine {
namespace {

constexpr int AtlasGap = 2;  // pixels between two pictures, so that none shows at the other's edge when it is scaled
constexpr std::size_t MostPages = 8;

// A row of pictures that have nearly the same height. `Left` is where the next picture is placed.
struct Shelf {
  Texture* Page;
  int Left, Top, Height;
};

// Sets the first pixel, copies it to the second one, copies both to the next two, then four, eight and so on. A page
// has a million pixels, and setting each of them takes long in a build that isn't optimised.
void FillWithTransparentWhite(std::vector<std::uint8_t>& pixels) {
  constexpr std::uint8_t transparentWhite[] = {255, 255, 255, 0};
  std::size_t filled = sizeof(transparentWhite);
  std::memcpy(pixels.data(), transparentWhite, filled);
  while (filled < pixels.size()) {
    const std::size_t copied = std::min(filled, pixels.size() - filled);
    std::memcpy(pixels.data() + filled, pixels.data(), copied);
    filled += copied;
  }
}

// Pictures are placed on the pages like books: side by side on a shelf, and the shelves below each other.
struct AtlasPages {
  std::vector<std::unique_ptr<Texture>> Pages;
  std::size_t UsedPages = 0;      // only the first pages have pictures; the others are kept for later
  int FreeTop = Atlas::PageSize;  // where the next shelf begins on the last used page
  std::vector<Shelf> Shelves;
  TextureRegion White;

  // The pages are never destroyed. A texture that is destroyed removes itself from the list of all entities, but at the
  // end of the program, this list may no longer exist.
  static AtlasPages& All() {
    static AtlasPages& all = *new AtlasPages;
    return all;
  }

  // The pages from before the atlas was emptied are used again first.
  void BeginPage() {
    if (UsedPages == Pages.size()) Pages.push_back(std::make_unique<Texture>());
    Texture& page = *Pages[UsedPages];
    ++UsedPages;
    FreeTop = AtlasGap;

    constexpr std::size_t bytesPerPixel = 4;
    page.SetName("Atlas");
    page.Size = {Atlas::PageSize, Atlas::PageSize};
    page.Pixels.resize(bytesPerPixel * Atlas::PageSize * Atlas::PageSize);
    FillWithTransparentWhite(page.Pixels);
  }

  Shelf& FindShelf(IntVector2 size) {
    // Heights are rounded up to a multiple of 8, so that pictures of nearly the same height share a shelf.
    const int height = (size.Y + AtlasGap + 7) / 8 * 8;
    for (Shelf& shelf : Shelves) {
      const int right = shelf.Left + size.X + AtlasGap;
      if (shelf.Height == height && right <= Atlas::PageSize) return shelf;
    }

    const bool isPageFull = FreeTop + height > Atlas::PageSize;
    if (isPageFull) BeginPage();
    Texture* const page = Pages[UsedPages - 1].get();
    Shelves.push_back({.Page = page, .Left = AtlasGap, .Top = FreeTop, .Height = height});
    FreeTop += height;
    return Shelves.back();
  }
};

// The coordinates of textures go from 0 to 1.
Vector2 ToTextureCoordinates(int x, int y) {
  return Vector2{static_cast<float>(x), static_cast<float>(y)} / Atlas::PageSize;
}

}  // namespace

// Reserves a place for a picture. The caller then writes the pixels.
Atlas::Room Atlas::Take(IntVector2 size) {
  if (size.X > LargestSize || size.Y > LargestSize) throw Framework::ArgumentError("The picture is too large.");
  Shelf& shelf = AtlasPages::All().FindShelf(size);
  const int left = shelf.Left, top = shelf.Top;
  shelf.Left += size.X + AtlasGap;

  Texture& page = *shelf.Page;
  ++page.Version;  // tells the renderer to send the texture to the graphics device again
  const TextureRegion region{.Texture = &page,
                             .TopLeft = ToTextureCoordinates(left, top),
                             .BottomRight = ToTextureCoordinates(left + size.X, top + size.Y)};
  constexpr int bytesPerPixel = 4;
  return {.Region = region, .First = page.Pixels.data() + (top * PageSize + left) * bytesPerPixel};
}

// Areas of a plain colour are drawn with this white spot. So they need no texture of their own, and can be drawn
// together with letters.
TextureRegion Atlas::White() {
  TextureRegion& white = AtlasPages::All().White;
  if (white.Texture) return white;

  constexpr int side = 4;
  const Room room = Take({side, side});
  for (int y = 0; y < side; ++y) std::memset(room.Pixel(0, y), 255, side * 4);

  // The pixels around the spot are transparent, and must never be seen.
  const Vector2 middle = (room.Region.TopLeft + room.Region.BottomRight) / 2;
  white = {.Texture = room.Region.Texture, .TopLeft = middle, .BottomRight = middle};
  return white;
}

// Pictures that are still shown are drawn again after this.
void Atlas::EmptyWhenFull() {
  AtlasPages& atlas = AtlasPages::All();
  if (atlas.UsedPages <= MostPages) return;

  // The pages themselves are kept, and are filled again.
  atlas.UsedPages = 0;
  atlas.FreeTop = PageSize;  // so that the next picture begins a page
  atlas.Shelves.clear();
  atlas.White = {};
  ++_generation;  // tells everybody who keeps regions of the atlas that these are lost
}

}  // namespace Engine
