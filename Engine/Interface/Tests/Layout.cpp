/*
 * Checks where rectangles, layout groups and labels end up on the canvas, and how translated terms
 * reach labels. Most tests show a small tree, change a place, text, parent or parameter, and
 * compare the resulting areas, lines or drawn corners with numbers worked out by hand. Areas have
 * their origin at the bottom left with Y going up, in screen pixels, while places are given in
 * canvas units. The two are equal until a test changes the screen's size. Layout changes show only
 * after a step or a forced rebuild.
 */
#include "Engine/Interface/Layout.h"

#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Tests/InterfaceTest.h"
#include "Engine/Interface/Text.h"
#include "Engine/Text/Font.h"
#include "Engine/Text/Localize.h"
#include "Engine/Text/Paragraph.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using Rectangles = InterfaceTest;
using Layouts = InterfaceTest;
using Labels = InterfaceTest;
using Terms = InterfaceTest;

TEST_F(Rectangles, StandWhereTheirWordsSay) {
  // Without an anchor the rectangle is centred: (1080 - 400) / 2 = 340 and (1920 - 120) / 2 = 900.
  // A star stretches along that side, and "at" shifts from the anchor, so -8,40 puts the right
  // edge at 1072 and the bottom at 40. Four insets count left, top, right, bottom.
  const std::pair<std::string_view, Rect> cases[] = {
      {"", {{0, 0}, {1080, 1920}}},
      {"400x120", {{340, 900}, {740, 1020}}},
      {"top *x120 inset 32", {{32, 1768}, {1048, 1888}}},
      {"bottom-right 96x96 at -8,40", {{976, 40}, {1072, 136}}},
      {"inset 10,20,30,40", {{10, 40}, {1050, 1900}}},
      {"left 100x* inset 16,60", {{16, 60}, {116, 1860}}},
  };
  Show(R"("A": { "Rectangle": {} })");
  for (const auto& [words, area] : cases) {
    The<Rectangle>("A").SetPlace(words);
    EXPECT_EQ(AreaOf("A"), area) << words;
  }
  for (const char* wrong : {"400", "upper 4x4", "inset 1,2,3", "at 5", "4xinf"}) {
    EXPECT_FALSE(Anchoring::Parse(wrong)) << wrong;
  }
}

TEST_F(Rectangles, FollowTheScreenAndKeepWhatWasMoved) {
  Show(R"("Plain": { "children": { "A": { "Rectangle": "top-right 100x100", "position": [-50, 0, 0] } } },
          "Other": { "Rectangle": "bottom-left 200x200" })");
  EXPECT_EQ(AreaOf("A"), (Rect{{930, 1820}, {1030, 1920}}));
  // The move by world position has to end up in the offset from the anchor, or the next change of
  // the screen would undo it.
  Named("A").SetPosition(Named("A").Position() + Vector3{0, -20, 0});
  EXPECT_EQ(The<Rectangle>("A").Position(), (Vector2{-50, -20}));
  Named("Plain").AddChild(Named("A").Clone()).SetName("Copy");

  Screen::Size = {1000, 960};  // half as high: 2000 units wide
  Step();
  // One unit is now half a pixel. The right edge is at 2000 - 50 = 1950 units, or 975 pixels, and
  // the top at 1920 - 20 = 1900 units, or 950 pixels.
  const Rect moved{{925, 900}, {975, 950}};
  EXPECT_EQ(AreaOf("A"), moved);
  EXPECT_EQ(AreaOf("Copy"), moved);
  // The middle of the 100 by 100 square, measured in units from its own top right corner.
  EXPECT_EQ(The<Rectangle>("A").ScreenToLocal({950, 925}), (Vector2{-50, -50}));

  // The first keeps its place on the screen and so gets a new offset. The second keeps its offset
  // of -50,-20 and moves to the top right corner of the new parent: right edge 200 - 50 = 150
  // units, or 75 pixels.
  Named("A").SetParent(&Named("Other"), Keep::WorldPlacement);
  Named("Copy").SetParent(&Named("Other"));
  EXPECT_EQ(AreaOf("A"), moved);
  EXPECT_EQ(AreaOf("Copy"), (Rect{{25, 40}, {75, 90}}));
}

TEST_F(Rectangles, ACanvasThatIsPutUnderAnotherNoLongerCoversTheScreen) {
  Screen::Size = {540, 960};
  Show("");
  Object& view = AddObject("View");
  Rectangle::Of(view).SetPlace("top 200x100");
  view.Add<Canvas>();
  // As a canvas of its own it ignores the place it was given. Under the other canvas that place
  // counts: 200 units in the middle of 1080 are 440 to 640, or 220 to 320 pixels.
  EXPECT_EQ(view.Rectangle()->ScreenArea(), (Rect{{0, 0}, {540, 960}}));
  view.SetParent(Root);
  EXPECT_EQ(AreaOf("View"), (Rect{{220, 910}, {320, 960}}));
}

TEST_F(Layouts, ShareTheRoomByWishes) {
  // In the first case 100 + 20 + 80 leaves 200 of the 400 free, so the row starts at 100. Flexible
  // widths of 3 and 1 split the room into 300 and 100. When wishes exceed the room, each child
  // gets the same share of the way from minimum to preferred: 400 - 200 is half of 600 - 200, so A
  // gets 200 + 100 and B gets 100.
  const struct {
    std::string_view Group, A, B;
    Rect AreaOfA, AreaOfB;
  } cases[] = {
      {R"("HorizontalLayout": 20)",
       R"("Rectangle": "100x50")",
       R"("Rectangle": "80x*")",
       {{100, 75}, {200, 125}},
       {{220, 0}, {300, 200}}},
      {R"("HorizontalLayout": { "Padding": 10, "Align": "TopLeft" })",
       R"("Rectangle": "100x50")",
       R"("Image": {})",
       {{10, 140}, {110, 190}},
       {{110, 10}, {390, 190}}},
      {R"("VerticalLayout": { "Align": "BottomRight" })",
       R"("Rectangle": "100x50")",
       R"("Rectangle": "*x30")",
       {{300, 30}, {400, 80}},
       {{0, 0}, {400, 30}}},
      {R"("HorizontalLayout": {})",
       R"("LayoutElement": { "FlexibleWidth": 3 })",
       R"("Image": {})",
       {{0, 0}, {300, 200}},
       {{300, 0}, {400, 200}}},
      {R"("HorizontalLayout": {})",
       R"("LayoutElement": { "MinWidth": 200, "PreferredWidth": 400 })",
       R"("LayoutElement": { "PreferredWidth": 200 })",
       {{0, 0}, {300, 200}},
       {{300, 0}, {400, 200}}},
      {R"("VerticalLayout": {})",
       R"("Rectangle": "top-left 10x10", "LayoutElement": { "IgnoreLayout": true })",
       R"("Image": {})",
       {{0, 190}, {10, 200}},
       {{0, 0}, {400, 200}}},
      {R"("GridLayout": { "CellSize": [250, 60], "Spacing": [10, 20] })",
       R"("Image": {})",
       R"("Image": {})",
       {{75, 110}, {325, 170}},
       {{75, 30}, {325, 90}}},
  };
  for (const auto& each : cases) {
    // The group is in the bottom left corner, so areas on the screen are also areas within the
    // group. In the grid two cells of 250 do not fit side by side, so they stack: 60 + 20 + 60 =
    // 140, which leaves 30 above and below.
    Show(fmt::format(R"("G": {{ "Rectangle": "bottom-left 400x200", {}, "children": {{ "A": {{{}}}, "B": {{{}}} }} }})",
                     each.Group, each.A, each.B));
    EXPECT_EQ(AreaOf("A"), each.AreaOfA) << each.Group << each.A;
    EXPECT_EQ(AreaOf("B"), each.AreaOfB) << each.Group << each.A;
  }
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(Layouts, FollowEveryChangeOfTheirChildren) {
  // The list has no height of its own. The fitter takes it from the children, and a line of size
  // 50 is 60 high, more than the icon's 40.
  Show(R"("List": { "Rectangle": "top 300x0", "VerticalLayout": 10, "SizeFitter": "Height", "children": {
            "Row": { "HorizontalLayout": {}, "children": {
              "Icon": { "Rectangle": "100x40" }, "Label": { "Text": { "Text": "One", "Size": 50 } } } },
            "Last": { "Rectangle": "*x100" } } })");
  const auto height = [&] { return AreaOf("List").Height(); };
  EXPECT_EQ(height(), 60 + 10 + 100);
  The<Text>("Label").SetText("Once twice");
  EXPECT_EQ(height(), 170) << "not before the next pass";
  // The icon leaves 200 of the 300 units, so the longer text takes two lines, and the change has
  // to pass from the label through the row to the list.
  Layout::RebuildNow(The<Rectangle>("List"));
  EXPECT_EQ(height(), 120 + 10 + 100) << "wrapped in what the icon leaves";

  Named("Last").SetSiblingIndex(0);
  Step();
  EXPECT_EQ(AreaOf("Last").Max.Y, 1920);
  Named("Row").SetActive(false);
  Step();
  // A hidden child takes neither room nor spacing, or this would be 110.
  EXPECT_EQ(height(), 100);
  Named("List").AddChild(Named("Last").Clone()).SetName("Copy");
  Step();
  EXPECT_EQ(height(), 210);
  Named("Copy").SetParent(Root);
  Step();
  EXPECT_EQ(height(), 100);

  The<VerticalLayout>("List").SetEnabled(false);
  // With the group off, the child stays where it is put, 500 below the list's top at 1920, and
  // keeps the size it was last given.
  Named("Last").SetLocalPosition({0, -500, 0});
  Step();
  EXPECT_EQ(AreaOf("Last").Center().Y, 1420);
  EXPECT_EQ(AreaOf("Last").Height(), 100);
  The<VerticalLayout>("List").SetEnabled(true);
  Step();
  EXPECT_EQ(AreaOf("Last").Max.Y, 1920);
  Destroy(Named("Last"));
  Step();
  Step();
  EXPECT_EQ(height(), 0);
}

TEST_F(Labels, CurveEveryApostropheWhateverLettersAreBesideIt) {
  // Glyph numbers show which shapes the font picked, so equal lists mean the straight mark is
  // drawn as the curved one.
  const auto glyphs = [](std::string_view word) {
    std::vector<std::uint32_t> ids;
    for (const Font::Glyph& glyph : Font::Default().Shape(word)) ids.push_back(glyph.Id);
    return ids;
  };
  EXPECT_EQ(glyphs("you're"), glyphs("you’re"));
  EXPECT_EQ(glyphs("I'll"), glyphs("I’ll"));
  EXPECT_EQ(glyphs("Raiders'"), glyphs("Raiders’"));
}

TEST_F(Labels, LeaveNoWordAloneBelowAFullLine) {
  Paragraph text;
  text.Shape("one two six ten one two six ten one", Font::Default(), {44, 0, false});
  // Slightly less than the full width pushes just the last word down. The two assertions that
  // follow confirm this, as otherwise there would be nothing to balance.
  text.Wrap(text.FullWidth() * 0.95f);
  ASSERT_EQ(text.Lines().size(), 2u);
  ASSERT_LT(text.Lines()[1].Width, text.Lines()[0].Width / 4);
  text.Balance();
  ASSERT_EQ(text.Lines().size(), 2u);
  EXPECT_GT(text.Lines()[1].Width, text.Lines()[0].Width * 0.7f);
}

TEST_F(Labels, BreakIntoEvenLinesOnWhicheverSideTheyBegin) {
  Show(
      R"("Left": { "Text": { "Align": "Left" } }, "Center": { "Text": {} }, "Right": { "Text": { "Align": "Right" } })");
  for (const char* name : {"Left", "Center", "Right"}) {
    auto& text = The<Text>(name);
    text.SetText("one two six ten one two six ten one");
    text.Rectangle().SetPlace(fmt::format("{}x300", text.PreferredWidth() * 0.95f));
    ASSERT_EQ(text.LineCount(), 2);
    // Both start beyond any corner, so the first one found replaces them.
    float from = 1080, to = -1080;  // of the lower line
    for (const InterfaceVertex& vertex : text.Mesh().Vertices) {
      // Positions count from the middle of the rectangle and the two lines lie around it, so the
      // lower one is below zero.
      if (vertex.Position.Y > -10) continue;
      from = std::min(from, vertex.Position.X);
      to = std::max(to, vertex.Position.X);
    }
    // A lone "one" would be about a ninth of the whole width, an even half clearly more than 0.4.
    EXPECT_GT(to - from, text.PreferredWidth() * 0.4f) << name;
  }
}

TEST_F(Labels, WrapAndShrinkToFit) {
  // A line of size 44 is about 53 high, so it fits into 60 but has to shrink for 50. Four lines
  // need about 211, so the text with an empty line shrinks in 200. A word too wide shrinks first
  // and is broken only when that is not enough. A place without any room shrinks nothing, and an
  // empty text has no lines.
  const struct {
    std::string_view Place, Text;
    int Lines;
    bool IsShrunk, Overflows;
  } cases[] = {
      {"600x60", "Roll the dice", 1, false, false},
      {"200x200", "Roll the dice", 2, false, false},
      {"200x50", "Roll the dice", 1, true, false},
      {"200x200", "Congratulations", 1, true, false},
      {"100x200", "Congratulations", 2, true, false},
      {"60x30", "Roll the dice again and again", 6, true, true},
      {"600x200", "a\n\nb<br>c", 4, true, false},
      {"0x0", "Roll the dice", 1, false, false},
      {"600x60", "", 0, false, false},
  };
  Show(R"("A": { "Text": {} })");
  auto& text = The<Text>("A");
  for (const auto& each : cases) {
    SCOPED_TRACE(fmt::format("{} {}", each.Place, each.Text));
    text.Rectangle().SetPlace(each.Place);
    text.SetText(each.Text);
    EXPECT_EQ(text.LineCount(), each.Lines);
    EXPECT_EQ(text.ShownSize() < 44, each.IsShrunk);
    EXPECT_EQ(text.Overflows(), each.Overflows);
  }
}

TEST_F(Labels, ALineTooLongForItsFieldMovesWithTheCaret) {
  Show(R"("A": { "Rectangle": "300x60", "Text": { "Align": "Left", "Wrap": false, "MinSize": 44 } })");
  auto& text = The<Text>("A");
  const std::string words = "The quick brown fox jumps over the lazy dog";
  text.SetText(words);
  const float width = text.PreferredWidth();
  // The field reaches from -150 to 150. With the caret at the end the line slides left until the
  // caret is at 147, just inside the edge. Place 22 of 43 is near the middle of the text, so its
  // start is known only roughly. The last case shows that the line slides back.
  const struct {
    std::size_t Place;
    float Caret, Start;
  } cases[] = {{0, -150, -150}, {words.size(), 147, 147 - width}, {22, 0, -width / 2}, {0, -150, -150}};
  for (const auto& each : cases) {
    text.SetCaret(each.Place);
    const std::vector<InterfaceVertex>& corners = text.Mesh().Vertices;
    // The caret is drawn last, so the fourth corner from the end is the first one of its quad.
    EXPECT_NEAR(corners.rbegin()[3].Position.X, each.Caret, 4) << each.Place;
    EXPECT_NEAR(corners.front().Position.X, each.Start, each.Place == 22 ? 40 : 4) << each.Place;
  }
  EXPECT_EQ(text.ShownSize(), 44);
}

TEST_F(Labels, ObeyMarksAndShowTheRest) {
  Write("Icons/coin.json", R"({ "Sprite": "🪙" })");
  Show(R"("A": { "Text": {} })");
  auto& text = The<Text>("A");
  // The comma sets the text before the measuring, so these helpers leave the label changed.
  const auto width = [&](std::string_view shown) { return text.SetText(shown), text.PreferredWidth(); };
  // Each visible shape has four corners, and blanks have none. A mark that cannot be obeyed is
  // shown letter by letter: "<size=big>" gives 10, and the unknown sprite 16 without its blank. A
  // joined emoji counts once.
  const auto quads = [&](std::string_view shown) { return text.SetText(shown), text.Mesh().Vertices.size() / 4; };
  const std::pair<std::string_view, std::size_t> cases[] = {{"<b>a</b> <color=#FF0000>b</color>", 2},
                                                            {"<sprite name=\"coin\">5", 2},
                                                            {"a🎲b", 3},
                                                            {"👨‍👩‍👧❤️1️⃣", 3},
                                                            {"a<b", 3},
                                                            {"<sprite name=\"x\">", 16},
                                                            {"<size=big>", 10},
                                                            {"<noparse><b></noparse>", 3},
                                                            {"a\xFF", 2}};
  for (const auto& [shown, count] : cases) EXPECT_EQ(quads(shown), count) << shown;
  EXPECT_NEAR(width("<size=200%>Dice</size>"), 2 * width("Dice"), 2);
  EXPECT_EQ(width("<size=88>Dice"), width("<size=200%>Dice"));
  EXPECT_NEAR(width("x1,170.4") - width("x"), width("1,170.4"), 2) << "numbers are shaped by a shorter way";

  text.SetText("a<color=#FF0000>b</color>c");
  const auto& vertices = text.Mesh().Vertices;
  // Corners 0, 4 and 8 begin the three letters. Green is 255 in the label's own colour and 0 in
  // red, so the colour has to end with its tag.
  EXPECT_THAT((std::array{vertices[0].Color.G, vertices[4].Color.G, vertices[8].Color.G}), ElementsAre(255, 0, 255));
  text.SetRichText(false);
  EXPECT_EQ(quads("<b>"), 3u);
  EXPECT_TRUE(text.Font().HasCharacter(U'ж'));
  EXPECT_TRUE(text.Font().HasCharacter(U'🎲'));
  EXPECT_FALSE(text.Font().HasCharacter(U'漢'));
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(Terms, AreTranslatedWithTheirParameters) {
  Write("Gifts/Gifts.en.terms", "# gifts\ntitle = A gift\nnext = {[WHO]} in {[TIME]}\\n{[X]}\n");
  Write("Gifts/Gifts.de.terms", "language_de = Deutsch\ntitle=Ein Geschenk\r\n");
  Write("Hud/Hud.en.terms", "title = A present\nbroken\n");
  Show(R"("Title": { "Text": {}, "Localize": "title" },
          "Holder": { "LocalizationParamsManager": {}, "children": { "Next": { "Text": {}, "Localize": "next" } } })");
  // The second title is reported and the first stays in use, as "A gift" further down shows. A
  // line without '=' is reported by its number.
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("Hud.en.terms:1: the term \"title\""), HasSubstr("Hud.en.terms:2")));
  Logged.clear();

  auto& holder = The<LocalizationParamsManager>("Holder");
  // With false the labels are left as they are, so several values can be set before one update.
  holder.SetParameterValue("WHO", "{[TIME]}", false);
  EXPECT_EQ(The<Text>("Next").Value(), "{[WHO]} in {[TIME]}\n{[X]}");
  holder.SetParameterValue("TIME", "5m");
  // The inserted "{[TIME]}" stays as it is, since values are not searched again. A parameter
  // without a value keeps its placeholder.
  EXPECT_EQ(The<Text>("Next").Value(), "{[TIME]} in 5m\n{[X]}");
  Localization::AddGlobalSource(holder);
  // The call's own value for WHO wins over the holder's, TIME comes from the holder, and an empty
  // value does replace its placeholder.
  EXPECT_EQ(Localization::Translate("next", {{"WHO", "Ann"}, {"X", ""}}), "Ann in 5m\n");
  Localization::RemoveGlobalSource(holder);

  EXPECT_FALSE(Localization::SetLanguage("fr"));
  EXPECT_EQ(The<Text>("Title").Value(), "A gift");
  // The name comes from the term language_de. The file has no blanks around '=' and ends its line
  // with a carriage return, neither of which may show in the text.
  EXPECT_TRUE(Localization::SetLanguage("Deutsch"));
  EXPECT_EQ(The<Text>("Title").Value(), "Ein Geschenk");
  EXPECT_THAT(The<Text>("Next").Value(), HasSubstr("in 5m")) << "English stands in";

  EXPECT_EQ(Localization::Translate("") + Localization::Translate("lost") + Localization::Translate("lost"),
            "lostlost");
  // An unknown term is returned as it is and reported once, not at each request, and the empty
  // term is not reported.
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("\"lost\"")));
}

}  // namespace
}  // namespace Engine
