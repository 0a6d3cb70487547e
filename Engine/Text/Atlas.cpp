#include "Engine/Text/Atlas.h"

#include <cstring>

#include "Orvane.Framework/Errors/Errors.h"

namespace Engine {
namespace {

constexpr int AtlasGap = 2;  // keeps neighbours out of the filter's reach
constexpr std::size_t MostPages = 8;

// A row of pictures of about one height.
struct Shelf {
  Texture* Page;
  int Left, Top, Height;
};

struct AtlasPages {
  std::vector<std::unique_ptr<Texture>> Pages;
  std::size_t Used = 0;
  int FreeTop = Atlas::PageSize;  // of the last page in use
  std::vector<Shelf> Shelves;
  TextureRegion White;

  // Never destroyed: at the end of the program, the table of entities may be gone first.
  static AtlasPages& All() {
    static AtlasPages& all = *new AtlasPages;
    return all;
  }

  void BeginPage() {
    if (Used == Pages.size()) Pages.push_back(std::make_unique<Texture>());
    Texture& page = *Pages[Used++];
    page.SetName("Atlas");
    page.Size = {Atlas::PageSize, Atlas::PageSize};
    // Transparent white, by doubling: a loop over the pixels takes long in a build that isn't optimised.
    const std::size_t size = std::size_t{Atlas::PageSize} * Atlas::PageSize * 4;
    page.Pixels.resize(size);
    std::memcpy(page.Pixels.data(), "\xFF\xFF\xFF", 4);
    for (std::size_t done = 4; done < size; done *= 2) std::memcpy(&page.Pixels[done], page.Pixels.data(), done);
    FreeTop = AtlasGap;
  }

  Shelf& ShelfFor(IntVector2 size) {
    const int height = (size.Y + AtlasGap + 7) / 8 * 8;
    for (Shelf& shelf : Shelves) {
      if (shelf.Height == height && shelf.Left + size.X + AtlasGap <= Atlas::PageSize) return shelf;
    }
    if (FreeTop + height > Atlas::PageSize) BeginPage();
    Shelves.push_back({Pages[Used - 1].get(), AtlasGap, FreeTop, height});
    FreeTop += height;
    return Shelves.back();
  }
};

}  // namespace

Atlas::Room Atlas::Take(IntVector2 size) {
  if (size.X > LargestSize || size.Y > LargestSize) throw Framework::ArgumentError("The picture is too large.");
  Shelf& shelf = AtlasPages::All().ShelfFor(size);
  const int left = std::exchange(shelf.Left, shelf.Left + size.X + AtlasGap);
  ++shelf.Page->Version;
  const auto uv = [](int x, int y) { return Vector2{static_cast<float>(x), static_cast<float>(y)} / PageSize; };
  return {{shelf.Page, uv(left, shelf.Top), uv(left + size.X, shelf.Top + size.Y)},
          shelf.Page->Pixels.data() + (shelf.Top * PageSize + left) * 4};
}

TextureRegion Atlas::White() {
  TextureRegion& white = AtlasPages::All().White;
  if (white.Texture) return white;
  const Room room = Take({4, 4});
  for (int y = 0; y < 4; ++y) std::memset(room.Pixel(0, y), 255, 16);
  const Vector2 middle = (room.Region.TopLeft + room.Region.BottomRight) / 2;
  return white = {room.Region.Texture, middle, middle};
}

void Atlas::EmptyWhenFull() {
  AtlasPages& all = AtlasPages::All();
  if (all.Used <= MostPages) return;
  AtlasPages emptied;
  emptied.Pages = std::move(all.Pages);
  all = std::move(emptied);
  ++_generation;
}

}  // namespace Engine
