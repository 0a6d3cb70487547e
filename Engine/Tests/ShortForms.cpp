/*
 * Checks the short ways of writing content: references by name, colours from palettes, assets
 * given as text, inline or by address, and what is logged when an address leads nowhere. The
 * fixture writes a set of entries and a few single files, among them faulty ones that the last
 * fixture test wants to be reported. Load steps until an asset is there and keeps its handle, so
 * the references it returns stay good for the whole test. The death test at the end stands apart
 * and builds its own application.
 */
#include "Engine/Content/AssetReference.h"
#include "Engine/Content/Palette.h"
#include "Engine/Tests/ContentTest.h"

namespace Engine::ShortForms {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;

enum class Depth { Back, Fore = 99 };
// Names the value 99, which lies far from the other, so that "Fore" can be read from content. The
// return type alone carries it; the body has nothing to do.
[[maybe_unused]] Framework::FarMembers<Depth::Fore> DeclareFarMembers(Depth) {
  return {};
}

struct Glyph : DataAsset {
  std::string Sign;
  int Weight = 1;

  // The answer says whether the text is the asset itself. "*a/b" is, though it looks like a path;
  // "scan" isn't, and is taken as an address that leads to scan.bin.
  bool ReadText(std::string_view text) override { return Sign = text, text.starts_with('*'); }
  // Refuses the content of torn.bin, to give the check below a file that exists but can't be read.
  bool ReadBytes(std::string_view bytes) override { return Sign = bytes, bytes != "broken"; }
  static constexpr Framework::Members<&Glyph::Sign, &Glyph::Weight> DeclareFields;
};

struct Plate : Component {
  std::string Words;
  Color Tint;
  Depth Layer = Depth::Back;
  Ref<Glyph> Mark;
  AssetReference<Glyph> Later;

  using Self = Plate;
  static constexpr Framework::Members<&Self::Words, &Self::Tint, &Self::Layer, &Self::Mark, &Self::Later> DeclareFields;
};

struct Shelf : Component {
  std::vector<Ref<Plate>> Shows;
  // Left out of the content, these are filled from the nearest object of the same name. An
  // explicit null keeps one empty: "Card" has a child "Note", but its Note stays unset.
  Ref<Plate> Title, Footer, Note;

  using Self = Shelf;
  static constexpr Framework::Members<&Self::Shows, &Self::Title, &Self::Footer, &Self::Note> DeclareFields;
};

// Registered under the short name "Plate", among others, which the death test below uses a second
// time.
const Register<Glyph, Plate, Shelf> shortFormClasses;

struct ShortFormsTest : ContentTest {
  // The comment with its lone brace and the sign with an escaped quote and a brace are there to
  // mislead a reader that looks for entries by counting braces.
  ShortFormsTest()
      : ContentTest({{"Kit/Kit.set.json", R"({
          // "Old": { a comment, with a brace
          "Palette": { "Palette": { "Colors": { "Gold": "#FF0000", "Coin": "Gold 50%" } } },
          "Forest": { "Palette": { "Colors": { "Leaf": "#00FF0000" } } },
          "Star": { "Glyph": { "Sign": "\"}, star", "Weight": 3 } },
          "Comet": { "Glyph": { "template": "Star", "Weight": 4 } },
          "Sign": { "Plate": "none" },
          "Card": { "Shelf": { "Note": null }, "children": { "Title": "Sign", "Note": "Sign" } },
          "Page": { "scale": 2, "Shelf": ["#Title", "#First/Title"], "children": {
            "First": { "template": "Card", "children": { "Footer": "Sign" }, "parts": { "Title": { "Plate": "one" } } },
            "Second": { "template": "Card", "Shelf": { "Footer": "#Title" } },
            "Title": { "Plate": [{ "Tint": "Coin", "Layer": "Fore", "Mark": "*a/b" },
                                 { "Tint": "Forest/Leaf", "Mark": { "Sign": "inline" } },
                                 { "Mark": { "template": "Comet", "Sign": "variant" } }, { "Mark": "scan" }] } } }
        })"},
                     {"scan.bin", "bytes"},
                     {"torn.bin", "broken"},
                     {"Lost.json", R"({ "Plate": [{ "Later": "Nowhere" }, { "Later": "Card" }, { "Later": "*fine" },
                                                  { "Later": "Star", "Tint": "#12345" }, { "Later": "torn" }] })"}}) {}

  template <class T>
  T& Load(std::string_view key) {
    const LoadHandle<T> handle = Assets::Current().Load<T>(key);
    while (!handle.IsDone()) Step();
    // Without the stored handle the asset would have no holder once this function returns.
    Held.push_back(handle);
    return *Ref<T>(handle.Result());
  }

  std::vector<AnyLoadHandle> Held;
};

TEST_F(ShortFormsTest, ReferencesTakeTheNearestObjectOfTheirName) {
  const Object& page = Load<Object>("Page");
  EXPECT_THAT(Logged, IsEmpty());
  const auto plate = [&](const char* path) { return page.FindChild(path)->Find<Plate>(); };
  const auto shelf = [&](const char* path) { return page.FindChild(path)->Find<Shelf>(); };
  EXPECT_THAT(page.Find<Shelf>()->Shows, ElementsAre(plate("Title"), plate("First/Title")));
  // The page has a Title of its own and another inside "First"; the nearer one is taken.
  EXPECT_EQ(page.Find<Shelf>()->Title, plate("Title"));
  EXPECT_EQ(shelf("First")->Title->Words, "one");
  EXPECT_EQ(shelf("First")->Footer, plate("First/Footer"));
  // Here the content says "#Title" for the footer, and the address is looked up from "Second", not
  // from the page.
  EXPECT_EQ(shelf("Second")->Footer, plate("Second/Title"));
  EXPECT_FALSE(shelf("First")->Note);
  EXPECT_EQ(page.Local().Scale, (Vector3{2, 2, 2}));
}

TEST_F(ShortFormsTest, ColoursAndAssetsAreWrittenShort) {
  const std::vector<Plate*> plates = Load<Object>("Page").FindChild("Title")->FindAll<Plate>();
  ASSERT_EQ(plates.size(), 4u);
  // "Coin" is "Gold 50%": the red of Gold with half its alpha.
  EXPECT_EQ(plates[0]->Tint, (Color{1, 0, 0, 0.5f}));
  // Written with its palette's name in front. Its last two digits are the alpha, which is 0.
  EXPECT_EQ(plates[1]->Tint, (Color{0, 1, 0, 0}));
  EXPECT_EQ(ParseColor("Gold"), (Color{1, 0, 0, 1}));
  EXPECT_EQ(ParseColor("#FFC8ZZ"), std::nullopt);
  EXPECT_EQ(plates[0]->Layer, Depth::Fore);
  // The same text leads to the same asset, so the addresses can be compared.
  EXPECT_EQ(plates[0]->Mark, &Load<Glyph>("*a/b"));
  EXPECT_EQ(plates[1]->Mark->Sign, "inline");
  EXPECT_EQ(plates[2]->Mark->Sign, "variant");
  // The variant replaces the sign and takes its weight of 4 from "Comet", which in turn replaced
  // the 3 of "Star".
  EXPECT_EQ(plates[2]->Mark->Weight, 4);
  EXPECT_EQ(plates[3]->Mark->Sign, "bytes");
  EXPECT_EQ(Load<Glyph>("Comet").Sign, "\"}, star");
  // The set has seven entries: two palettes, two glyphs and three objects. The "Old" in the
  // comment must not count.
  EXPECT_EQ(Assets::Current().Labelled("Kit").size(), 7u);
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(ShortFormsTest, TheCheckFindsAddressesThatLeadNowhere) {
  Assets::Current().CheckAll();
  // The colour comes first, ahead of the addresses that Later holds. Numbers 2 and 3 are missing
  // because "*fine" and "Star" are good glyphs; number 4 gives two messages, one for the file and
  // one for the place that refers to it.
  EXPECT_THAT(Logged, ElementsAre(EndsWith("Lost.json/Plate/3/Tint: there is no colour \"#12345\""),
                                  EndsWith("Lost.json/Plate/0/Later: there is no \"Nowhere\""),
                                  EndsWith("Lost.json/Plate/1/Later: Card (Object) is no Glyph"),
                                  EndsWith("torn.bin can't be read as a Glyph."), HasSubstr("Plate/4/Later")));
}

TEST(ClassesDeathTest, TwoOfOneShortNameAreAnErrorAtTheStart) {
  // A different type from the Plate above, but with the same short name.
  struct Plate : Component {};
  const TemporaryFolder folder;
  const auto start = [&] {
    // Has to stand before the application, which finds the clash as it starts.
    const Register<Plate> second;
    const Framework::Listener log(Log::Written(), [](const LogEntry& entry) {
      // Code 3 can come only from here, so a crash or a quiet start fails the test. _Exit leaves
      // at once, without running destructors.
      if (entry.Text.starts_with("Two classes are called Plate")) std::_Exit(3);
    });
    const Application application({folder / "data", folder / "content"});
  };
  // The statement runs in a child process, so the second Plate is not registered for the other
  // tests.
  EXPECT_EXIT(start(), testing::ExitedWithCode(3), "");
}

}  // namespace
}  // namespace Engine::ShortForms
