/*
 * Declares the window in which the player chooses a language, and the rows inside it. The window
 * owns a view model for each row and places the rows under the parent that its own model provides.
 * Each row refers to one language and updates its own mark, so the window needn't know which one
 * is chosen.
 */
#pragma once

#include "Zendrik.Scripts/Features/Settings/SettingsWindow.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"

namespace Engine {
struct Language;
}

namespace Zendrik::Game {

struct LanguageItemModel : ModelAsset {
  StringReactivePropertyAsset Name;
  Int32ReactivePropertyAsset SelectState;
  VoidCommandAsset Click;

  using Self = LanguageItemModel;
  static constexpr Members<&Self::Name, &Self::SelectState, &Self::Click> DeclareFields;
};

class LanguageItemViewModel : public MultipleViewModel<LanguageItemModel> {
 public:
  LanguageItemViewModel(const ViewParent& parent, const Engine::Language& language)
      : MultipleViewModel(parent), _language(language) {}

 private:
  void HandleInstanceCreation() override;
  void UpdateSelection();

  // This is a reference and not a copy, so the language must live longer than the row.
  const Engine::Language& _language;
};

struct LanguageModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  RectTransformReactivePropertyAsset LanguageItemsParent;
  VoidCommandAsset Close;

  using Self = LanguageModel;
  static constexpr Members<&Self::IsActive, &Self::LanguageItemsParent, &Self::Close> DeclareFields;
};

class LanguageViewModel : public SettingsWindow<LanguageModel> {
 public:
  explicit LanguageViewModel(UICommander& commander) : SettingsWindow(commander) {}

 private:
  void Fill() override;

  std::vector<std::unique_ptr<LanguageItemViewModel>> _items;
};

}  // namespace Zendrik::Game
