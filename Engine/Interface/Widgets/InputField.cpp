#include "Engine/Interface/InputField.h"

#include "Engine/Application/Application.h"
#include "Engine/Interface/Text.h"
#include "Engine/Text/Font.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Engine {
namespace {

const Register<InputField> classes;

// Where a caret can stand: not within what is seen as one character, such as a joined emoji or a letter and its accent.
std::vector<std::size_t> PlacesIn(std::string_view text) {
  std::vector<std::size_t> places{0, text.size()};
  // Other fonts also join letters, such as "fi".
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
  const std::string valid = Framework::DecodeUtf8(text);
  const auto differs = std::ranges::mismatch(_text, valid);
  const auto from = static_cast<std::size_t>(differs.in1 - _text.begin());
  std::size_t to = _text.size(), end = valid.size();
  while (to > from && end > from && _text[to - 1] == valid[end - 1]) --to, --end;
  // Two characters may end with the same bytes.
  while (end < valid.size() && (valid[end] & 0xC0) == 0x80) ++to, ++end;
  Replace(from, to, std::string_view(valid).substr(from, end - from));
}

void InputField::Replace(std::size_t from, std::size_t to, std::string_view text) {
  const bool isOther = _text.compare(from, to - from, text) != 0;
  _text.replace(from, to - from, text);
  _caret = from + text.size();
  _isMarked = false;
  Show();
  if (isOther) Changed.Raise(std::string(_text));  // a listener may set another
}

void InputField::Show() {
  if (_placeholder) _placeholder->SetActive(_text.empty() && !IsFocused());
  if (!_label) return;
  _label->SetRichText(false);
  _label->SetText(_text);
  _label->SetCaret(IsFocused() ? std::optional(_caret) : std::nullopt);
  _label->SetMark(IsFocused() && _isMarked ? std::optional(_markColor) : std::nullopt);
}

void InputField::Focus() {
  if (!IsFocused()) FocusAt(_text.size());
}

void InputField::FocusAt(std::size_t place) {
  if (!CanBeUsed()) return;
  const bool isNew = !IsFocused();
  _caret = place;
  _isMarked = false;
  Give(this);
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

void InputField::OnPointerClick(PointerEvent& event) {
  if (!_label) return Focus();
  const float x = _label->Rectangle().ScreenToLocal(event.Position).X;
  const std::vector<std::size_t> places = PlacesIn(_text);
  // Each takes a walk through the whole text, and none stands left of the one before.
  const auto caretAt = [&](std::size_t place) { return _label->CaretAt(place); };
  auto nearest = std::ranges::lower_bound(places, x, {}, caretAt);
  if (nearest == places.end() || (nearest != places.begin() && x - caretAt(nearest[-1]) <= caretAt(*nearest) - x)) {
    nearest = std::ranges::lower_bound(places, caretAt(nearest[-1]), {}, caretAt);
  }
  FocusAt(*nearest);
}

void InputField::OnTyped(char32_t character) {
  if (character < U' ' || character == 0x7F || !CanBeUsed()) return;
  char32_t accepted = character;
  const std::size_t from = _isMarked ? 0 : _caret;
  const std::string_view kept = _isMarked ? std::string_view() : _text;
  const std::size_t index = Framework::Utf16Length(kept.substr(0, from));
  for (IInputValidator* validator : _validators) accepted = validator->Validate(kept, index, character);
  if (accepted == 0) return;
  std::string added;
  Framework::AppendCharacter(added, accepted);
  const std::size_t length = Framework::Utf16Length(kept) + Framework::Utf16Length(added);
  if (CharacterLimit <= 0 || length <= static_cast<std::size_t>(CharacterLimit)) Replace(from, _caret, added);
}

void InputField::OnKey(Key key) {
  switch (key) {
    case Key::Enter:
      Submitted.Raise(std::string(_text));
      return StaysFocused ? void() : Unfocus();
    case Key::Escape:
      return Unfocus();
    case Key::Backspace:
      return Replace(_isMarked ? 0 : PlaceBefore(_text, _caret), _caret, {});
    case Key::Delete:
      return Replace(_isMarked ? 0 : _caret, PlaceAfter(_text, _caret), {});
    case Key::Copy:
    case Key::Cut:
      if (!_isMarked) return;
      Application::Current().CopyToClipboard(_text);
      return key == Key::Cut ? Replace(0, _caret, {}) : void();
    case Key::Left:
      _caret = _isMarked ? 0 : PlaceBefore(_text, _caret);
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
  _isMarked = key == Key::SelectAll && !_text.empty();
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
