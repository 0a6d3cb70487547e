#pragma once

#include <optional>
#include <string>

#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

// A dialog for questions with two answers, and for messages with one button:
//
//   UniversalConfirmPopupViewModel* popup = co_await _confirm.CreatePopUp();   // UniversalConfirmPopupFacade& _confirm
//   if (co_await popup->Ask(title, text, yes, no)) ...
namespace Zendrik::Game {

class UniversalConfirmPopupViewModel : public BlurViewModel<> {
 public:
  using BlurViewModel::BlurViewModel;

  // Returns true if the player presses the OK button. Returns false for the cancel button, and also if another question
  // is asked or the dialog is disposed meanwhile. A button without a text is hidden. If the token is cancelled, throws
  // a CancelledError, but the dialog stays open.
  Awaiter<bool> Ask(std::string title, std::string text, std::string okButtonText, std::string cancelButtonText,
                    CancellationToken token = {});
  void Decided(bool confirmed);
  void Dispose() override;

  Property<std::string> Title, Text, OkButtonText, CancelButtonText;

 private:
  void Answer(bool confirmed);

  std::optional<Framework::Deferred<bool>> _answer;
};
using IUniversalConfirmPopupViewModel = UniversalConfirmPopupViewModel;

struct UniversalConfirmPopupUIComponent : UIWindowComponent {
  Ref<Engine::Text> Title, Text, OkButtonText, CancelButtonText;
  Ref<Engine::Button> OkButton, CancelButton;

  static void DeclareFields(Framework::Fields<UniversalConfirmPopupUIComponent> fields);
};

class UniversalConfirmPopupView : public BlurView<UniversalConfirmPopupViewModel, UniversalConfirmPopupUIComponent> {
 public:
  using BlurView::BlurView;

 private:
  void BindViewModel() override;
  void BindButton(const Ref<Engine::Button>& button, const Ref<Engine::Text>& label, const Property<std::string>& text,
                  bool answer);
};

struct UniversalConfirmPopupFactory
    : ViewFactory<UniversalConfirmPopupUIComponent, UniversalConfirmPopupViewModel, UniversalConfirmPopupView> {};

using UniversalConfirmPopupFacade = SingletonPopUpNViewModelLifeCycleFacade<UniversalConfirmPopupFactory>;

// These functions return true if the player presses the OK button.
namespace UniversalConfirmPopupVariants {

Awaiter<bool> AskBindingAlreadyExists(UniversalConfirmPopupViewModel& popup);
Awaiter<bool> AskBindingDatabaseConflict(UniversalConfirmPopupViewModel& popup);
Awaiter<bool> AskNewVersionExist(UniversalConfirmPopupViewModel& popup);
Awaiter<bool> AskEthernetConnection(UniversalConfirmPopupViewModel& popup);
Awaiter<bool> AskCreateReferralDeeplink(UniversalConfirmPopupViewModel& popup);
Awaiter<bool> TellPurchaseFailed(UniversalConfirmPopupViewModel& popup);

}  // namespace UniversalConfirmPopupVariants
}  // namespace Zendrik::Game
