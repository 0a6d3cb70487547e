#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Engine/Input/Keyboard.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/IFont.h"

namespace Engine {

class Text;

struct IInputValidator {
  // Called for each character that the player types, before it is added to the text. Returns `added` to allow the
  // character, another character to add that one instead, or 0 to refuse it. `charIndex` says where in the text the
  // character will stand, in UTF-16 units.
  virtual char32_t Validate(std::string_view text, std::size_t charIndex, char32_t added) = 0;
};

// A line of text that the player can type into. The text component `Label` shows what was typed. The object
// `Placeholder` is shown while the field is empty and not in use.
class InputField : public Selectable, public IPointerClickHandler, public IKeyboardFocus {
 public:
  const std::string& Value() const { return _text; }
  // Neither the limit nor the validators are asked. The caret moves behind the part of the text that has changed.
  void SetText(std::string_view text);
  // How long the text may get, in UTF-16 units: most characters are one unit long, and an emoji is two. 0 means no
  // limit.
  int CharacterLimit = 0;
  // If true, the player can go on typing after Enter, as in a chat.
  bool StaysFocused = false;
  // If there are several validators, each of them is asked about each character, but only the answer of the last one
  // counts. Remove a validator before it is destroyed.
  void AddValidator(IInputValidator& validator) { _validators.push_back(&validator); }
  void RemoveValidator(IInputValidator& validator) { std::erase(_validators, &validator); }
  const IFont& Font() const;

  bool IsFocused() const { return IKeyboardFocus::Current() == this; }
  // Focus starts typing, as if the player had tapped on the field. Unfocus ends it, as if the player had tapped beside
  // it.
  void Focus();
  void Unfocus();

  // Selected is raised when the player starts typing, and Deselected when the player stops.
  Signal<> Selected, Deselected;
  // Raised with the new text when the player or SetText has changed it.
  Signal<const std::string&> Changed;
  // Submitted is raised when the player presses Enter, and EditEnded when the player stops typing, after Enter or in
  // another way.
  Signal<const std::string&> Submitted, EditEnded;

  void OnPointerClick(PointerEvent& event) override;
  void OnTyped(char32_t character) override;
  void OnKey(Key key) override;
  void OnFocusLost() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<InputField> fields);

 private:
  void Replace(std::size_t from, std::size_t to, std::string_view text);
  void FocusAt(std::size_t place);
  void Show();

  std::string _text;
  std::size_t _caret = 0;       // the byte that the caret stands in front of
  bool _isAllSelected = false;  // if so, the caret is at the end of the text
  Color _markColor;
  Ref<Text> _label;
  Ref<Object> _placeholder;
  std::vector<IInputValidator*> _validators;
};

}  // namespace Engine
