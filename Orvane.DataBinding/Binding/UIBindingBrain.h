#pragma once

#include <string>
#include <vector>

#include "Orvane.DataBinding/Models/ModelAsset.h"

// Joins a view to a model. The view is a tree of objects that a JSON file describes, and the model is a struct with the
// view's data (Models/ModelAsset.h). For this, the view's root needs a UIBindingBrain in the JSON file. Objects and
// members find each other by their names:
//
//   "ShopDialog": { "UIBindingBrain": {}, "children": {      struct ShopDialogModel : ModelAsset {
//     "Price": { "Text": "" },                                 StringReactivePropertyAsset Price;
//     "Pay": { "Button": {} } } }                              VoidCommandAsset Pay; ...
//
// Now the text shows whatever code gives to Price, and a press of the button raises Pay. A member belongs to the object
// that has its name. The following table lists widgets for each type of member, and the member is joined to the first
// of them that the object has:
//
//   string           InputField, Text
//   int              StateGroup, Dropdown, Text
//   float            Slider, Image (how far it is filled), Text
//   int64, double    Text
//   bool             the object itself, which is switched on and off
//   enumeration      StateGroup, Dropdown
//   colour           Image or Text
//   Sprite           Image
//   Texture          RawImage, Image
//   Ref<T>           the T on the object, to which the member refers from now on
//   list of Ref<T>   the T on each of the object's children
//   command          Button; a command with a string: InputField; a command with a number: Slider
//
// If several objects have the name, those nearest to the root are taken. The member IsActive belongs to the root
// itself. To join any other pair, put a behaviour (Behaviours.h) on an object in the JSON file. On the member's own
// object, this behaviour replaces the usual one. A UIBindingBrain doesn't look into objects below another
// UIBindingBrain, because they belong to that one.
namespace DataBinding {

class UIBindingBrain : public Engine::Component {
 public:
  // Throws an InvalidOperationError if the view is already joined to a model. Logs an error for each behaviour that
  // names a member which doesn't exist or is of another type.
  void Initialize(DataBinding::ModelAsset& model);
  // Separates the view from its model. Afterwards, Initialize can join the view to another one.
  void Dispose();
  bool IsInitialized() const { return _isInitialized; }

  // Returns the model to which the view is joined, or was joined last. If there was none yet, returns the model that
  // the JSON file gives under "Model", or null if it gives none.
  DataBinding::ModelAsset* ModelAsset() const { return _bound ? _bound.Get() : _model.Get(); }
  bool HasModel() const { return ModelAsset() != nullptr; }
  // The members for which the last Initialize found no object in the view. Those that the JSON file lists under
  // "Unused" are left out.
  const std::vector<std::string>& UnboundMembers() const { return _unbound; }

  void OnDestroyed() override { Dispose(); }
  static void DeclareFields(Framework::Fields<UIBindingBrain> fields);

 private:
  std::vector<std::string> _unused, _unbound;
  Ref<DataBinding::ModelAsset> _model, _bound;
  std::vector<Ref<BindingBehaviour>> _connected;
  bool _isInitialized = false;
};

}  // namespace DataBinding
