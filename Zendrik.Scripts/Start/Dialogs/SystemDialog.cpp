/*
 * Runs the showing and hiding of dialogs, with one clip played forwards to appear and backwards to
 * disappear. _isShown changes at once in Show and Hide, while the objects stay active until the
 * backward clip has ended, so a dialog can be visible but no longer count as shown. Button clicks
 * and the back key end in the virtual click methods, which derived dialogs override to give an
 * answer or to quit.
 */
#include "Zendrik.Scripts/Start/Dialogs/SystemDialog.h"

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Input/Input.h"
#include "Engine/Interface/Text.h"
#include "Engine/Text/Localization.h"

namespace Zendrik::Game {

void SystemDialog::OnCreated() {
  // Both buttons are optional, so a template without one of them still works.
  if (ConfirmButton) _bindings.OnClick(ConfirmButton, [this] { OnConfirmClick(); });
  if (BackgroundButton) _bindings.OnClick(BackgroundButton, [this] { OnBackgroundClick(); });
  SetBackgroundActive(false);
}

void SystemDialog::Update() {
  // The back key counts only where a press on the background would: without that button, or while
  // it isn't interactable, the key is ignored.
  const bool takesBackKey = _isShown && BackgroundButton && BackgroundButton->IsInteractable();
  if (takesBackKey && Engine::Input::WasPressed(Engine::Key::Escape)) OnBackgroundClick();
}

void SystemDialog::Show() {
  if (_isShown) return;
  _isShown = true;
  // A Hide shortly before may still be waiting to deactivate the dialog, which would make it
  // vanish while it is shown again.
  _hiding.Stop();
  SetBackgroundActive(true);
  PlayClip(/*forwards=*/true);
  OnShow();
}

void SystemDialog::Hide() {
  if (!_isShown) return;
  _isShown = false;
  OnHide();

  // Without a clip, the dialog disappears at once.
  const Engine::ClipState* const clip = Clip(ClipOfShowing);
  if (!clip) return SetBackgroundActive(false);
  PlayClip(/*forwards=*/false);
  constexpr float secondsAfterClip = 0.1f;  // so that the end of the clip isn't cut off
  // A clip of 0.5 seconds deactivates the dialog after 0.6 seconds.
  _hiding = StartRoutine(DeactivateAfter(clip->Length() + secondsAfterClip));
}

Framework::Awaiter<> SystemDialog::DeactivateAfter(float seconds) {
  co_await Engine::Seconds(seconds);
  SetBackgroundActive(false);
}

// Shows or hides the whole dialog, together with its background.
void SystemDialog::SetBackgroundActive(bool isActive) {
  if (Background) Background->SetEnabled(isActive);
  Root->SetActive(isActive);
}

// Gives null if there is no animation or too few clips, and callers then skip the animation.
Engine::ClipState* SystemDialog::Clip(std::size_t index) const {
  if (!DialogAnimation || index >= DialogAnimation->States().size()) return nullptr;
  return &*std::next(DialogAnimation->States().begin(), static_cast<std::ptrdiff_t>(index));
}

// Backwards, the clip lets the dialog disappear.
void SystemDialog::PlayClip(bool forwards) {
  Engine::ClipState* const clip = Clip(ClipOfShowing);
  if (!clip) return;
  DialogAnimation->Stop();
  clip->Speed = forwards ? 1 : -1;
  // The start has to match the direction: at speed -1 the clip runs from its end (1) to its
  // beginning (0).
  clip->SetNormalizedTime(forwards ? 0 : 1);
  DialogAnimation->Play(clip->Name);
}

void SystemDialog::EnqueueClip(std::size_t index) {
  const Engine::ClipState* const clip = Clip(index);
  if (clip) DialogAnimation->PlayQueued(clip->Name);
}

void SystemDialog::DeclareFields(Framework::Fields<SystemDialog> fields) {
  using Self = SystemDialog;
  Framework::Members<&Self::Root, &Self::Background, &Self::ConfirmButton, &Self::BackgroundButton,
                     &Self::DialogAnimation>()(fields);
}

void SystemMessageDialog::SetText(std::string_view header, std::string_view body, std::string_view buttonText) const {
  Header->SetText(header);
  Body->SetText(body);
  ButtonText->SetText(buttonText);
}

void SystemMessageDialog::SetTerm(std::string_view header, std::string_view body, std::string_view buttonText) const {
  using Engine::Localization;
  SetText(Localization::Translate(header), Localization::Translate(body), Localization::Translate(buttonText));
}

void SystemMessageDialog::Select(bool isConfirmed) {
  // Hiding comes before the answer, because Show returns early while the dialog still counts as
  // shown.
  Hide();
  // Whoever waits for the answer may at once show the dialog again, and then needs a new `_selected`.
  std::exchange(_selected, {}).Complete(isConfirmed);
}

void SystemMessageDialog::DeclareFields(Framework::Fields<SystemMessageDialog> fields) {
  using Self = SystemMessageDialog;
  Framework::MembersAfter<SystemDialog, &Self::Header, &Self::Body, &Self::ButtonText>()(fields);
}

// Only the confirm button quits. The background and the back key keep the inherited behaviour and
// just hide the dialog.
class CloseAppDialog final : public SystemDialog {
  void OnConfirmClick() override { Engine::FrameLoop::Current().Quit(); }
};

const Register<SystemMessageDialog, CloseAppDialog> classes;

}  // namespace Zendrik::Game
