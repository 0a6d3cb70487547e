#pragma once

#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/Interface/Screens/UILayerStackType.h"

// What is not code about a screen stands in its row. Each feature has a file of its own for them,
// Content/Screens/GiftScreens.json:
//
//   { "ScreenRows": { "Rows": [
//       ["GiftViewModel", "GiftPopup", "ForeLayer", 5, "popup"],   // class, template, stack, order, sounds
//       ["GiftItemViewModel", "GiftItem"] ] } }                    // what is put under a parent needs no more
//
// The class is a bound view model, a presenter, or the factory of a reactive view. The session builds one of each
// singleton view model and of each presenter that is no multiple one. Every row is under the test of all screens.
namespace Zendrik::Game {

struct ScreenRow {
  std::string Class;
  std::string Template;  // none for a presenter that is handed a part of another's view
  UILayerStackType Stack = UILayerStackType::GameLayer;
  int Order = 0;
  std::string AudioContainerKey = "silent";
  Ref<DataAsset> Model;  // the constants of a bound model: {"GiftModel": {"IconSize": "Large"}}

  using Self = ScreenRow;
  static constexpr Members<&Self::Class, &Self::Template, &Self::Stack, &Self::Order, &Self::AudioContainerKey,
                           &Self::Model>
      DeclareFields;
};

struct ScreenRows : DataAsset {
  std::vector<ScreenRow> Rows;
  std::vector<ScreenRow> Primary;  // built by the root scope, for the whole run

  static constexpr Members<&ScreenRows::Rows, &ScreenRows::Primary> DeclareFields;
};

// The rows of all features, in the order of their files' names.
class ScreenStorage {
 public:
  ScreenStorage();

  const std::vector<const ScreenRow*>& Rows() const { return _rows; }
  const std::vector<const ScreenRow*>& Primary() const { return _primary; }

  // The first row of the class, or with a template's name the one that has it; null without one.
  const ScreenRow* Find(const std::type_info& type, std::string_view templateName = {}) const;
  // Fails without one.
  const ScreenRow& Get(const std::type_info& type) const;

 private:
  std::vector<const ScreenRow*> _rows, _primary;
  mutable std::unordered_map<std::type_index, std::vector<const ScreenRow*>> _byClass;
};

}  // namespace Zendrik::Game
