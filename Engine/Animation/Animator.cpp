#include "Engine/Animation/Animator.h"

#include "Engine/Classes/Class.h"

namespace Engine {
namespace {

const Register<Animator> classes;

}  // namespace

bool Animator::GetBool(std::string_view name) const {
  const auto flag = _flags.find(name);
  return flag != _flags.end() && flag->second;
}

void Animator::SetBool(std::string_view name, bool value) {
  _flags.insert_or_assign(std::string(name), value);
}

}  // namespace Engine
