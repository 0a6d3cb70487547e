#pragma once

#include <optional>
#include <string>

#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

// The one dialog for every question with two answers and every notice with one button:
//
//   UniversalConfirmPopupViewModel* popup = co_await _confirm.CreatePopUp();   // UniversalConfirmPopupFacade& _confirm
//   if (co_await popup->Ask(title, text, yes, no)) ...
namespace Zendrik::Game {

class UniversalConfirmPopupViewModel : public BlurViewModel<> {
 public:
  using BlurViewModel::BlurViewModel;

  // True for the accept button; false for the other one, and when another question or the disposal takes its place. A
  // button without a text is not shown. The token ends the wait, but leaves the dialog.
  Awaiter<bool> Ask(std::string title, std::string text, std::string okButtonText, std::string cancelButtonText,
                    CancellationToken token = {});
  // Hides the dialog, and answers the question if one is open.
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

// The questions and notices that the game has ready.
namespace UniversalConfirmPopupVariants {

Awaiter<bool> AskBindingAlreadyExists(UniversalConfirmPopupViewModel& popup);
Awaiter<bool> AskBindingDatabaseConflict(UniversalConfirmPopupViewModel& popup);
Awaiter<bool> AskNewVersionExist(UniversalConfirmPopupViewModel& popup);
Awaiter<bool> AskEthernetConnection(UniversalConfirmPopupViewModel& popup);
Awaiter<bool> AskCreateReferralDeeplink(UniversalConfirmPopupViewModel& popup);
Awaiter<bool> TellPurchaseFailed(UniversalConfirmPopupViewModel& popup);

}  // namespace UniversalConfirmPopupVariants
}  // namespace Zendrik::Game
