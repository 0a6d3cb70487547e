#include "Engine/Input/Keyboard.h"

#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/GraphicRaycaster.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/InputField.h"
#include "Engine/Interface/Text.h"
#include "Engine/Objects/World.h"

namespace Engine {
namespace {

Ref<IKeyboardFocus> keyboardFocus;

// The bar of the on-screen keyboard, and what it has come to.
struct TypingBar {
  Ref<InputField> Field;
  std::string Typed;
  OnScreenKeyboard::State Status = OnScreenKeyboard::State::Cancelled;

  void OnSubmitted(const std::string&) { Status = OnScreenKeyboard::State::Done; }
  void OnEnded(const std::string& text) {
    Typed = text;
    if (Field) Destroy(*Field->Owner().Parent());
  }
} typingBar;

}  // namespace

IKeyboardFocus* IKeyboardFocus::Current() {
  return keyboardFocus.Get();
}

void IKeyboardFocus::Give(IKeyboardFocus* focus) {
  IKeyboardFocus* const before = std::exchange(keyboardFocus, focus).Get();
  if (before && before != focus) before->OnFocusLost();
}

void OnScreenKeyboard::Open(std::string_view text, int characterLimit) {
  Hide();
  Object& root = World::Current().FirstScene().Add("OnScreenKeyboard");
  root.Add<Canvas>().SortingOrder = 30000;
  root.Add<GraphicRaycaster>();
  Object& bar = root.AddChild("Bar");
  Rectangle::Of(bar).SetPlace("bottom *x140");
  bar.Add<Image>().SetColor({0.06f, 0.08f, 0.15f, 1});
  Object& line = bar.AddChild("Label");
  Rectangle::Of(line).SetPlace("inset 32,8");
  line.Add<Engine::Text>().SetAlign(Alignment::Left);

  auto& field = bar.Add<InputField>();
  field.CharacterLimit = characterLimit;
  field.SetText(text);
  field.Submitted.Subscribe(Framework::On<&TypingBar::OnSubmitted>(&typingBar));
  field.EditEnded.Subscribe(Framework::On<&TypingBar::OnEnded>(&typingBar));
  typingBar = {field, {}, State::Cancelled};
  field.Focus();
}

void OnScreenKeyboard::Hide() {
  if (typingBar.Field) typingBar.Field->Unfocus();
}

OnScreenKeyboard::State OnScreenKeyboard::Status() {
  return typingBar.Field ? State::Visible : typingBar.Status;
}

std::string OnScreenKeyboard::Text() {
  return typingBar.Field ? typingBar.Field->Value() : typingBar.Typed;
}

float OnScreenKeyboard::Height() {
  return typingBar.Field ? typingBar.Field->Rectangle().ScreenArea().Height() : 0;
}

}  // namespace Engine
