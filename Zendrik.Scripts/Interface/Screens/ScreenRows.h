#pragma once

#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/Interface/Screens/UILayerStackType.h"

// A screen is anything that lies over the game: a popup, a part of the HUD, an item of a list. It consists of
//
// - a template, which is a tree of objects in a JSON file. A copy of it, the view, is what the player sees.
// - a class, which decides what the view shows, and what happens when its buttons are pressed.
// - a row, which says which template belongs to the class, and where it is put.
//
// There are three generations of such classes. New screens belong to the first:
//
// - A bound view model (BoundViewModels/) has a model, which is a struct of values. The view shows each value in the
//   object of the same name.
// - A presenter (Presenters/) calls the components of its view itself.
// - A reactive view model (Views/) has properties, which another class, the reactive view, shows in components.
//
// In each generation, a screen can be plain, blocking or blurred. While a blocking one is shown, no widget comes up;
// widgets are the panels that appear over the HUD for a few seconds. A blurred screen is a blocking one that has the
// blurred game as its background.
//
// Each feature has a file with the rows of its screens, Content/Screens/GiftScreens.json:
//
//   { "ScreenRows": { "Rows": [
//       ["GiftViewModel", "GiftPopup", "ForeLayer", 5, "popup"],   // class, template, layer, order in it, sounds
//       ["GiftItemViewModel", "GiftItem"] ] } }                    // an item of a list, which lies in another screen
//
// The row of a reactive view model names the class of its factory instead (Views/ViewFactory.h). At the beginning of a
// session, all presenters and bound view models that have a row are created, except those for items of lists.
namespace Zendrik::Game {

// One row of a file such as GiftScreens.json.
struct ScreenRow {
  std::string Class;
  std::string Template;  // empty for a presenter whose view is a part of another view
  UILayerStackType Stack = UILayerStackType::GameLayer;
  int Order = 0;  // screens with a higher one cover the others of the same layer
  std::string AudioContainerKey = "silent";
  Ref<DataAsset> Model;  // gives constants to the model of a bound view model: {"GiftModel": {"IconSize": "Large"}}

  using Self = ScreenRow;
  static constexpr Members<&Self::Class, &Self::Template, &Self::Stack, &Self::Order, &Self::AudioContainerKey,
                           &Self::Model>
      DeclareFields;
};

// The content of a file such as GiftScreens.json.
struct ScreenRows : DataAsset {
  std::vector<ScreenRow> Rows;
  std::vector<ScreenRow> Primary;  // screens that the root scope builds, and that stay until the program ends

  static constexpr Members<&ScreenRows::Rows, &ScreenRows::Primary> DeclareFields;
};

// Reads the rows from all files in Content/Screens/, in the order of the files' names.
class ScreenStorage {
 public:
  ScreenStorage();

  const std::vector<const ScreenRow*>& Rows() const { return _rows; }
  const std::vector<const ScreenRow*>& Primary() const { return _primary; }

  // Returns the first row of this class, or the one with this template if one is named.
  const ScreenRow* Find(const std::type_info& type, std::string_view templateName = {}) const;
  // Throws a KeyNotFoundError if the class has no row.
  const ScreenRow& Get(const std::type_info& type) const;

 private:
  const std::vector<const ScreenRow*>& RowsOf(const std::type_info& type) const;

  std::vector<const ScreenRow*> _rows, _primary;
  mutable std::unordered_map<std::type_index, std::vector<const ScreenRow*>> _byClass;
};

}  // namespace Zendrik::Game
