#pragma once

#include <string>
#include <vector>

#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"

namespace Engine {
class InputField;
}

namespace Zendrik::Game {

// Each item of a searchable list has such a component on its object.
class SearchItemBehaviour : public Engine::Component {
 public:
  virtual std::string Key() const = 0;  // the text in which the search looks
};

struct TextLabelSearchItem : SearchItemBehaviour {
  Ref<Engine::Text> Label;

  std::string Key() const override;
  static void DeclareFields(Framework::Fields<TextLabelSearchItem> fields);
};

struct SearchPanelView : UIView {
  Ref<Engine::Text> NoAvailableItemsLabel;
  Ref<Engine::InputField> InputField;

  static void DeclareFields(Framework::Fields<SearchPanelView> fields);
};

struct SearchPanelModel {
  std::vector<Ref<SearchItemBehaviour>> SearchItemBehaviours;
};

// A field in which the player types to search a list.
class SearchPanelPresenter : public UIViewPresenter<SearchPanelView> {
 public:
  void SetModel(SearchPanelModel model);

 private:
  void OnSetView() override;
  void UpdateShowedItems(const std::string& input);

  SearchPanelModel _model;
  Subscription _edits;
};

}  // namespace Zendrik::Game
