/*
 * Checks the text helpers against tables of inputs and expected results, from amounts and
 * durations to cleaned and sorted texts. Each test calls the functions directly and builds its own
 * data. LatinFont takes the place of a real font, so that the character checks need no font files.
 */
#include <gtest/gtest.h>

#include <initializer_list>
#include <string>
#include <string_view>

#include "Zendrik.Scripts/Common/Texts/HumanStringSorter.h"
#include "Zendrik.Scripts/Common/Texts/NumberText.h"
#include "Zendrik.Scripts/Common/Texts/TextChecks.h"
#include "Zendrik.Scripts/Common/Texts/TimeText.h"

namespace Zendrik::Game {
namespace {

using namespace TextHelper;

TEST(Texts, AmountsAreShortenedAndGrouped) {
  constexpr auto zeros = RoundingReductionType::IncludeLastZeroes;
  // Digits are cut off, not rounded: 1,005 with two places has the fraction "00", which is
  // dropped, while the "50" of 1,500 keeps its zero. Length counts digits alone, so a prefix and a
  // suffix don't make 123,456 too long for 6.
  const struct {
    std::int64_t Amount;
    MoneyFormat Format;
    std::string_view Text;
  } cases[] = {
      {-5, {}, "0"},
      {0, {.Length = 3}, "0"},
      {999, {.Rounding = 2, .Reduction = zeros}, "999"},
      {1'234, {}, "1K"},
      {1'234, {.Rounding = 1}, "1.2K"},
      {1'000, {.Rounding = 1}, "1K"},
      {1'000, {.Rounding = 1, .Reduction = zeros}, "1.0K"},
      {1'005, {.Rounding = 2}, "1K"},
      {1'500, {.Rounding = 2}, "1.50K"},
      {999'999, {.Rounding = 3}, "999.999K"},
      {2'050'000, {.Rounding = 2}, "2.05M"},
      {1'000'000'000'000'000'000, {}, "1E"},
      {INT64_MAX, {.Length = 19, .Prefix = "+"}, "+9,223,372,036,854,775,807"},
      {123'456, {.Length = 6, .Prefix = "$", .Suffix = "!"}, "$123,456!"},
      {123'456, {.Length = 5, .Suffix = "!"}, "123K!"},
  };
  for (const auto& [amount, format, text] : cases) EXPECT_EQ(ParseMoney(amount, format), text);
  EXPECT_EQ(GroupDigits(1234, '.', false) + " " + GroupDigits(12345, '.', false) + " " + GroupDigits(1234),
            "1234 12.345 1,234");
  // The minus makes "-123" four characters long, but no delimiter may follow it, as in "-,123".
  EXPECT_EQ(GroupDigits(-123) + " " + GroupDigits(-123456), "-123 -123,456");
}

TEST(Texts, SmallNumbersHaveTheirForms) {
  EXPECT_EQ(ParseMultiplier(0) + ParseMultiplier(3), "3x");
  EXPECT_EQ(IndexToString(5) + " " + IndexToString(1234), "005 1234");
  // 12345 / 1000 is 12, the XII in parentheses, and the remaining 345 gives CCCXLV.
  for (const auto& [number, text] : std::initializer_list<std::pair<int, const char*>>{
           {0, ""}, {1994, "MCMXCIV"}, {3999, "MMMCMXCIX"}, {4000, "(IV)"}, {12345, "(XII)CCCXLV"}}) {
    EXPECT_EQ(ArabicToRoman(number), text);
  }
  // 4.35 is stored as slightly less and needs the tolerance in GetPrice, which must still not lift
  // 4.999 to 5.
  for (const auto& [price, text] : std::initializer_list<std::pair<double, const char*>>{
           {4.05, "4.05"}, {4.35, "4.35"}, {4.999, "4.99"}, {500, "500"}, {12, "12"}}) {
    EXPECT_EQ(GetPrice(price, 1), text);
  }
}

TEST(Texts, DurationsInDigits) {
  constexpr std::int64_t hour = 3'600'000, day = 24 * hour;
  // 100 hours are 4 days and 4 hours, so "04:04" stands for days and hours here, while DaysInHours
  // goes on counting hours.
  const struct {
    std::int64_t Milliseconds;
    const char *Short, *Hours, *Full, *DaysInHours;
  } cases[] = {
      {-1, "00:00", "00:00", "00:00", "00:00:00"},
      {59'999, "00:59", "00:00", "00:59", "00:00:59"},
      {hour, "01:00", "01:00", "01:00:00", "01:00:00"},
      {day + 61'000, "01:00", "01:00", "01:00:01:01", "24:01:01"},
      {100 * hour, "04:04", "04:04", "04:04:00:00", "100:00:00"},
  };
  for (const auto& each : cases) {
    EXPECT_EQ(ParsTimeDigits(each.Milliseconds), each.Short);
    EXPECT_EQ(ParsTimeDigits(each.Milliseconds, true), each.Hours);
    EXPECT_EQ(ParsTimeDigitsFull(each.Milliseconds), each.Full);
    EXPECT_EQ(ParsTimeDigitsDaysInHours(each.Milliseconds), each.DaysInHours);
  }
  EXPECT_EQ(FormatTime(2.5f) + " " + FormatSeconds(7'900), "02:30 07");
}

TEST(Texts, DurationsInWords) {
  constexpr std::int64_t day = 86'400'000;
  EXPECT_EQ(ParsTimeFull(2 * day), "2d 0h");
  EXPECT_EQ(ParsTime(2 * day), "2d");
  EXPECT_EQ(ParsTime(3'661'000), "1h 1m");
  EXPECT_EQ(ParsTimeFull(61'000), "1m 1s");
  EXPECT_EQ(ParsTimeFull(-1), "0s");
  // Exactly one day is still written in digits; one millisecond more switches to words.
  EXPECT_EQ(ParsTimeFullLastDayInDigits(day), "24:00:00");
  EXPECT_EQ(ParsTimeFullLastDayInDigits(day + 1), "1d 0h");
  EXPECT_EQ(ParsTimeShowMilliseconds(65'005), "1m 5.005s");
  // Takes seconds, not milliseconds: 93,784 is 86,400 + 2 * 3,600 + 3 * 60 + 4.
  EXPECT_EQ(ParseTimeFull(93'784), "01d 02h 03m 04s");
  EXPECT_EQ(ParseTimeFull(3600), "01h 00m 00s");
  EXPECT_EQ(ParseTimeFull(45), "45s");
}

// Has ж only through fallbacks, which tells the checks during typing, where fallbacks are
// searched, from the cleaning, where they aren't. Line breaks lie below 0x250 too, so it isn't the
// font that refuses them.
struct LatinFont : Engine::IFont {
  bool HasCharacter(char32_t character, bool searchFallbacks) const override {
    return character < 0x250 || (searchFallbacks && character == U'ж');
  }
};

TEST(Texts, TypedCharactersAreChecked) {
  const LatinFont font;
  const struct {
    std::string_view Text;
    std::size_t Index;
    char32_t Added, InName, InText;
  } cases[] = {
      {"", 0, U'a', U'a', U'a'}, {"", 0, U' ', 0, 0},         {"bc", 0, U'a', 0, 0},          {"bc", 1, U' ', 0, U' '},
      {"bc", 2, U'\n', 0, 0},    {"bc", 2, U'ж', U'ж', U'ж'}, {"bc", 2, U'\U0001F600', 0, 0},
  };
  for (const auto& [text, index, added, inName, inText] : cases) {
    EXPECT_EQ(ValidateSyncNameInput(font, text, index, added), inName);
    EXPECT_EQ(ValidateSyncTextInput(font, text, index, added), inText);
  }
}

TEST(Texts, TextsAreCleaned) {
  using namespace std::string_literals;
  const LatinFont font;
  EXPECT_EQ(CorrectString(font, "   "), "");
  EXPECT_EQ(CorrectString(font, "a\\nb\r\n\tc d"), "abc d");
  EXPECT_EQ(CorrectString(font, "a\\\\nnb"), "ab") << "a break that only removing another one brings about";
  // The suffix s keeps the zero byte that replaces ж; a plain literal would be compared only up to
  // it.
  EXPECT_EQ(CorrectString(font, "Zoëж"), "Zoë\0"s);
  // The no-break space at the end isn't a ' ', so it is left for TrimEnd to remove.
  EXPECT_EQ(CorrectName(font, " Old  Bear \xC2\xA0"), "OldBear");
  EXPECT_EQ(CorrectClanName(font, "Old  \t \xC2\xA0 Bears \xC2\xA0"), "Old Bears");
  EXPECT_EQ(TextBeautifyHelper::Beautify(font, "ë\U0001F600ж"), "ë***");
}

TEST(Texts, NumbersWithinTextsAreOrderedByValue) {
  // "x10" splits into "x", "10" and "", and "x9a" into "x", "9" and "a", so 10 against 9 decides
  // before the "a" counts.
  const struct {
    const char *X, *Y;
    int Order;
  } cases[] = {{"item2", "item10", -1}, {"x10", "x9a", 1}, {"a", "a1", 1},   {"a1", "a1b", -1},
               {"7 up", "7up", 0},      {"10", "9", 1},    {"a b", "ac", -1}};
  for (const auto& [x, y, order] : cases) {
    EXPECT_EQ(HumanStringSorter::InnerCompare(x, y), order) << x << " " << y;
    // Sorting needs the opposite answer for swapped texts.
    EXPECT_EQ(HumanStringSorter::InnerCompare(y, x), -order) << x << " " << y;
  }
}

}  // namespace
}  // namespace Zendrik::Game
