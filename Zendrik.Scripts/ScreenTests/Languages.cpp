// Every table of terms has its twin in each other language, with the same terms and the same marks.
#include <gmock/gmock.h>

#include <filesystem>
#include <map>
#include <regex>
#include <set>
#include <sstream>

#include "Engine/Storage/Files.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Zendrik::Game {
namespace {

// By term: its places "{0}" and "{[NAME]}", its tags, and each "�" of a file that isn't in UTF-8, in any order.
std::map<std::string, std::multiset<std::string>> MarksOfTerms(const std::string& table) {
  // An entry can't begin with "#", so comments don't match. The order of the marks matters: a
  // whole "{0}" is tried before a lone brace, so a brace is a mark of its own only where its
  // partner is missing. Both patterns are static, as building them is slow.
  static const std::regex entry(R"(\s*([^#=\s]+)\s*=(.*))"), mark(R"(\{[^{}]*\}|<[^<>]*>|[{}]|�)");
  std::map<std::string, std::multiset<std::string>> terms;
  std::istringstream lines(table);
  std::smatch parts;
  for (std::string line; std::getline(lines, line);) {
    // Each language names only itself.
    if (!std::regex_match(line, parts, entry) || parts.str(1).starts_with("language_")) continue;
    // A multiset ignores the order of the marks but keeps their number, so "{0} {0}" differs from
    // "{0}". A term that comes twice keeps its last line.
    terms[parts[1]] = {std::sregex_token_iterator(parts[2].first, parts[2].second, mark), {}};
  }
  return terms;
}

std::vector<std::string> FaultsOfTranslation(const std::string& english, const std::string& translation) {
  std::vector<std::string> faults;
  auto translated = MarksOfTerms(translation);
  for (const auto& [term, marks] : MarksOfTerms(english)) {
    // Each twin is taken out of the map as it is compared, so what remains after the loop is what
    // English doesn't have.
    const auto twin = translated.extract(term);
    if (!twin || twin.mapped() != marks) faults.push_back(term + (twin ? " has other marks" : " is missing"));
  }
  for (const auto& [term, marks] : translated) faults.push_back(term + " is surplus");
  return faults;
}

TEST(Languages, EachHasTheTermsAndMarksOfEnglish) {
  std::set<std::string> tables, languages;
  for (const auto& file : std::filesystem::recursive_directory_iterator("Content")) {
    if (file.path().extension() != ".terms") continue;
    // The stem is cut twice: "Gifts.de.terms" gives "Gifts.de", and that gives the table "Gifts"
    // and the language ".de". The sets join the files of one table, so a table that exists only in
    // German is compared too, and all its terms are surplus.
    const std::filesystem::path name = file.path().stem();  // "Gifts.de"
    tables.insert(file.path().parent_path() / name.stem());
    if (name.extension() != ".en") languages.insert(name.extension());
  }
  // Without this the test would pass with nothing compared if the files weren't found.
  ASSERT_THAT(languages, testing::Contains(".de"));
  const auto read = [](const std::string& file) {
    // A missing file reads as empty, so a table without its twin is reported term by term.
    return std::filesystem::exists(file) ? Framework::DecodeUtf8(Engine::ReadWholeFile(file)) : std::string();
  };
  for (const std::string& table : tables) {
    for (const std::string& language : languages) {
      const std::string translation = table + language + ".terms";
      for (const std::string& fault : FaultsOfTranslation(read(table + ".en.terms"), read(translation))) {
        ADD_FAILURE() << translation << ": " << fault;
      }
    }
  }
}

TEST(Languages, HaveEachTermThatContentNames) {
  Engine::Localization::UseFolder("Content");
  // Finds fields such as "HeaderLocale": "gift_title" and takes the term from the second group.
  // The raw string has a delimiter of its own because the pattern holds a parenthesis followed by
  // a quote, which would end it.
  const std::regex field(R"re("\w*Locale(Id)?": "([^"]*)")re");
  int count = 0;
  for (const auto& file : std::filesystem::recursive_directory_iterator("Content")) {
    if (file.path().extension() != ".json") continue;
    const std::string content = Engine::ReadWholeFile(file.path());
    for (std::sregex_iterator found(content.begin(), content.end(), field), end; found != end; ++found, ++count) {
      EXPECT_TRUE(Engine::Localization::HasTerm(found->str(2))) << file.path() << " names " << found->str(2);
    }
  }
  // Guards against a pattern that no longer fits the files and so finds nothing to check.
  EXPECT_GT(count, 100);
}

TEST(Languages, TheComparisonFindsWhatDiffers) {
  // "a" has its marks in another order and passes, and "x" is a comment. The others each show one
  // fault: a renamed place, a tag that isn't closed, a place used twice, a lone brace, a missing
  // term and a surplus one.
  EXPECT_THAT(FaultsOfTranslation("# x = y\na = {0} of {1}\nb = {[TIME]}\nc = <b>C</b>\nd = {0}\ne = E\nf = F",
                                  "a = {1}: {0}\nb = {[ZEIT]}\nc = <b>C\nd = {0} {0}\ne = E}\ng = G"),
              testing::ElementsAre("b has other marks", "c has other marks", "d has other marks", "e has other marks",
                                   "f is missing", "g is surplus"));
}

}  // namespace
}  // namespace Zendrik::Game
