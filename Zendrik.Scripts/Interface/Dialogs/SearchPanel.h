#pragma once

#include <string>
#include <vector>

#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"

namespace Engine {
class InputField;
}

namespace Zendrik::Game {

// On each item of a list that can be searched.
class SearchItemBehaviour : public Engine::Component {
 public:
  virtual std::string Key() const = 0;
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

// Shows the items whose keys contain what the player types, whatever the case, in the order of the alphabet.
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
