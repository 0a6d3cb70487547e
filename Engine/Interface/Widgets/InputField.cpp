#include "Engine/Interface/InputField.h"

#include "Engine/Application/Application.h"
#include "Engine/Interface/Text.h"
#include "Engine/Text/Font.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Engine {
namespace {

const Register<InputField> classes;

// Returns all places where the caret can stand, from left to right. A place is the number of bytes in front of the
// caret: in "año", the places are 0, 1, 3 and 4, because "ñ" has two bytes. The caret can't stand inside an emoji, even
// if this is made of several characters, as that of a family is.
std::vector<std::size_t> PlacesIn(std::string_view text) {
  std::vector<std::size_t> places{0, text.size()};  // 0 may get into the list twice, which does no harm
  // The caret can stand in front of each glyph. The glyphs are taken from the emoji font, even for letters. In other
  // fonts, "fi" may be a single glyph, and the caret couldn't get between the two letters.
  for (const Font::Glyph& glyph : Font::Emoji().Shape(text)) places.push_back(glyph.ByteInWord);
  std::ranges::sort(places);
  return places;
}

std::size_t PlaceBefore(std::string_view text, std::size_t place) {
  const std::vector<std::size_t> places = PlacesIn(text);
  const auto found = std::ranges::lower_bound(places, place);
  return found == places.begin() ? 0 : found[-1];
}

std::size_t PlaceAfter(std::string_view text, std::size_t place) {
  const std::vector<std::size_t> places = PlacesIn(text);
  const auto found = std::ranges::upper_bound(places, place);
  return found == places.end() ? text.size() : *found;
}

}  // namespace

void InputField::DeclareFields(Framework::Fields<InputField> fields) {
  fields("CharacterLimit", &InputField::CharacterLimit);
  fields("StaysFocused", &InputField::StaysFocused);
  fields("MarkColor", &InputField::_markColor);
  fields("Text", &InputField::_text);
  fields("Label", &InputField::_label);
  fields("Placeholder", &InputField::_placeholder);
  Selectable::DeclareFields(fields);
}

const IFont& InputField::Font() const {
  return _label ? _label->Font() : Font::Default();
}

void InputField::SetText(std::string_view text) {
  if (text == _text) return;
  const std::string valid = Framework::DecodeUtf8(text);  // the same text, but what can't be read becomes "�"

  // Finds the part that has changed, and replaces only this part, so that the caret moves there. In the old text, the
  // part lies between `from` and `to`, and in the new text between `from` and `end`.
  const auto firstDifference = std::ranges::mismatch(_text, valid);
  const auto from = static_cast<std::size_t>(firstDifference.in1 - _text.begin());
  std::size_t to = _text.size(), end = valid.size();
  while (to > from && end > from && _text[to - 1] == valid[end - 1]) {
    --to;
    --end;
  }

  // The caret will stand at the end of the replaced part, so this must not be in the middle of a character. It would be
  // if "é" is replaced by "©", because both end with the same byte. In this case, the part ends after the character.
  const auto isInsideCharacter = [&] { return end < valid.size() && (valid[end] & 0xC0) == 0x80; };
  while (isInsideCharacter()) {
    ++to;
    ++end;
  }
  Replace(from, to, std::string_view(valid).substr(from, end - from));
}

void InputField::Replace(std::size_t from, std::size_t to, std::string_view text) {
  const bool hasChanged = _text.compare(from, to - from, text) != 0;
  _text.replace(from, to - from, text);
  _caret = from + text.size();
  _isAllSelected = false;
  Show();
  if (hasChanged) Changed.Raise(std::string(_text));  // passes a copy, because a listener may change the text
}

void InputField::Show() {
  if (_placeholder) _placeholder->SetActive(_text.empty() && !IsFocused());
  if (!_label) return;
  _label->SetRichText(false);  // tags that the player types have no effect
  _label->SetText(_text);
  _label->SetCaret(IsFocused() ? std::optional(_caret) : std::nullopt);
  _label->SetMark(IsFocused() && _isAllSelected ? std::optional(_markColor) : std::nullopt);
}

void InputField::Focus() {
  if (!IsFocused()) FocusAt(_text.size());
}

// `place` is the number of the byte in front of which the caret stands.
void InputField::FocusAt(std::size_t place) {
  if (!CanBeUsed()) return;
  const bool isNew = !IsFocused();
  _caret = place;
  _isAllSelected = false;
  Give(this);  // takes the focus from whoever has it
  Show();
  if (isNew) Selected.Raise();
}

void InputField::Unfocus() {
  if (IsFocused()) Give(nullptr);
}

void InputField::OnFocusLost() {
  Show();
  EditEnded.Raise(std::string(_text));
  Deselected.Raise();
}

// Puts the caret where the player has tapped.
void InputField::OnPointerClick(PointerEvent& event) {
  if (!_label) return Focus();

  // Finds the first place of the caret that isn't left of the finger. This is a binary search, because CaretAt goes
  // through the whole text each time.
  const float finger = _label->Rectangle().ScreenToLocal(event.Position).X;
  const std::vector<std::size_t> places = PlacesIn(_text);
  const auto caretAt = [&](std::size_t place) { return _label->CaretAt(place); };
  auto nearest = std::ranges::lower_bound(places, finger, {}, caretAt);

  // The place before this one lies to the left of the finger, and may be nearer.
  const bool isBehindText = nearest == places.end();
  const bool isPreviousNearer =
      isBehindText || (nearest != places.begin() && finger - caretAt(nearest[-1]) <= caretAt(*nearest) - finger);
  // A character that can't be seen has the same place on the screen before and behind it. So this looks for the first
  // of all places at this point.
  if (isPreviousNearer) nearest = std::ranges::lower_bound(places, caretAt(nearest[-1]), {}, caretAt);
  FocusAt(*nearest);
}

void InputField::OnTyped(char32_t character) {
  const bool isControlCharacter = character < U' ' || character == 0x7F;
  if (isControlCharacter || !CanBeUsed()) return;

  // If all of the text is selected, the caret is at its end, and the character replaces the whole text.
  const std::string_view keptText = _isAllSelected ? std::string_view() : _text;
  const std::size_t from = _isAllSelected ? 0 : _caret;

  const std::size_t index = Framework::Utf16Length(keptText.substr(0, from));
  // All validators are asked, and the answer of the last one counts.
  char32_t accepted = character;
  for (IInputValidator* validator : _validators) accepted = validator->Validate(keptText, index, character);
  if (accepted == 0) return;

  std::string added;
  Framework::AppendCharacter(added, accepted);
  const std::size_t length = Framework::Utf16Length(keptText) + Framework::Utf16Length(added);
  const bool hasRoom = CharacterLimit <= 0 || length <= static_cast<std::size_t>(CharacterLimit);
  if (hasRoom) Replace(from, _caret, added);
}

void InputField::OnKey(Key key) {
  // If all of the text is selected, the caret is at its end.
  switch (key) {
    case Key::Enter:
      Submitted.Raise(std::string(_text));
      if (!StaysFocused) Unfocus();
      return;
    case Key::Escape:
      return Unfocus();

    case Key::Backspace:
      return Replace(_isAllSelected ? 0 : PlaceBefore(_text, _caret), _caret, {});
    case Key::Delete:
      return Replace(_isAllSelected ? 0 : _caret, PlaceAfter(_text, _caret), {});
    case Key::Copy:
    case Key::Cut:
      if (!_isAllSelected) return;
      Application::Current().CopyToClipboard(_text);
      if (key == Key::Cut) Replace(0, _caret, {});
      return;

    case Key::Left:
      _caret = _isAllSelected ? 0 : PlaceBefore(_text, _caret);
      break;
    case Key::Right:
      _caret = PlaceAfter(_text, _caret);
      break;
    case Key::Home:
      _caret = 0;
      break;
    case Key::End:
    case Key::SelectAll:
      _caret = _text.size();
      break;
  }
  _isAllSelected = key == Key::SelectAll && !_text.empty();
  Show();
}

void InputField::OnEnabled() {
  Selectable::OnEnabled();
  if (!_label) _label = Owner().FindInChildren<Text>();
  Show();
}

void InputField::OnDisabled() {
  Selectable::OnDisabled();
  Unfocus();
}

}  // namespace Engine
