// Damaged files and hostile texts. The sanitizers are the judges here; --gtest_repeat tries new damage each time.

#include <sanitizer/lsan_interface.h>
#include <sndfile.h>
#include <sys/resource.h>
#include <turbojpeg.h>
#include <zlib.h>

#include <cmath>
#include <random>
#include <sstream>

#include "Engine/Audio/AudioClip.h"
#include "Engine/Interface/Batches.h"
#include "Engine/Interface/Tests/InterfaceTest.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Sprite.h"
#include "Engine/Text/Font.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Engine {
namespace {

#if __has_feature(address_sanitizer)
using IgnoredLeaks = __lsan::ScopedDisabler;
#else
// Without the address sanitizer an empty type stands in, so that the sound test can emplace it
// either way.
struct IgnoredLeaks {};
#endif

// The generator starts from its default seed in each process and lives on between tests, so a
// repeat within one process goes on along the sequence and meets other damage. The end must be
// above zero, since the remainder by zero is undefined.
std::size_t Below(std::size_t end) {
  static std::mt19937 random;
  return random() % end;
}

// Mostly near the beginning, where formats say how large things are.
std::string Damaged(std::string bytes) {
  // Changes one to six bytes. The text must not be empty, or there would be no place to choose. A
  // new byte can equal the old one, so a result may even be unharmed.
  for (std::size_t count = 1 + Below(6); count > 0; --count) {
    // The product binds tighter than the shift, so the reach is 32, 128, 512 and so on up to
    // 524288 bytes, capped by the size. Half of the draws thus stay within the first 2048 bytes.
    const std::size_t reach = std::min(bytes.size(), std::size_t{32} << 2 * Below(8));
    // Two times in three any byte, otherwise 0 or 255, the extremes that turn sizes into nothing
    // or into something huge.
    bytes[Below(reach)] = static_cast<char>(Below(3) ? Below(256) : 255 * Below(2));
  }
  // One result in eight is also cut off, possibly down to nothing.
  if (Below(8) == 0) bytes.resize(Below(bytes.size()));
  return bytes;
}

// Keeps the low 32 bits of each number, highest byte first, as PNG and TrueType store them: 40
// becomes 0, 0, 0, 40.
std::string BigEndian(std::initializer_list<std::size_t> numbers) {
  std::string bytes;
  for (const std::size_t number : numbers) {
    for (const int shift : {24, 16, 8, 0}) bytes += static_cast<char>(number >> shift);
  }
  return bytes;
}

// Of 16 by 16 pixels with four bytes each.
std::string MakeJpeg(const std::string& pixels, TJPF format) {
  // The buffer has the size of the worst case, because the flag against reallocation makes the
  // library write into this string's own memory. The length goes in as the room there is and comes
  // back as the bytes used.
  std::string file(tjBufSize(16, 16, TJSAMP_444), 0);
  auto* to = reinterpret_cast<std::uint8_t*>(file.data());
  unsigned long length = file.size();
  const std::unique_ptr<void, int (*)(tjhandle)> writer(tjInitCompress(), &tjDestroy);
  tjCompress2(writer.get(), reinterpret_cast<const std::uint8_t*>(pixels.data()), 16, 0, 16, format, &to, &length,
              TJSAMP_444, 95, TJFLAG_NOREALLOC);
  file.resize(length);
  return file;
}

struct BrokenInput : InterfaceTest {
  // The damage has to be such that some is refused, and some gets through to what uses the result.
  static void TryDamaged(const std::string& sound, int times, const std::function<bool(const std::string&)>& read) {
    // If the undamaged bytes were refused, refusals of damaged ones would prove nothing. The
    // assertion leaves only this helper, so the calling test goes on.
    ASSERT_TRUE(read(sound));
    int accepted = 0;
    for (int i = 0; i < times; ++i) accepted += read(Damaged(sound));
    EXPECT_GT(accepted, 0);
    EXPECT_LT(accepted, times);
  }
};

TEST_F(BrokenInput, APictureIsWholeOrRefused) {
  std::string pixels;
  // The upper left 8 by 8 pixels have one colour and fill exactly one JPEG block, so the noise
  // around them does not bleed in. The fourth part, 255, is full alpha in RGBA, and in CMYK it has
  // to leave the other three as they are.
  for (int i = 0; i < 16 * 16; ++i) {
    const bool isInCorner = i % 16 < 8 && i < 8 * 16;
    for (const int part : {240, 80, 0, 255}) pixels += static_cast<char>(isInCorner ? part : Below(4) * 80);
  }
  for (const std::string& file :
       {MakePng({16, 16}, 4, pixels.data()), MakeJpeg(pixels, TJPF_RGBA), MakeJpeg(pixels, TJPF_CMYK)}) {
    Texture sound;
    ASSERT_TRUE(sound.ReadBytes(file));
    const std::vector<int> corner(sound.Pixels.begin(), sound.Pixels.begin() + 4);
    // JPEG alters colours a little, hence the tolerance of 3.
    EXPECT_THAT(corner, testing::Pointwise(testing::FloatNear(3), {240, 80, 0, 255}));
    // The zeros behind the picture take up part of the far-reaching damage and of the cuts, so
    // that some pictures get through unharmed.
    TryDamaged(file + std::string(8000, 0), 150, [](const std::string& bytes) {
      Texture texture;
      if (!texture.ReadBytes(bytes)) return false;
      EXPECT_GT(texture.Pixels.size(), 0u);
      EXPECT_EQ(std::ssize(texture.Pixels), texture.Size.X * texture.Size.Y * 4);
      return true;
    });
  }
}

TEST_F(BrokenInput, AJpegThatBreaksOffIsRefusedWhateverElseIsWrongWithIt) {
  const std::string sound = MakeJpeg(std::string(16 * 16 * 4, 'x'), TJPF_RGBA);
  std::string withNeedlessBytes = sound;
  // FF DB begins a quantization table. Stray bytes before a marker are a flaw that the reader has
  // to overlook while the file is whole, yet overlooking it must not hide that the end is absent.
  withNeedlessBytes.insert(sound.find("\xFF\xDB"), "junk");
  for (const std::string& file : {sound, withNeedlessBytes}) {
    EXPECT_TRUE(Texture().ReadBytes(file));
    // Tries each shorter length, from nothing to a file that lacks just the last byte of its end
    // marker.
    for (std::size_t length = 0; length < file.size(); ++length) {
      EXPECT_FALSE(Texture().ReadBytes(file.substr(0, length))) << length << " of " << file.size();
    }
  }
}

TEST_F(BrokenInput, ASmallPictureTakesLittleMemory) {
  // Equal letters pack to a tiny fraction of their 7.9 million bytes.
  const std::vector<std::uint8_t> text(7'900'000, 'a'), pixel(4);
  uLongf length = compressBound(text.size());
  std::string packed(length, 0);
  compress(reinterpret_cast<std::uint8_t*>(packed.data()), &length, text.data(), text.size());
  packed.resize(length);

  std::string file = MakePng({1, 1}, 4, pixel.data());
  // Type, keyword, the zero that ends the keyword, and the zero for the packing method: 4 + 7 + 1
  // + 1 = 13 bytes. The length is given because a plain literal would end at the first zero.
  const std::string data = std::string("zTXtComment\0\0", 13) + packed;
  const auto checksum = crc32(0, reinterpret_cast<const std::uint8_t*>(data.data()), data.size());
  // A PNG chunk's length leaves out the four bytes of its type, while its checksum includes them.
  const std::string chunk = BigEndian({data.size() - 4}) + data + BigEndian({checksum});
  // The four bytes before "IDAT" are that chunk's length, so the insertion goes in front of them.
  // Thirty comments would unpack to 237 million bytes, far above the 50 MB allowed below.
  for (int i = 0; i < 30; ++i) file.insert(file.find("IDAT") - 4, chunk);

  const auto mostKilobytes = [] {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss;
  };
  // The peak never falls, so it is read after the big buffers above exist and already count.
  const long before = mostKilobytes();
  EXPECT_TRUE(Texture().ReadBytes(file));
  EXPECT_LT(mostKilobytes(), before + 50'000);
}

// One sample that is no number would silence the whole mix.
TEST_F(BrokenInput, ASoundHasOnlySamplesThatCanBeMixed) {
  std::vector<float> samples(4000);
  for (std::size_t i = 0; i < samples.size(); ++i) samples[i] = std::sin(static_cast<float>(i) / 9) / 2;
  for (const int kind :
       {SF_FORMAT_WAV | SF_FORMAT_PCM_16, SF_FORMAT_OGG | SF_FORMAT_VORBIS, SF_FORMAT_WAV | SF_FORMAT_FLOAT}) {
    // Only the float format can hold such values. It comes last in the list, so the other two
    // kinds are written from the plain wave.
    if (kind == (SF_FORMAT_WAV | SF_FORMAT_FLOAT)) samples[7] = NAN, samples[9] = 1e30f;
    SF_INFO format{.frames = 0, .samplerate = 22050, .channels = 2, .format = kind, .sections = 0, .seekable = 0};
    SNDFILE* const file = sf_open((Folder / "sound").c_str(), SFM_WRITE, &format);
    sf_write_float(file, samples.data(), std::ssize(samples));
    // Closing completes the file, so it has to come before the reading.
    sf_close(file);
    std::optional<IgnoredLeaks> leaks;  // libsndfile loses 6 kB for each Ogg file that it refuses
    if (kind == (SF_FORMAT_OGG | SF_FORMAT_VORBIS)) leaks.emplace();
    TryDamaged(ReadWholeFile(Folder / "sound") + std::string(8000, 0), 150, [](const std::string& bytes) {
      AudioClip clip;
      if (!clip.ReadBytes(bytes)) return false;
      EXPECT_EQ(std::ssize(clip.Samples()), clip.SampleCount() * clip.Channels());
      // A comparison with NaN is false, so this catches NaN as well as values that are too loud.
      // The undamaged float file goes through it too, with its two bad samples.
      EXPECT_TRUE(std::ranges::all_of(clip.Samples(), [](float sample) { return std::abs(sample) <= 1; }));
      return true;
    });
  }
}

TEST_F(BrokenInput, AFontDrawsWhatItCan) {
  const std::string file = ReadWholeFile("/usr/share/fonts/truetype/manrope/Manrope-ExtraBold.ttf");
  const auto draws = [](const std::string& bytes) {
    Font font;
    if (!font.ReadBytes(bytes)) return false;
    for (const char* word : {"Awful", "12:30", "Żółć"}) {
      for (const Font::Glyph& glyph : font.Shape(word)) {
        EXPECT_LT(glyph.Id, 65536u);
        // The expectation above does not stop the test, so this keeps a number beyond 16 bits away
        // from the drawing.
        if (glyph.Id < 65536) font.PictureOf(glyph.Id, font.PicturesOfSize(20, 2));
      }
    }
    return true;
  };
  TryDamaged(file, 100, draws);

  // Its table of characters is swapped for one that gives all of them glyphs from number 4 billion on.
  std::string lying = file;
  // A directory entry holds tag, checksum, offset and length, four bytes each, so offset and
  // length start 8 bytes after the tag. They now point to the end of the file, where ten numbers,
  // 40 bytes, are appended.
  lying.replace(lying.find("cmap") + 8, 8, BigEndian({file.size(), 40}));
  // One group maps the characters 32 to 1000, which include all letters of the three words, to
  // glyphs from 0xF0000000 on. The font must still be accepted, with no such number coming out of
  // the shaping.
  EXPECT_TRUE(draws(lying + BigEndian({1, 3 << 16 | 10, 12, 12 << 16, 28, 0, 1, 32, 1000, 0xF0000000})));
}

TEST_F(BrokenInput, ADamagedTableOfTermsGivesValidTexts) {
  int translated = 0;
  for (int i = 0; i < 100; ++i) {
    Write("Gifts.en.terms", Damaged("# gifts\ntitle = A gïft 🎁\ntimer = In {[TIME]}\\n{[WHO]} waits\nend = ]}{[\n"));
    Localization::UseFolder(Folder / "content");
    for (const char* term : {"title", "timer", "end"}) {
      translated += Localization::HasTerm(term);
      // Holds for terms that were lost as well. The value contains its own placeholder, so
      // replacing inside replaced text would never end.
      EXPECT_TRUE(Framework::IsValidUtf8(Localization::Translate(term, {{"TIME", "{[TIME]}"}})));
    }
  }
  EXPECT_GT(translated, 0);
  // 300 is three terms in each of 100 rounds, so at least one term has to be lost.
  EXPECT_LT(translated, 300);
}

// Players' names reach labels, and an exception in the log ends the session.
TEST_F(BrokenInput, NoTextOfMarksLogsAnError) {
  Write("Mistaken.json", R"({ "NoSuchComponent": {} })");
  Write("Torn.png", "no picture");
  Write("Palette.json", R"({ "Palette": { "Colors": { "Gold": "#FFC83D" } } })");
  Show(R"("Label": { "Rectangle": "300x200", "Text": { "Outline": 3 } })");
  // Reading by words below swallows blanks and line breaks, and a zero would end the literal, so
  // these three are added by hand.
  std::vector<std::string> parts{" ", "\n", std::string(1, 0)};
  std::istringstream listed(
      "< > / = \" % : . - 0 7 99999999999 1e-44 nan inf <color= <size= <sprite= </color> </size> <i> <br> <noparse> "
      "</noparse> <size=900%> <size=1e-44> <sprite=box:128:128> <sprite=🎲> <color=Gold> #FFFFFF ring: Shown Palette "
      "<sprite=Mistaken> <sprite=Torn> <sprite=Shown> <sprite=Palette> <color=Mistaken/Gold> <color=Torn/Gold> word ß "
      "🎲 \u200D "
      "\uFE0F \u20E3 \u202E שלום \xEF \xF0\x9F \xFF");
  // Tags are split from their values and ends, so that random joining yields whole, half and
  // nested marks. The last three parts are incomplete UTF-8.
  for (std::string part; listed >> part;) parts.push_back(part);

  auto& label = The<Text>("Label");
  std::size_t vertices = 0;
  for (int i = 0; i < 400; ++i) {
    std::string text;
    for (std::size_t count = Below(12); count > 0; --count) text += parts[Below(parts.size())];
    label.SetText(text);
    for (const InterfaceVertex& vertex : BuildInterfaceBatches().Vertices) {
      // The sum is not finite as soon as one of the two is infinite or NaN.
      ASSERT_TRUE(std::isfinite(vertex.Position.X + vertex.Position.Y)) << text;
      ++vertices;
    }
    ASSERT_THAT(Logged, testing::IsEmpty()) << text;
  }
  // More than ten corners per text on average, so the texts really were drawn and not dropped.
  EXPECT_GT(vertices, 4000u);
}

}  // namespace
}  // namespace Engine
