/*
 * Checks what the interface draws by painting its batches in software and comparing single pixels,
 * given as hex colours. Tests load content with Show, change objects through their setters, and
 * ask ColorAt for a point; each such call builds the batches anew, so it also stands for a frame
 * and uses up the changes marked so far. That matters to the tests about kept vertices, where the
 * number and order of the calls decide whether something is reused or entered again. The last
 * test, only in builds with the address sanitizer, counts allocations instead of looking at
 * colours.
 */
#include <sanitizer/allocator_interface.h>

#include "Engine/Input/EventSystem.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Tests/InterfaceTest.h"
#include "Engine/Interface/Text.h"
#include "Engine/Text/Atlas.h"

namespace Engine {
namespace {

using testing::HasSubstr;
using testing::IsEmpty;

using Drawing = InterfaceTest;

// What the batches, of upright quads, make of a point over black.
Vector3 Paint(const InterfaceBatches& list, Vector2 point) {
  // A point that no quad covers stays black, which is why the tests expect "000000" wherever
  // something has vanished.
  Vector3 paint;
  for (const Batch& batch : list.Batches) {
    if (!batch.Clip.Contains(point)) continue;
    // Each quad has six indices. The first and the third lead to its lower left and upper right
    // corners, which describe all of it only as long as it isn't turned.
    for (std::uint32_t i = batch.FirstIndex; i < batch.FirstIndex + batch.IndexCount; i += 6) {
      const InterfaceVertex &low = list.Vertices.at(list.Indices.at(i)),
                            &high = list.Vertices.at(list.Indices.at(i + 2));
      const Rect quad{low.Position, high.Position};
      if (!quad.Contains(point)) continue;
      const Vector2 from = point - quad.Min;
      const Vector2 uv = Rect{low.Uv, high.Uv}.At({from.X / quad.Width(), from.Y / quad.Height()});
      const auto [width, height] = batch.Texture->Size;
      // Cuts off the fractions, so the nearest texel isn't blended with its neighbours. In a
      // texture of 4x2, a uv of (0.5, 0.75) gives row 1 and column 2, thus texel 6, whose four
      // bytes begin at 24.
      const int texel = static_cast<int>(uv.Y * static_cast<float>(height)) * width +
                        static_cast<int>(uv.X * static_cast<float>(width));
      const std::uint8_t* const bytes = &batch.Texture->Pixels.at(static_cast<std::size_t>(texel) * 4);
      const Color own = Color32{bytes[0], bytes[1], bytes[2], bytes[3]}.ToColor(), by = low.Color.ToColor();
      // Quads are painted in the order of the list, so later ones cover earlier ones. White with
      // an alpha of 0.2 over blue gives (0.2, 0.2, 1), or "3333FF".
      paint = Lerp(paint, {own.R * by.R, own.G * by.G, own.B * by.B}, own.A * by.A);
    }
  }
  return paint;
}

std::string ColorAt(Vector2 point) {
  const Vector3 paint = Paint(BuildInterfaceBatches(), point);
  const Color32 color = Color32::Of({paint.X, paint.Y, paint.Z});
  return fmt::format("{:02X}{:02X}{:02X}", color.R, color.G, color.B);
}

TEST_F(Drawing, ShowsEachThingInItsPlaceAndOrder) {
  const std::uint8_t redOverGreen[] = {255, 0, 0, 0, 255, 0};
  // One pixel wide and two high, with three bytes for each pixel and the upper row first: red
  // fills the upper half of the picture, and green the lower.
  Write("flag.png", MakePng({1, 2}, 3, redOverGreen));
  // The points lie close to the edge that a case is about. A FillAmount of 0.4 from the bottom
  // ends at a height of 40, so 39 is green and 41 shows the blue below. With its aspect preserved,
  // the flag is 50 wide and begins at 25, so 20 is blue. Tiles are 2 high: 2.5 is in the lower
  // half of the second one, and 3.5 in its upper half.
  const struct {
    std::string_view Top;
    Vector2 Point;
    std::string_view Color;
  } cases[] = {
      {R"("Image": "box")", {1, 1}, "FFFFFF"},
      {R"("Image": {})", {50, 50}, "0000FF"},
      {R"("Image": "box:24")", {3, 97}, "0000FF"},
      {R"("Image": "box:24:8")", {50, 97}, "FFFFFF"},
      {R"("Image": "box:24:8")", {50, 4}, "B2B2B2"},
      {R"("Image": "ring:24:6")", {50, 50}, "0000FF"},
      {R"("Image": "ring:24:6")", {3, 50}, "FFFFFF"},
      {R"("Image": "hole:24")", {3, 97}, "FFFFFF"},
      {R"("Image": "hole:24")", {3, 50}, "0000FF"},
      {R"("Image": "flag")", {50, 80}, "FF0000"},
      {R"("Image": { "Sprite": "flag", "FillAmount": 0.4, "FillOrigin": "Bottom" })", {50, 39}, "00FF00"},
      {R"("Image": { "Sprite": "flag", "FillAmount": 0.4, "FillOrigin": "Bottom" })", {50, 41}, "0000FF"},
      {R"("Image": { "Sprite": "flag", "PreserveAspect": true })", {20, 80}, "0000FF"},
      {R"("Image": { "Sprite": "flag", "Type": "Tiled" })", {50, 2.5f}, "00FF00"},
      {R"("Image": { "Sprite": "flag", "Type": "Tiled" })", {50, 3.5f}, "FF0000"},
      {R"("Text": { "Text": "i i", "Size": 90, "Style": 4 })", {50, 5}, "FFFFFF"},
      {R"("Text": { "Text": "i i", "Size": 90, "Style": 64 })", {50, 45}, "FFFFFF"},
      {R"("Text": { "Text": "i i", "Size": 90, "Style": 4 })", {50, 45}, "0000FF"},
      {R"("Image": "🟥")", {50, 50}, "F44336"},
      {R"("Text": { "Text": "I", "Size": 90, "Color": "#FF0000", "Outline": 8, "OutlineColor": "#00FF00" })",
       {50, 50},
       "FF0000"},
      {R"("Text": { "Text": "I", "Size": 90, "Outline": 8, "OutlineColor": "#00FF00" })", {60, 50}, "00FF00"},
      {R"("Text": { "Text": "I", "Size": 90, "Align": "Left" })", {13, 50}, "FFFFFF"},
      {R"("CanvasGroup": 0.2, "children": { "In": { "Image": "box", "Canvas": { "OverrideSorting": true } } })",
       {50, 50},
       "3333FF"},
      {R"("Image": "box", "Canvas": { "SortingOrder": -1, "OverrideSorting": true })", {50, 50}, "0000FF"},
      {R"("Image": "box", "scale": [0.5, 0.5, 1])", {20, 50}, "0000FF"},
      {R"("Mask": 30, "children": { "In": { "Image": "box" } })", {20, 50}, "0000FF"},
      {R"("Mask": 30, "children": { "In": { "Image": "box" } })", {40, 50}, "FFFFFF"},
      {R"("Image": { "Color": "#FF0000" }, "Button": false)", {50, 50}, "4D4D4D"},
  };
  for (const auto& [top, point, color] : cases) {
    // Doubled braces come out of fmt as single ones. Braces within `top` need no doubling, because
    // it is an argument and not part of the format.
    Show(fmt::format(R"("Low": {{ "Rectangle": "bottom-left 100x100", "Image": {{ "Color": "#0000FF" }},
                                  "children": {{ "Top": {{ {} }} }} }})",
                     top));
    EXPECT_EQ(ColorAt(point), color) << top;
  }
  // A case that paints the right colour still fails the test if it has logged anything.
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(Drawing, FollowsEveryChangeThoughItKeepsWhatItHas) {
  // Begins more pages than the atlas keeps, so it is emptied before the next frame.
  const auto fillAtlas = [] {
    for (int i = 0; i < 9; ++i) Atlas::Take({Atlas::LargestSize, Atlas::LargestSize});
  };
  fillAtlas();  // earlier tests may have left the key and the label on different pages
  Show(R"("Label": { "Text": "1" }, "Key": { "Rectangle": "bottom-left 100x100 at 0,50", "Button": { "Sink": 10 },
          "CanvasGroup": {}, "Image": "box:8" })");
  // The key reaches from 50 to 150 in height, so this point is 5 below its upper edge.
  const Vector2 point{50, 145};
  EXPECT_EQ(ColorAt(point), "FFFFFF");
  EXPECT_EQ(BuildInterfaceBatches().Batches.size(), 1u);
  // The label comes before the key, so three more letters move the place of the key's vertices in
  // the list, although the key itself hasn't changed.
  The<Text>("Label").SetText("1234");
  EXPECT_EQ(ColorAt(point), "FFFFFF");
  Named("Key").SetActive(false);
  The<Text>("Label").SetText("1234 5678 9012");  // takes the place of the key's vertices
  EXPECT_EQ(ColorAt(point), "000000");
  The<Text>("Label").SetText("1234");
  Named("Key").SetActive(true);
  EXPECT_EQ(ColorAt(point), "FFFFFF");
  The<Image>("Key").SetColor({1, 0, 0});
  EXPECT_EQ(ColorAt(point), "FF0000");
  The<CanvasGroup>("Key").Alpha = 0.2f;
  EXPECT_EQ(ColorAt(point), "330000");
  // A pressed key sinks by 10, so its upper edge is at 140 and the point at 145 is bare.
  Press(point);
  EXPECT_EQ(ColorAt(point), "000000");
  Release();

  const std::uint32_t generation = Atlas::Generation();
  fillAtlas();
  EXPECT_EQ(ColorAt(point), "330000");
  // Without a new generation, the colour above would prove nothing about an emptied atlas.
  EXPECT_NE(Atlas::Generation(), generation);
}

TEST_F(Drawing, ATreeThatWasKeptIsEnteredAgainAfterEachKindOfChange) {
  // Each change must uncover the black at (10, 10). Scaled by 0.1 around its middle, the branch
  // covers only 45 to 55. A size of (-60, -60) leaves the leaf 30 to 70.
  const std::pair<std::string_view, std::function<void()>> cases[] = {
      {"moved", [&] { Named("Leaf").SetLocalPosition({500, 0, 0}); }},
      {"scaled", [&] { Named("Branch").SetLocalScale({0.1f, 0.1f, 1}); }},
      {"resized", [&] { The<Rectangle>("Leaf").SetSize({-60, -60}); }},
      {"coloured", [&] { The<Image>("Leaf").SetColor({0, 0, 0}); }},
      {"hidden", [&] { Named("Branch").SetActive(false); }},
      {"switched off", [&] { The<Image>("Leaf").SetEnabled(false); }},
      {"destroyed", [&] { DestroyNow(Named("Leaf")); }},
      {"taken away", [&] { Named("Branch").SetParent(&Named("Far")); }},
      {"covered", [&] { Named("Branch").SetSiblingIndex(0); }},
      {"faded",
       [&] {
         auto& group = Named("Branch").Add<CanvasGroup>();
         // Draws once with the new group, so that only the assignment to Alpha is left to be
         // noticed.
         ColorAt({});
         group.Alpha = 0;
       }},
  };
  for (const auto& [name, change] : cases) {
    Show(R"("Tree": { "Rectangle": "bottom-left 100x100", "children": { "Dark": { "Image": { "Color": "#000000" } },
                      "Branch": { "children": { "Leaf": { "Image": "box" } } } } },
            "Far": { "Rectangle": "top *x10" })");
    // The first call enters the tree and the second finds it unchanged, so `change` meets a tree
    // that was kept.
    EXPECT_EQ(ColorAt({10, 10}) + ColorAt({10, 10}), "FFFFFFFFFFFF");
    change();
    EXPECT_EQ(ColorAt({10, 10}), "000000") << name;
  }
}

TEST_F(Drawing, ABrokenPictureOrFontIsReportedByNameAndTheRestIsShown) {
  Write("torn.png", "\x89PNG\r\n\x1A\n and no more");
  Write("smudged.ttf", "no font");
  Show(R"("A": { "Image": "torn" }, "B": { "Image": "box:x" }, "C": { "Text": { "Text": "Hi", "Font": "smudged" } })");
  for (const char* name : {"torn.png", "box:x", "smudged.ttf"}) EXPECT_THAT(Logged, testing::Contains(HasSubstr(name)));
  // Eight vertices are two quads, as many as "Hi" has letters.
  EXPECT_EQ(BuildInterfaceBatches().Vertices.size(), 8u);
}

#if __has_feature(address_sanitizer)
// The hook is a plain function that can't capture, so the count lives outside the test. Being per
// thread, it leaves out what other threads allocate.
thread_local int allocations = 0;

TEST_F(Drawing, AScreenThatStandsStillAllocatesNothing) {
  Show(R"("List": { "ScrollView": {}, "Mask": {}, "children": {
            "Rows": { "Rectangle": "top *x0", "VerticalLayout": {}, "SizeFitter": "Height", "children": {
              "A": { "Text": "Roll 🎲" }, "B": { "Rectangle": "*x2000", "Image": "box:24", "Button": {} } } } } })");
  const auto frame = [&] {
    Step();
    EventSystem::HitAt({540, 960});
    return BuildInterfaceBatches().Version;
  };
  // The first frame may allocate, as it loads and arranges everything. So the hooks are installed
  // only after it.
  const std::uint64_t version = frame();
  __sanitizer_install_malloc_and_free_hooks([](const volatile void*, std::size_t) { ++allocations; },
                                            [](const volatile void*) {});
  const std::uint64_t still = frame();
  // Read at once, because SetText and the checks below may allocate too.
  const int whileStill = allocations;
  The<Text>("A").SetText("Another text, and a longer one");
  const std::uint64_t changed = frame();
  // Shows that the hooks do count; otherwise, the zero below could mean that they were never
  // called.
  EXPECT_GT(allocations, whileStill);
  EXPECT_EQ(whileStill, 0);
  EXPECT_EQ(still, version);
  EXPECT_NE(changed, version);
}
#endif

}  // namespace
}  // namespace Engine
