#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "Engine/Content/DataAsset.h"
#include "Orvane.DataBinding/Binding/MemberTypes.h"
#include "Orvane.DataBinding/Models/Commands.h"
#include "Orvane.DataBinding/Models/Properties.h"

// The data of one bound view, declared once:
//
//   struct GiftModel : ModelAsset {
//     BooleanReactivePropertyAsset IsActive, CanClaim;
//     StringReactivePropertyAsset Amount;
//     VoidCommandAsset Claim;
//     float Delay = 0.5f;  // a constant: content may give another, {"GiftModel": {"Delay": 1}}, once it is registered
//
//     using Self = GiftModel;
//     static constexpr Members<&Self::IsActive, &Self::CanClaim, &Self::Amount, &Self::Claim, &Self::Delay>
//         DeclareFields;
//   };
//
// Each view model has one of its own, from MakeModel. UIBindingBrain.h says how the members find their widgets.
namespace DataBinding {

using Framework::Members;
using Framework::MembersAfter;

class ModelAsset : public Engine::DataAsset {
 public:
  // Of the sounds with which its view is shown and hidden.
  std::string AudioContainerKey;

  // Made from the name, which is that of the class unless the model was authored with one.
  std::int64_t Id() const;
  // Every property is as it was at first; listeners stay, and are not told.
  void ResetValues();

  // The properties and commands, in order.
  void ForMembers(Framework::FunctionRef<void(std::string_view name, const MemberType& type, void* member)> call);

 private:
  friend std::unique_ptr<ModelAsset> MakeModel(const Engine::Class& itsClass, const ModelAsset* authored);

  const Engine::Class* _class = nullptr;
};

// With the constants of the authored one, where there is one; throws InvalidCastError when that is of another class.
std::unique_ptr<ModelAsset> MakeModel(const Engine::Class& itsClass, const ModelAsset* authored);
template <class T>
std::unique_ptr<T> MakeModel(const ModelAsset* authored = nullptr) {
  return std::unique_ptr<T>(static_cast<T*>(MakeModel(Engine::Class::Of<T>(), authored).release()));
}

// The bytes of the text as one signed number, lowest first, modulo 2^63 - 1. Throws for an empty text.
std::int64_t StringToLong(std::string_view input);

}  // namespace DataBinding
