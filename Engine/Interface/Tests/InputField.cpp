/*
 * Drives an input field by simulated keys, typed characters and clicks, and reads the outcome back
 * as text with a '|' at the caret. The fixture also rewrites the text whenever it changes, so the
 * caret has to survive corrections made in the middle of typing. A case begins with a fresh text,
 * then takes focus or a click, then keys, and is read last, because reading types into the field.
 * A second label without wrapping measures words, which turns places in a text into places to
 * click.
 */
#include "Engine/Interface/InputField.h"

#include <ctime>

#include "Engine/Interface/Tests/InterfaceTest.h"
#include "Engine/Interface/Text.h"

namespace Engine {
namespace {

using Framework::Listener;

// A field for names: no two blanks in a row, and '*' for each '!'. A text says with '|' where the caret stands.
class Typing : public InterfaceTest {
 protected:
  Typing() {
    // The label is 300 units wide inside the field's 400, which leaves room to click beside the
    // text. Its smallest size of 44 makes a long text slide rather than shrink.
    Show(R"("Measure": { "Rectangle": "10x60", "Text": { "Wrap": false } },
            "Field": { "Rectangle": "400x100", "InputField": {}, "children": {
              "Label": { "Rectangle": "inset 50,20",
                         "Text": { "Align": "Left", "Wrap": false, "MinSize": 44 } } } })");
    _corrected = Field().Changed.Listen(Framework::On<&Typing::Correct>(this));
  }

  InputField& Field() const { return The<InputField>("Field"); }
  void Begin(std::string_view text) {
    Field().Unfocus();
    Field().SetText(text);
  }
  // Each of these marks is a key, and anything else is typed.
  void Do(std::string_view keys) {
    constexpr std::pair<char, Key> marks[] = {{'<', Key::Left},      {'>', Key::Right},  {'[', Key::Home},
                                              {'-', Key::Backspace}, {'+', Key::Delete}, {'@', Key::SelectAll},
                                              {'c', Key::Copy},      {'x', Key::Cut}};
    for (std::size_t i = 0; i < keys.size(); ++i) {
      const auto* const mark = std::ranges::find(marks, keys[i], &std::pair<char, Key>::first);
      mark == std::end(marks) ? Input::Type(keys.substr(i, 1)) : Input::PressKey(mark->second);
    }
    Step();
  }
  // The mark is really typed: it stays in the text and replaces whatever is selected, so this
  // belongs at the end of a case.
  std::string TextAndCaret() {
    Input::Type("|");
    Step();
    return Field().Value();
  }
  float WidthOf(std::string_view text) {
    The<Text>("Measure").SetText(text);
    return The<Text>("Measure").PreferredWidth();
  }
  void ClickAt(float x) {
    const Rect label = AreaOf("Label");
    Press({label.Min.X + x, label.Center().Y});
    Release();
  }

 private:
  void Correct(const std::string& typed) {
    std::string text;
    // Works on bytes, which leaves letters of several bytes whole, as UTF-8 never uses the codes
    // of ' ' or '!' inside them.
    for (const char c : typed) {
      if (c != ' ' || !text.ends_with(' ')) text += c == '!' ? '*' : c;
    }
    Field().SetText(text);
  }

  Framework::Subscription _corrected;
};

TEST_F(Typing, GoesOnWhereTheCaretIs) {
  // In the first case the caret goes two places left, before the blank. Typing " the " gives
  // "Rookie the  1", the correction drops one blank, and the caret has to stay behind "the ". One
  // arrow key or deletion takes a whole family, flag or accented letter, however many code points
  // it has.
  const struct {
    std::string_view Text, Keys, Result;
  } cases[] = {
      {"Rookie 1", "<< the ", "Rookie the |1"},
      {"Rookie 1", "<!?", "Rookie *?|1"},
      {"a b", "<- ", "a |b"},
      {"a b d", "<<<+", "a |d"},
      {"aéa", "<<-", "|éa"},
      {"a👨‍👩‍👧b", "<<", "a|👨‍👩‍👧b"},
      {"a🇩🇪👍🏽e\u0301", "<<-", "a|👍🏽e\u0301"},
      {"Ann", "@B", "B|"},
      {"Ann", "@A", "A|"},
      {"Ann", "@!", "*|"},
      {"Ann", "@-", "|"},
      {"Ann", "[@+", "|"},
      {"Ann", "@<", "|Ann"},
      {"Ann", "[@>", "Ann|"},
      {"", "@-B", "B|"},
  };
  for (const auto& [text, keys, result] : cases) {
    Begin(text);
    Field().Focus();
    Do(keys);
    EXPECT_EQ(TextAndCaret(), result) << text << " and " << keys;
  }
  Begin("aéb");
  Field().Focus();
  // The letters are C3 A9 and C4 A9. Comparing bytes from the end would count A9 as unchanged and
  // put the caret inside the letter.
  Field().SetText("aĩb");
  EXPECT_EQ(TextAndCaret(), "aĩ|b") << "both letters end with the same byte";
  EXPECT_THAT(Logged, testing::IsEmpty());
}

TEST_F(Typing, WhatIsMarkedFitsTheLimitAndIsCopied) {
  std::string copied;
  const Listener clipboard(Application->TextCopied, [&](const std::string& text) { copied += text + ", "; });
  Field().CharacterLimit = 3;
  Begin("Ann");
  Field().Focus();
  // Copying or cutting with nothing marked adds nothing: only the 'c' right after '@' counts here.
  Do("c@c<cx");
  EXPECT_EQ(copied, "Ann, ");
  Do("@x");
  EXPECT_EQ(copied, "Ann, Ann, ");
  Do("Bea");
  // The field is full with "Bea", but the first letter replaces the marked text, so the limit must
  // be applied after that removal.
  Do("@Eva");
  EXPECT_EQ(Field().Value(), "Eva");
}

TEST_F(Typing, AClickFindsTheNearestPlace) {
  const struct {
    std::string_view Text, Before;
    float Beside;
    std::string_view Result;
  } cases[] = {
      {"Rookie 1", "", -40, "|Rookie 1"},
      {"Rookie 1", "Roo", 5, "Roo|kie 1"},
      {"Rookie 1", "Roo", -5, "Roo|kie 1"},
      {"Rookie 1", "Rookie 1", 90, "Rookie 1|"},
      {"Sofia", "So", 22, "Sof|ia"},
      {"Wolfi", "Wolfi", 2, "Wolfi|"},
      {"a👨‍👩‍👧b", "a👨‍👩‍👧", -8, "a👨‍👩‍👧|b"},
      {"", "", 100, "|"},
  };
  for (const auto& [text, before, beside, result] : cases) {
    for (const bool isFocused : {false, true}) {
      Begin(text);
      if (isFocused) Field().Focus();
      // With focus this marks the whole text, and the click has to lift that, or the '|' would
      // replace everything. Without focus the field has to end up the same.
      Do("@");
      ClickAt(WidthOf(before) + beside);
      EXPECT_EQ(TextAndCaret(), result) << before << " and " << beside << (isFocused ? ", focused" : "");
    }
  }
}

TEST_F(Typing, AClickInAVeryLongTextMeasuresFewOfItsPlaces) {
  // A thousand rounds of 20 letters.
  std::string text;
  while (text.size() < 20'000) text += "The quick brown fox ";
  Begin(text);
  Field().Focus();
  const auto timeOf = [](const std::function<void()>& call) {
    const std::clock_t start = std::clock();  // its own work, however busy the machine is
    call();
    return std::clock() - start;
  };
  const std::clock_t hundredPlaces = timeOf([&] {
    for (int i = 0; i < 100; ++i) The<Text>("Label").CaretAt(text.size());
  });
  // The bound is the time of 5000 caret places, a quarter of those in the text, so trying each one
  // would exceed it. Measuring both on the same machine makes its speed irrelevant.
  EXPECT_LT(timeOf([&] { ClickAt(100); }), 50 * hundredPlaces);
}

TEST_F(Typing, ALongLineStaysUnderTheFinger) {
  const std::string text = "The quick brown fox jumps over the lazy dog";
  Begin(text);
  Field().Focus();
  The<Text>("Label").Mesh();
  // With the caret at the end, the line's end is at the label's right edge, so "lazy dog" starts
  // this far from the left.
  const float fromEnd = AreaOf("Label").Width() - WidthOf("lazy dog");
  // If the first click made the line slide, the second one at the same spot would hit another
  // letter.
  for (int i = 0; i < 2; ++i) {
    ClickAt(fromEnd);
    The<Text>("Label").Mesh();
  }
  EXPECT_EQ(TextAndCaret(), "The quick brown fox jumps over the |lazy dog");
}

}  // namespace
}  // namespace Engine
