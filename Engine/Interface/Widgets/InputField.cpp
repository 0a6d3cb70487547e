#include "Engine/Interface/InputField.h"

#include "Engine/Interface/Text.h"
#include "Engine/Text/Font.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Engine {
namespace {

const Register<InputField> classes;

bool IsInsideCharacter(std::string_view text, std::size_t place) {
  return place < text.size() && (text[place] & 0xC0) == 0x80;
}

std::size_t PlaceBefore(std::string_view text, std::size_t place) {
  while (place > 0 && IsInsideCharacter(text, --place)) {
  }
  return place;
}

std::size_t PlaceAfter(std::string_view text, std::size_t place) {
  while (place < text.size() && IsInsideCharacter(text, ++place)) {
  }
  return place;
}

}  // namespace

void InputField::DeclareFields(Framework::Fields<InputField> fields) {
  fields("CharacterLimit", &InputField::CharacterLimit);
  fields("StaysFocused", &InputField::StaysFocused);
  fields("Text", &InputField::_text);
  fields("Label", &InputField::_label);
  fields("Placeholder", &InputField::_placeholder);
  Selectable::DeclareFields(fields);
}

const IFont& InputField::Font() const {
  return _label ? _label->Font() : Font::Default();
}

void InputField::SetText(std::string_view text) {
  if (text != _text) Replace(0, _text.size(), Framework::DecodeUtf8(text));
}

void InputField::Replace(std::size_t from, std::size_t to, std::string_view text) {
  if (_text.compare(from, to - from, text) == 0) return;
  _text.replace(from, to - from, text);
  _caret = from + text.size();
  Show();
  Changed.Raise(std::string(_text));  // a listener may set another
}

void InputField::Show() {
  if (_placeholder) _placeholder->SetActive(_text.empty() && !IsFocused());
  if (!_label) return;
  _label->SetRichText(false);
  _label->SetText(_text);
  _label->SetCaret(IsFocused() ? std::optional(_caret) : std::nullopt);
}

void InputField::Focus() {
  if (IsFocused() || !CanBeUsed()) return;
  Give(this);
  _caret = _text.size();
  Show();
  Selected.Raise();
}

void InputField::Unfocus() {
  if (IsFocused()) Give(nullptr);
}

void InputField::OnFocusLost() {
  Show();
  EditEnded.Raise(std::string(_text));
  Deselected.Raise();
}

void InputField::OnPointerClick(PointerEvent&) {
  Focus();
}

void InputField::OnTyped(char32_t character) {
  if (character < U' ' || character == 0x7F || !CanBeUsed()) return;
  char32_t accepted = character;
  const std::size_t index = Framework::Utf16Length(std::string_view(_text).substr(0, _caret));
  for (IInputValidator* validator : _validators) accepted = validator->Validate(_text, index, character);
  if (accepted == 0) return;
  std::string added;
  Framework::AppendCharacter(added, accepted);
  const std::size_t length = Framework::Utf16Length(_text) + Framework::Utf16Length(added);
  if (CharacterLimit <= 0 || length <= static_cast<std::size_t>(CharacterLimit)) Replace(_caret, _caret, added);
}

void InputField::OnKey(Key key) {
  switch (key) {
    case Key::Enter:
      Submitted.Raise(std::string(_text));
      return StaysFocused ? void() : Unfocus();
    case Key::Escape:
      return Unfocus();
    case Key::Backspace:
      return Replace(PlaceBefore(_text, _caret), _caret, {});
    case Key::Delete:
      return Replace(_caret, PlaceAfter(_text, _caret), {});
    case Key::Left:
      _caret = PlaceBefore(_text, _caret);
      break;
    case Key::Right:
      _caret = PlaceAfter(_text, _caret);
      break;
    case Key::Home:
      _caret = 0;
      break;
    case Key::End:
      _caret = _text.size();
      break;
  }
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
