#include "Orvane.DataBinding/Models/ModelAsset.h"

#include <limits>

#include "Orvane.Framework/Errors/Errors.h"

namespace DataBinding {

std::int64_t ModelAsset::Id() const {
  return StringToLong(Name());
}

void ModelAsset::ResetValues() {
  ForMembers([](std::string_view, const MemberType& type, void* member) { type.Reset(member); });
}

void ModelAsset::ForMembers(Framework::FunctionRef<void(std::string_view, const MemberType&, void*)> call) {
  if (!_class) _class = &Engine::Class::Get(typeid(*this));
  for (const Framework::Field& field : _class->Fields()) {
    if (const MemberType* type = MemberType::From(*field.Type)) {
      call(field.Name, *type, field.In(dynamic_cast<void*>(this)));
    }
  }
}

std::unique_ptr<ModelAsset> MakeModel(const Engine::Class& itsClass, const ModelAsset* authored) {
  if (authored && typeid(*authored) != itsClass.Type()) throw Framework::InvalidCastError();
  std::unique_ptr<ModelAsset> model = itsClass.Make<ModelAsset>();
  if (!model) throw Framework::ArgumentError(itsClass.FullName() + " is no model that can be made.");
  if (authored) itsClass.CopyFields(dynamic_cast<void*>(model.get()), dynamic_cast<const void*>(authored));
  if (model->Name().empty()) model->SetName(itsClass.Name());
  model->_class = &itsClass;
  return model;
}

std::int64_t StringToLong(std::string_view input) {
  if (input.empty()) throw Framework::ArgumentError("Input string cannot be null or empty");
  constexpr std::int64_t divisor = std::numeric_limits<std::int64_t>::max();
  const bool isNegative = static_cast<signed char>(input.back()) < 0;
  // The magnitude of a negative number is its complement plus one.
  unsigned __int128 rest = 0;
  for (std::size_t i = input.size(); i-- > 0;) {
    rest = (rest << 8 | static_cast<std::uint8_t>(isNegative ? ~input[i] : input[i])) % divisor;
  }
  return isNegative ? -static_cast<std::int64_t>((rest + 1) % divisor) : static_cast<std::int64_t>(rest);
}

}  // namespace DataBinding
