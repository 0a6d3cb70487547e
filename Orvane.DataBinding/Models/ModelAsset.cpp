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

// Goes through the properties and commands of the model, which can be joined to widgets. Its other fields are
// constants, such as the duration of an animation.
void ModelAsset::ForMembers(Framework::FunctionRef<void(std::string_view, const MemberType&, void*)> call) {
  if (!_class) _class = &Engine::Class::Get(typeid(*this));  // MakeModel hasn't made this one

  // The fields are found by their distance from the start of the whole model, but `this` may point to a later part of
  // it. This cast returns the start.
  void* const wholeModel = dynamic_cast<void*>(this);
  for (const Framework::Field& field : _class->Fields()) {
    const MemberType* const type = MemberType::From(*field.Type);  // null unless it is a property or a command
    const bool isConstant = !type;
    if (!isConstant) call(field.Name, *type, field.In(wholeModel));
  }
}

// `authored` is a model that a JSON file describes, or null.
std::unique_ptr<ModelAsset> MakeModel(const Engine::Class& itsClass, const ModelAsset* authored) {
  if (authored && typeid(*authored) != itsClass.Type()) throw Framework::InvalidCastError();
  std::unique_ptr<ModelAsset> model = itsClass.Make<ModelAsset>();
  if (!model) throw Framework::ArgumentError(itsClass.FullName() + " is not a model that can be made.");

  // CopyFields leaves out properties and commands, so it copies only the constants.
  if (authored) itsClass.CopyFields(dynamic_cast<void*>(model.get()), dynamic_cast<const void*>(authored));
  if (model->Name().empty()) model->SetName(itsClass.Name());
  model->_class = &itsClass;
  return model;
}

// Turns the name of an asset into a number, which serves as its id: "abc" always gives 6513249. For this, reads the
// text's bytes as one large number with a sign, whose last byte is the highest. The remainder of its division by the
// largest std::int64_t fits into 64 bits.
std::int64_t StringToLong(std::string_view input) {
  if (input.empty()) throw Framework::ArgumentError("Input string cannot be null or empty");
  constexpr std::int64_t divisor = std::numeric_limits<std::int64_t>::max();

  // If the highest bit of the last byte is 1, the large number is negative. The loop then works with the positive
  // number: all bits are inverted here, and 1 is added in the end.
  const bool isNegative = static_cast<signed char>(input.back()) < 0;
  unsigned __int128 remainder = 0;
  for (std::size_t i = input.size(); i-- > 0;) {
    const auto byte = static_cast<std::uint8_t>(isNegative ? ~input[i] : input[i]);
    remainder = (remainder << 8 | byte) % divisor;
  }
  if (!isNegative) return static_cast<std::int64_t>(remainder);
  return -static_cast<std::int64_t>((remainder + 1) % divisor);
}

}  // namespace DataBinding
