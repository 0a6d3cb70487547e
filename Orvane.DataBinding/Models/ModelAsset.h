#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "Engine/Content/DataAsset.h"
#include "Orvane.DataBinding/Binding/MemberTypes.h"
#include "Orvane.DataBinding/Models/Commands.h"
#include "Orvane.DataBinding/Models/Properties.h"

// A model holds all data of one screen, or of a part of it. Code sets the properties, and the screen shows them.
// When the player presses a button, the screen raises a command, to which code listens:
//
//   struct GiftModel : ModelAsset {
//     BooleanReactivePropertyAsset IsActive, CanClaim;   // properties: Properties.h
//     StringReactivePropertyAsset Amount;
//     VoidCommandAsset Claim;                            // a command: Commands.h
//     float Delay = 0.5f;                                // a constant
//
//     using Self = GiftModel;
//     static constexpr Members<&Self::IsActive, &Self::CanClaim, &Self::Amount, &Self::Claim, &Self::Delay>
//         DeclareFields;
//   };
//
// A JSON file may change constants, {"GiftModel": {"Delay": 1}}, if the class is registered (Engine::Register).
// UIBindingBrain.h says how properties and commands find their widgets.
namespace DataBinding {

using Framework::Members;
using Framework::MembersAfter;

class ModelAsset : public Engine::DataAsset {
 public:
  // The game doesn't use this. The rows in Content/Screens/ name the sounds of its screens.
  std::string AudioContainerKey;

  // Is made from the model's name, which is the name of its class unless the JSON file gives another one.
  std::int64_t Id() const;
  // Listeners stay, but aren't told.
  void ResetValues();

  // Goes through all properties and commands, in the order of DeclareFields.
  void ForMembers(Framework::FunctionRef<void(std::string_view name, const MemberType& type, void* member)> call);

 private:
  friend std::unique_ptr<ModelAsset> MakeModel(const Engine::Class& itsClass, const ModelAsset* authored);

  const Engine::Class* _class = nullptr;
};

// `authored` is a model that a JSON file describes, or null. The new model gets its constants. Throws an
// InvalidCastError if `authored` is of another class.
std::unique_ptr<ModelAsset> MakeModel(const Engine::Class& itsClass, const ModelAsset* authored);
template <class T>
std::unique_ptr<T> MakeModel(const ModelAsset* authored = nullptr) {
  return std::unique_ptr<T>(static_cast<T*>(MakeModel(Engine::Class::Of<T>(), authored).release()));
}

// Turns a text into a number by which code can recognise it: "abc" always gives 6513249.
std::int64_t StringToLong(std::string_view input);

}  // namespace DataBinding
