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

// Makes all pixels transparent white. Starting with one pixel, each step copies all that is filled so far behind it:
// then there are 2, 4, 8... A loop over the million pixels of a page takes long in a build that isn't optimised.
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

// The textures of the atlas. Pictures are placed on them like books: side by side on a shelf, and the shelves below
// each other.
struct AtlasPages {
  std::vector<std::unique_ptr<Texture>> Pages;
  std::size_t UsedPages = 0;      // only the first pages have pictures; the others are kept for later
  int FreeTop = Atlas::PageSize;  // where the next shelf begins on the last used page
  std::vector<Shelf> Shelves;
  TextureRegion White;

  // Never destroyed. At the end of the program, the table of all entities may be destroyed first, and textures need it.
  static AtlasPages& All() {
    static AtlasPages& all = *new AtlasPages;
    return all;
  }

  // Continues on an empty page. Makes a new one if no page is left from before the atlas was emptied.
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

  // Returns a shelf that has room for a picture of this size. Begins a new shelf if none has.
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

// Turns pixels of a page into the coordinates that textures have, from 0 to 1: half of the page's width is 0.5.
Vector2 ToTextureCoordinates(int x, int y) {
  return Vector2{static_cast<float>(x), static_cast<float>(y)} / Atlas::PageSize;
}

}  // namespace

// Reserves a place for a picture on one of the atlas's textures. The caller then writes the pixels.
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

// Returns a white spot of the atlas. Areas of a plain colour are drawn with it, so that they need no texture of their
// own and can be drawn together with letters. The spot is made at the first call.
TextureRegion Atlas::White() {
  TextureRegion& white = AtlasPages::All().White;
  if (white.Texture) return white;

  constexpr int side = 4;
  const Room room = Take({side, side});
  for (int y = 0; y < side; ++y) std::memset(room.Pixel(0, y), 255, side * 4);

  // The region is only the point in the middle, so that nothing of the transparent pixels around the spot ever shows.
  const Vector2 middle = (room.Region.TopLeft + room.Region.BottomRight) / 2;
  white = {.Texture = room.Region.Texture, .TopLeft = middle, .BottomRight = middle};
  return white;
}

// Empties the atlas if it has grown to more than MostPages textures. Pictures that are still shown are drawn again.
void Atlas::EmptyWhenFull() {
  AtlasPages& atlas = AtlasPages::All();
  if (atlas.UsedPages <= MostPages) return;

  // The pages themselves are kept, to be filled again.
  atlas.UsedPages = 0;
  atlas.FreeTop = PageSize;  // so that the next picture begins a page
  atlas.Shelves.clear();
  atlas.White = {};
  ++_generation;  // tells everybody who keeps regions of the atlas that these are lost
}

}  // namespace Engine
