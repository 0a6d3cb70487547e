/*
 * Asks the player a question in a dialog and gives the answer to the coroutine that waits for it.
 * Ask puts a deferred answer into _answer, sets the text properties and opens the dialog. The view
 * shows these properties, and a click goes through Decided to Answer, which completes the deferred
 * answer. Only one question is open at a time, so a new one ends the earlier one with false. The
 * functions at the end pass the translated texts of fixed questions to Ask.
 */
#include "Zendrik.Scripts/Interface/Dialogs/UniversalConfirmPopup.h"

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Text.h"
#include "Engine/Scopes/Scope.h"
#include "Engine/Text/Localization.h"

namespace Zendrik::Game {
namespace {

const Register<UniversalConfirmPopupUIComponent> classes;
const Services<UniversalConfirmPopupFactory> services;

void AddConfirmPopup(Engine::ScopeBuilder& builder) {
  builder.Add<UniversalConfirmPopupFactory>();
  builder.Add<UniversalConfirmPopupViewModel>();
  builder.Add<UniversalConfirmPopupFacade>();
}

// These three services form a group, so that one row in Start/Installers/ adds them all.
const Engine::ServiceGroup confirmPopup("UniversalConfirmPopup", AddConfirmPopup,
                                        /*covers=*/&typeid(UniversalConfirmPopupFactory));

// The texts are given by their keys (Content/**/*.terms). If `cancel` is empty, there is only the OK button.
Awaiter<bool> AskByTerms(UniversalConfirmPopupViewModel& popup, std::string_view title, std::string_view text,
                         std::string_view ok, std::string_view cancel = {}) {
  using Engine::Localization;
  return popup.Ask(Localization::Translate(title), Localization::Translate(text), Localization::Translate(ok),
                   Localization::Translate(cancel));
}

}  // namespace

Awaiter<bool> UniversalConfirmPopupViewModel::Ask(std::string title, std::string text, std::string okButtonText,
                                                  std::string cancelButtonText, CancellationToken token) {
  // If an earlier question is still open (_answer), answer it with no. Whoever gets this answer may ask the next
  // question at once, so repeat this until none is open.
  while (_answer) Answer(false);
  // Even a token that is already cancelled has ended the earlier question by now, but the texts
  // stay as they are and the dialog isn't opened.
  token.ThrowIfCancelled();

  Title.SetValue(std::move(title));
  Text.SetValue(std::move(text));
  OkButtonText.SetValue(std::move(okButtonText));
  CancelButtonText.SetValue(std::move(cancelButtonText));

  // The answer must be in place before the dialog opens, so that a press of a button finds a
  // question to complete.
  Awaiter<bool> answer = _answer.emplace().GetAwaiter();
  Open();
  // Cancelling ends just this wait. _answer stays filled until a button, the next Ask or Dispose
  // empties it.
  co_return co_await OrCancelled(std::move(answer), std::move(token));
}

void UniversalConfirmPopupViewModel::Decided(bool confirmed) {
  // Close first: whoever gets the answer may call Ask at once, and closing afterwards would close
  // the dialog of that new question.
  Close();
  Answer(confirmed);
}

void UniversalConfirmPopupViewModel::Dispose() {
  BlurViewModel::Dispose();
  // Without this, a caller that still waits in Ask would never go on.
  Answer(false);
}

void UniversalConfirmPopupViewModel::Answer(bool confirmed) {
  // Empty the member first, because whoever gets the answer may ask the next question.
  std::optional<Framework::Deferred<bool>> answer = std::exchange(_answer, {});
  // If no question is open, there is nothing to complete, for example when Dispose comes after the
  // player has decided.
  if (answer) answer->Complete(confirmed);
}

void UniversalConfirmPopupUIComponent::DeclareFields(Framework::Fields<UniversalConfirmPopupUIComponent> fields) {
  using Self = UniversalConfirmPopupUIComponent;
  MembersAfter<UIWindowComponent, &Self::Title, &Self::Text, &Self::OkButtonText, &Self::CancelButtonText,
               &Self::OkButton, &Self::CancelButton>()(fields);
}

void UniversalConfirmPopupView::BindViewModel() {
  Follow(ViewModel().Title, Instance().Title);
  Follow(ViewModel().Text, Instance().Text);
  BindButton(Instance().OkButton, Instance().OkButtonText, ViewModel().OkButtonText, /*answer=*/true);
  BindButton(Instance().CancelButton, Instance().CancelButtonText, ViewModel().CancelButtonText, /*answer=*/false);
}

void UniversalConfirmPopupView::BindButton(const Ref<Engine::Button>& button, const Ref<Engine::Text>& label,
                                           const Property<std::string>& text, bool answer) {
  // The text decides whether the whole button is shown, not just its label. An empty cancel text
  // leaves only the OK button, and a later question with a cancel text brings the other one back.
  Follow(text, [button, label](const std::string& value) {
    label->SetText(value);
    button->Owner().SetActive(!value.empty());
  });
  OnClick(button, [this, answer] { ViewModel().Decided(answer); });
}

namespace UniversalConfirmPopupVariants {

Awaiter<bool> AskBindingAlreadyExists(UniversalConfirmPopupViewModel& popup) {
  return AskByTerms(popup, "manage_account_title", "player_profile_already_linked", "manage_account_accept_button",
                    "manage_account_cancel_button");
}

Awaiter<bool> AskBindingDatabaseConflict(UniversalConfirmPopupViewModel& popup) {
  return AskByTerms(popup, "manage_account_title", "social_account_already_linked", "manage_account_accept_button",
                    "manage_account_cancel_button");
}

Awaiter<bool> AskNewVersionExist(UniversalConfirmPopupViewModel& popup) {
  // There is no cancel text here, yet the result can still be false, if another question replaces
  // this one or the dialog is disposed.
  return AskByTerms(popup, "ui_update_game_dialog_caption", "ui_update_game_dialog_message", "update_button");
}

Awaiter<bool> AskEthernetConnection(UniversalConfirmPopupViewModel& popup) {
  return AskByTerms(popup, "connection_error_caption", "connection_error_description", "connection_error_button");
}

Awaiter<bool> AskCreateReferralDeeplink(UniversalConfirmPopupViewModel& popup) {
  return AskByTerms(popup, "link_outdated_caption", "link_outdated_description", "invite_label",
                    "manage_account_cancel_button");
}

Awaiter<bool> TellPurchaseFailed(UniversalConfirmPopupViewModel& popup) {
  return AskByTerms(popup, "payment_failed", "payment_failed_text", "settings_ok");
}

}  // namespace UniversalConfirmPopupVariants
}  // namespace Zendrik::Game
