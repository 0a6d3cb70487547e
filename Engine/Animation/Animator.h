#pragma once

#include <map>
#include <string>
#include <string_view>

#include "Engine/Animation/Animation.h"

namespace Engine {

// Holds what the movements of an object go by: the parameters that code sets, and what each layer plays.
class Animator : public Component {
 public:
  struct State {
    Ref<AnimationClip> Clip;
    float NormalizedTime = 0;  // goes on past 1 while the clip repeats
  };
  std::vector<State> Layers;  // what each of them plays

  // False until it is set.
  bool GetBool(std::string_view name) const;
  void SetBool(std::string_view name, bool value);
  // Set until a change of state has used it.
  void SetTrigger(std::string_view name) { SetBool(name, true); }

 private:
  std::map<std::string, bool, std::less<>> _flags;
};

}  // namespace Engine
