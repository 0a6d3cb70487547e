#pragma once

#include <string>
#include <vector>

#include "Orvane.DataBinding/Models/ModelAsset.h"

// Stands on the root of a bound view and joins it to a model. A member binds to the nearest objects of its name that
// have something for it:
//
//   a text          InputField, Text            a sprite, a texture   Image, RawImage
//   a flag          the object's being active   an enumeration        its state (States/StateElement.h)
//   int             state, Dropdown, Text       float                 Slider, the fill of an Image, Text
//   int64, double   Text                        a colour              Image or Text
//   a Ref<T>        takes its T                 a list of them        takes those of its children
//   a command       Button; with a text the end of an edit, with a number the Slider
//
// IsActive is the root. For anything else an object carries a behaviour that names the member (Behaviours.h), in place
// of the usual one where it is the member's own object. The inside of a nested brain is its own.
namespace DataBinding {

class UIBindingBrain : public Engine::Component {
 public:
  // Throws when it is bound already. A behaviour that names no fitting member is logged as an error.
  void Initialize(DataBinding::ModelAsset& model);
  // Lets go of the model; afterwards it can be initialized again.
  void Dispose();
  bool IsInitialized() const { return _isInitialized; }

  // The one that it was last bound to, or else the constants that content gives under "Model"; may be null.
  DataBinding::ModelAsset* ModelAsset() const { return _bound ? _bound.Get() : _model.Get(); }
  bool HasModel() const { return ModelAsset() != nullptr; }
  // The members for which the last binding found nothing, save those that content lists under "Unused".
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
