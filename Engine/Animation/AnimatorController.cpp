#include "Engine/Animation/AnimatorController.h"

#include <fmt/format.h>

#include <algorithm>
#include <sstream>

#include "Engine/Log/Log.h"

namespace Engine {
namespace {

const Register<AnimatorController, StateBehaviour> classes;

std::optional<std::vector<AnimatorController::Term>> ParseCondition(const std::string& text) {
  std::vector<AnimatorController::Term> terms;
  std::istringstream all(text);
  for (std::string part; std::getline(all, part, '&');) {
    std::istringstream words(part);
    AnimatorController::Term& term = terms.emplace_back();
    if (!(words >> term.Parameter)) return std::nullopt;
    if (std::string comparison; words >> comparison) {
      const bool isKnown = comparison == "<" || comparison == ">" || comparison == "==" || comparison == "!=";
      if (!isKnown || !(words >> term.Value)) return std::nullopt;
      term.Comparison = comparison[0];
    } else if (term.Parameter.starts_with('!')) {
      term.Parameter.erase(0, 1);
      term.Comparison = '=';
    }
  }
  return terms;
}

}  // namespace

void AnimatorController::BlendedClip::DeclareFields(Framework::Fields<BlendedClip> fields) {
  Framework::Members<&BlendedClip::At, &BlendedClip::Clip>()(fields);
}

void AnimatorController::State::DeclareFields(Framework::Fields<State> fields) {
  Framework::Members<&State::Clip, &State::Speed, &State::SpeedParameter, &State::Blend, &State::Clips,
                     &State::Behaviours>()(fields);
}

void AnimatorController::Transition::DeclareFields(Framework::Fields<Transition> fields) {
  using Self = Transition;
  Framework::Members<&Self::From, &Self::To, &Self::When, &Self::Duration, &Self::ExitTime>()(fields);
}

void AnimatorController::Layer::DeclareFields(Framework::Fields<Layer> fields) {
  Framework::Members<&Layer::Name, &Layer::Weight, &Layer::States, &Layer::Transitions>()(fields);
}

void AnimatorController::DeclareFields(Framework::Fields<AnimatorController> fields) {
  Framework::Members<&AnimatorController::Layers, &AnimatorController::Overrides>()(fields);
}

void AnimatorController::OnLoaded() {
  _terms.clear();
  for (Layer& layer : Layers) {
    auto& terms = _terms.emplace_back();
    std::erase_if(layer.Transitions, [&](const Transition& transition) {
      const auto parsed = ParseCondition(transition.When);
      if (parsed && layer.States.Find(transition.To) &&
          (transition.From == "*" || layer.States.Find(transition.From))) {
        terms.push_back(*parsed);
        return false;
      }
      Log::Error(fmt::format("In {}, the transition from \"{}\" to \"{}\" names no state or has no sound condition.",
                             Name(), transition.From, transition.To));
      return true;
    });
  }
}

const AnimationClip* AnimatorController::Overridden(const Ref<AnimationClip>& clip) const {
  const Ref<AnimationClip>* const other = clip && Overrides.Count() ? Overrides.Find(clip->Name()) : nullptr;
  return (other ? *other : clip).Get();
}

std::vector<const AnimationClip*> AnimatorController::Clips() const {
  std::vector<const AnimationClip*> clips;
  const auto add = [&](const Ref<AnimationClip>& authored) {
    const AnimationClip* const clip = Overridden(authored);
    if (clip && std::ranges::find(clips, clip) == clips.end()) clips.push_back(clip);
  };
  for (const Layer& layer : Layers) {
    for (const auto& [name, state] : layer.States) {
      add(state.Clip);
      for (const BlendedClip& blended : state.Clips) add(blended.Clip);
    }
  }
  return clips;
}

}  // namespace Engine
