#pragma once

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Graphic.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

namespace Zendrik::Game {

// The base of dialogs that must always work: before the player's state is loaded, while the game is paused, and without
// a connection. The first clip of DialogAnimation shows how the dialog appears.
class SystemDialog : public Engine::Component {
 public:
  Ref<Engine::Object> Root;
  Ref<Engine::Graphic> Background;
  Ref<Engine::Button> ConfirmButton;
  Ref<Engine::Button> BackgroundButton;  // covers the screen behind the dialog; the back key presses it too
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

  void EnqueueClip(std::size_t index);

  Bindings _bindings;

 private:
  static constexpr std::size_t ClipOfShowing = 0;

  Engine::ClipState* Clip(std::size_t index) const;
  void PlayClip(bool forwards);
  void SetWholeDialogActive(bool isActive);
  Framework::Awaiter<> DeactivateAfter(float seconds);

  bool _isShown = false;
  Engine::Routine _hiding;
};

// The template of this dialog is "system_message_dialog".
class SystemMessageDialog final : public SystemDialog {
 public:
  Ref<Engine::Text> Header, Body, ButtonText;

  void SetText(std::string_view header, std::string_view body, std::string_view buttonText) const;
  // These are keys of texts in Content/**/*.terms.
  void SetTerm(std::string_view header, std::string_view body, std::string_view buttonText) const;
  // Gives true if the player has pressed the button, and false if they have pressed the background or the back key.
  Framework::Awaiter<bool> OnSelect() const { return _selected.GetAwaiter(); }

  static void DeclareFields(Framework::Fields<SystemMessageDialog> fields);

 private:
  void OnConfirmClick() override { Select(true); }
  void OnBackgroundClick() override { Select(false); }
  void Select(bool isConfirmed);

  Framework::Deferred<bool> _selected;
};

}  // namespace Zendrik::Game
