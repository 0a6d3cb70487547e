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
  // The character to put in before the one of that number, or NUL to refuse it.
  virtual char32_t Validate(std::string_view text, std::size_t charIndex, char32_t added) = 0;
};

// A line of text that the player types. "Label" shows it, and the object "Placeholder" that there is none.
class InputField : public Selectable, public IPointerClickHandler, public IKeyboardFocus {
 public:
  const std::string& Value() const { return _text; }
  // Neither limited nor validated. It replaces only what differs, and the caret goes there.
  void SetText(std::string_view text);
  // In 16-bit units; 0 is no limit.
  int CharacterLimit = 0;
  // Enter submits, and the edit goes on.
  bool StaysFocused = false;
  // Each is asked about every typed character, and the last one's answer counts. They leave before they go.
  void AddValidator(IInputValidator& validator) { _validators.push_back(&validator); }
  void RemoveValidator(IInputValidator& validator) { std::erase(_validators, &validator); }
  const IFont& Font() const;

  bool IsFocused() const { return IKeyboardFocus::Current() == this; }
  void Focus();
  void Unfocus();

  Signal<> Selected, Deselected;
  // Raised for whoever changed it.
  Signal<const std::string&> Changed;
  // Enter submits and ends the edit; whatever else takes the focus away only ends it.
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
  std::size_t _caret = 0;
  bool _isMarked = false;  // all of the text, with the caret at its end
  Color _markColor;
  Ref<Text> _label;
  Ref<Object> _placeholder;
  std::vector<IInputValidator*> _validators;
};

}  // namespace Engine
