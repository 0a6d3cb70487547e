/*
 * Makes each button in the popup's CloseButtons hide it at once, without an animation.
 */
#include "Zendrik.Scripts/Interface/Dialogs/TipsPopUp.h"

#include "Engine/Interface/Button.h"

namespace Zendrik::Game {
namespace {

const Register<TipsPopUpUIView> classes;

}  // namespace

void TipsPopUpUIView::DeclareFields(Framework::Fields<TipsPopUpUIView> fields) {
  MembersAfter<UIView, &TipsPopUpUIView::CloseButtons>()(fields);
}

void TipsPopUpUIPresenter::Subscribe() {
  // If the list is empty, nothing is subscribed here, and no button hides the popup.
  for (const Ref<Engine::Button>& button : View()->CloseButtons)
    OnClick(button, [this] { HideView(/*useAnimation=*/false); });
}

}  // namespace Zendrik::Game
