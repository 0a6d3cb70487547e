/*
 * Filters and sorts a list while the player types. Each change of the input field leads to
 * UpdateShowedItems, which compares the typed text with the key of each item in the model,
 * ignoring case. Items that match are shown in the order of their keys, the others are hidden, and
 * a label appears if nothing matches.
 */
#include "Zendrik.Scripts/Interface/Dialogs/SearchPanel.h"

#include <locale>
#include <map>

#include "Engine/Interface/InputField.h"
#include "Engine/Interface/Text.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Zendrik::Game {
namespace {

const Register<TextLabelSearchItem, SearchPanelView> classes;
const Services<SearchPanelPresenter> services;

// Decodes whole characters before making them small, because std::tolower can't handle the single
// bytes of a UTF-8 letter outside ASCII.
std::wstring WithoutCase(std::string_view text) {
  static const std::locale anyScript("C.UTF-8");
  std::wstring smallLetters;
  while (!text.empty()) {
    const auto character = static_cast<wchar_t>(Framework::TakeCharacter(text));
    smallLetters += std::tolower(character, anyScript);
  }
  return smallLetters;
}

}  // namespace

std::string TextLabelSearchItem::Key() const {
  return Label->Value();
}

void TextLabelSearchItem::DeclareFields(Framework::Fields<TextLabelSearchItem> fields) {
  fields("Label", &TextLabelSearchItem::Label);
}

void SearchPanelView::DeclareFields(Framework::Fields<SearchPanelView> fields) {
  MembersAfter<UIView, &SearchPanelView::NoAvailableItemsLabel, &SearchPanelView::InputField>()(fields);
}

void SearchPanelPresenter::SetModel(SearchPanelModel model) {
  _model = std::move(model);
  if (View()) UpdateShowedItems(View()->InputField->Value());
}

void SearchPanelPresenter::OnSetView() {
  _edits = {};
  _edits = View()->InputField->Changed.Listen(On<&SearchPanelPresenter::UpdateShowedItems>(this));
}

// Called when the player has typed something.
void SearchPanelPresenter::UpdateShowedItems(const std::string& input) {
  if (!View()) return;
  const std::wstring wanted = WithoutCase(Framework::DecodeUtf8(input));
  // Several items may have the same key. A plain map would keep just one of them, and the others
  // would be shown without being sorted.
  std::multimap<std::wstring, Engine::Object*> matches;  // sorted by their keys
  for (const Ref<SearchItemBehaviour>& item : _model.SearchItemBehaviours) {
    if (!item) continue;
    std::wstring key = WithoutCase(Framework::DecodeUtf8(item->Key()));
    // The text may stand anywhere in the key: "ord" finds "Sword". An empty input is found in
    // every key, so it shows the whole list.
    const bool isMatch = key.find(wanted) != std::wstring::npos;
    item->Owner().SetActive(isMatch);
    if (isMatch) matches.emplace(std::move(key), &item->Owner());
  }

  // Moving each match to the end of the list leaves them in the order of `matches`.
  constexpr auto end = static_cast<std::size_t>(-1);
  for (const auto& [key, object] : matches) object->SetSiblingIndex(end);
  View()->NoAvailableItemsLabel->SetEnabled(matches.empty());
}

}  // namespace Zendrik::Game
