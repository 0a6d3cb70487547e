/*
 * Lists the languages of the game as rows, marks the current one, and changes the language when a
 * row is tapped.
 */
#include "Zendrik.Scripts/Features/Settings/LanguageWindow.h"

#include "Engine/Text/Localization.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"

namespace Zendrik::Game {
namespace {

const Register<LanguageItemViewModel> classes;
const Services<LanguageViewModel> services;

}  // namespace

void LanguageItemViewModel::HandleInstanceCreation() {
  Model().Name.SetValue(_language.Name);
  OnCommand(Model().Click, [this] { ChooseLanguage(_language.Code); });
  Keep(Engine::Localization::LanguageChanged().Listen(On<&LanguageItemViewModel::UpdateSelection>(this)));
  // The event only reports later changes, so the first state has to be set here.
  UpdateSelection();
}

void LanguageItemViewModel::UpdateSelection() {
  // The state is a number: 1 for the row of the current language, and 0 for the others.
  Model().SelectState.SetValue(Engine::Localization::CurrentLanguage().Code == _language.Code);
}

void LanguageViewModel::Fill() {
  // Without this, a second call of Fill would list each language twice.
  _items.clear();
  for (const Engine::Language& language : Engine::Localization::Languages()) {
    _items.emplace_back(std::make_unique<LanguageItemViewModel>(Model().LanguageItemsParent, language))->Show();
  }
}

}  // namespace Zendrik::Game
