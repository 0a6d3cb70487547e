/*
 * Runs tables of inputs through the checks for player names and watches the bot avatars load.
 * Names go in raw to both the cleaning and the checking function, and the profanity rules come
 * from a small provider that each case fills. The avatar test completes the loading by hand, so it
 * can look before and after.
 */
#include <gmock/gmock.h>

#include "Orvane.Local.Shared/Avatars/BotAvatars.h"
#include "Orvane.Local.Shared/Names/EmojisValidator.h"
#include "Orvane.Local.Shared/Names/NicknameValidator.h"
#include "Orvane.Local.Shared/Names/ProfanityValidator.h"

namespace Zendrik::Shared {
namespace {

TEST(NicknameValidator, ChecksAndCleansNames) {
  using namespace NicknameValidator;
  struct Case {
    const char* Name;
    const char* Clean;
    bool IsValid;
  };
  for (const Case& c : {
           // Runs of blanks shrink to one space and those at the ends go, yet the raw text counts
           // as valid. A refused character gives one star for each UTF-16 unit: one for U+540D,
           // two for U+1F600.
           Case{"  Jo\t\tHn  ", "Jo Hn", true},
           Case{" \u3000\n", "", true},
           Case{"", "", false},
           Case{"a@b (x_y-1.2)", "a*b (x_y-1.2)", false},
           Case{"\u0416\u044f \u1ea4\u00d7\u00ff\u017f", "\u0416\u044f \u1ea4\u00d7\u00ff\u017f", true},
           Case{"\u0180\u00bf\u0530\u540d", "****", false},
           Case{"x\U0001F600", "x**", false},  // two 16-bit units
           Case{"x\xFFy", "x*y", false},
       }) {
    EXPECT_EQ(SanitizeNickname(c.Name), c.Clean);
    EXPECT_EQ(IsNicknameRegexValid(c.Name), c.IsValid) << c.Name;
  }
  EXPECT_FALSE(IsMinNameLengthValid("\u0416\u0416"));
  EXPECT_TRUE(IsMinNameLengthValid("\u0416\u0416\u0416"));
}

TEST(EmojisValidator, FindsEmojis) {
  for (const char* text :
       {"", "5 #1 *", "\u0416\u540d", "\U0001F1E6", "\U0001F1E6\U0001F1E6", "\u2193", "\U0001FAE8", "5\uFE0F"}) {
    EXPECT_TRUE(EmojisValidator::IsValid(text)) << text;
  }
  // In the run A, A, C the pair AA is no flag but AC is, so the search has to try the second
  // indicator as a start too. The digit 5 passes alone and with U+FE0F, but not with the keycap
  // mark U+20E3.
  for (const char* text : {"a\u00a9", "\u2194", "\U0001F600!", "5\u20e3", "#\uFE0F\u20e3", "x\U0001F1EB\U0001F1F7",
                           "\U0001F3FB", "\U0001F1E6\U0001F1E6\U0001F1E8", "\U0001F6DD", "\U0001FAF6"}) {
    EXPECT_FALSE(EmojisValidator::IsValid(text)) << text;
  }
}

struct WordList : ProfanityRulesProvider {
  std::vector<std::string> Words;
  explicit WordList(std::vector<std::string> words) : Words(std::move(words)) {}
  Framework::Awaiter<> Load() override { return Framework::ToAsync(); }
  // The span points into Words, so it holds while this object lives and Words is left unchanged.
  std::span<const std::string> Rules() const override { return Words; }
};

TEST(ProfanityValidator, MasksBadWords) {
  struct Case {
    std::vector<std::string> Rules;
    const char* Text;
    const char* Masked;
    std::optional<std::string> Found;
  };
  // A match becomes four stars whatever its length. The rule ab goes before b, so abb gives two
  // masks, one for ab and one for the b left over. Empty and blank rules match nothing.
  for (const Case& c : {
           Case{{"bad"}, "BAD bad", "**** ****", "bad"},
           Case{{"zzz", "bad"}, "my Badge", "my ****ge", "bad"},
           Case{{"ab", "b"}, "abb", "********", "ab"},
           Case{{"*"}, "a*", "a****", "*"},
           Case{{"", " "}, "a b", "a b", {}},
           Case{{"\u0436\u0443\u043a"}, "\u00e9\u0416\u0443\u041a\u00e9", "\u00e9****\u00e9", "\u0436\u0443\u043a"},
           Case{{"longer"}, "long", "long", {}},
           Case{{"bad"}, "  ", "  ", {}},
           Case{{}, "", "", {}},
       }) {
    WordList rules(c.Rules);
    const ProfanityValidator validator(rules);
    EXPECT_EQ(validator.Process(c.Text, true), c.Masked);
    EXPECT_EQ(validator.Process(c.Text, false), c.Found) << c.Text;
    EXPECT_EQ(validator.IsValid(c.Text), !c.Found);
  }
}

struct Avatars : IBotAvatarsProvider {
  Framework::Deferred<> Loaded;
  std::set<std::string> Ids;
  std::set<std::string> GetAll() const override { return Ids; }
  Framework::Awaiter<> Load() override { return Loaded.GetAwaiter(); }
};

TEST(BotAvatars, AreThoseOfBothProviders) {
  Avatars unique;
  BotDefaultAvatarsProvider defaults;
  BotAllAvatarsProvider all(unique, defaults);
  const Framework::Awaiter<> load = all.Load();
  EXPECT_FALSE(load.IsCompleted());
  // The ids appear after Load was called, so the combined set must not be fixed at that call.
  // avatar_18 isn't among them and has to come from the defaults.
  unique.Ids = {"avatar_3", "bot_1"};
  unique.Loaded.Complete();
  EXPECT_TRUE(load.IsCompleted());
  EXPECT_EQ(all.GetAll().size(), 20U);
  EXPECT_TRUE(all.GetAll().contains("avatar_18") && all.GetAll().contains("bot_1"));
}

}  // namespace
}  // namespace Zendrik::Shared
