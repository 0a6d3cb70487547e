#pragma once

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Graphic.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

namespace Zendrik::Game {

// A dialog that works before a player is loaded, in any pause and without a connection; see the template
// "SystemDialog". The first clip of its animation brings it in, and takes it out backwards.
class SystemDialog : public Engine::Component {
 public:
  Ref<Engine::Object> Root;
  Ref<Engine::Graphic> Background;
  Ref<Engine::Button> ConfirmButton;
  Ref<Engine::Button> BackgroundButton;  // the back key presses it too
  Ref<Engine::Animation> DialogAnimation;

  bool IsShown() const { return _isShown; }
  void Show();
  void Hide();

  void OnCreated() override;
  void Update() override;
  static void DeclareFields(Framework::Fields<SystemDialog> fields);

 protected:
  virtual void OnShow() {}
  virtual void OnHide() {}
  virtual void OnConfirmClick() { Hide(); }
  virtual void OnBackgroundClick() { Hide(); }

  // After the one that plays. Nothing without such a clip.
  void EnqueueClip(std::size_t index);

  Bindings _bindings;

 private:
  Engine::ClipState* Clip(std::size_t index) const;
  void PlayClip(bool forwards);
  void SetBackgroundActive(bool isActive);
  Framework::Awaiter<> DeactivateAfter(float seconds);

  bool _isShown = false;
  Engine::Routine _hiding;
};

// A message with one button; the template "system_message_dialog".
class SystemMessageDialog final : public SystemDialog {
 public:
  Ref<Engine::Text> Header, Body, ButtonText;

  void SetText(std::string_view header, std::string_view body, std::string_view buttonText) const;
  void SetTerm(std::string_view header, std::string_view body, std::string_view buttonText) const;
  // The next answer: true for the button, false for the background and the back key.
  Framework::Awaiter<bool> OnSelect() const { return _selected.GetAwaiter(); }

  static void DeclareFields(Framework::Fields<SystemMessageDialog> fields);

 private:
  void OnConfirmClick() override { Select(true); }
  void OnBackgroundClick() override { Select(false); }
  void Select(bool isConfirmed);

  Framework::Deferred<bool> _selected;
};

}  // namespace Zendrik::Game
