/*
 * Turns the text conditions of an animation controller into terms that can be compared quickly,
 * and answers which clips the controller plays. The DeclareFields methods name the members that
 * make up the data. After that data is in place, OnLoaded parses the conditions and fills
 * `_terms`, which TermsOf reads by the same indices as Layers and Transitions. So changing either
 * list later, without calling OnLoaded again, would pair transitions with the wrong terms.
 */
#include "Engine/Animation/AnimatorController.h"

#include <fmt/format.h>

#include <algorithm>
#include <sstream>

#include "Engine/Log/Log.h"

namespace Engine {
namespace {

const Register<AnimatorController, StateBehaviour> classes;

// Reads a part of a condition: "Attack", "!Alive" or "Weapon == 2".
std::optional<AnimatorController::Term> ParseTerm(const std::string& text) {
  // Words are split at white space, so a comparison needs a space on each side. A blank part has
  // no first word and is refused.
  std::istringstream words(text);
  AnimatorController::Term term;
  if (!(words >> term.Parameter)) return std::nullopt;

  std::string comparison;
  const bool hasComparison = static_cast<bool>(words >> comparison);
  if (hasComparison) {
    const bool isKnown = comparison == "<" || comparison == ">" || comparison == "==" || comparison == "!=";
    if (!isKnown || !(words >> term.Value)) return std::nullopt;
    term.Comparison = comparison[0];  // enough to tell them apart
  } else if (term.Parameter.starts_with('!')) {
    // "!Alive" means "Alive == 0". For "Alive" alone, nothing has to be set: a new Term means "!= 0".
    term.Parameter.erase(0, 1);
    term.Comparison = '=';
  }
  return term;
}

// Reads the condition of a transition, such as "Attack & Weapon == 2".
std::optional<std::vector<AnimatorController::Term>> ParseCondition(const std::string& text) {
  std::vector<AnimatorController::Term> terms;
  std::istringstream parts(text);
  // An empty text gives no parts, so the result is an empty list and not a failure: a transition
  // may have no condition. "A && B" fails, because the part between the two signs is empty.
  for (std::string part; std::getline(parts, part, '&');) {
    const std::optional<AnimatorController::Term> term = ParseTerm(part);
    if (!term) return std::nullopt;
    terms.push_back(*term);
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
  // The order matches the short form in the header: ["*", "Dead", "!Alive", 0.2] lists From, To,
  // When and Duration.
  Framework::Members<&Self::From, &Self::To, &Self::When, &Self::Duration, &Self::ExitTime>()(fields);
}

void AnimatorController::Layer::DeclareFields(Framework::Fields<Layer> fields) {
  Framework::Members<&Layer::Name, &Layer::Weight, &Layer::States, &Layer::Transitions>()(fields);
}

void AnimatorController::DeclareFields(Framework::Fields<AnimatorController> fields) {
  Framework::Members<&AnimatorController::Layers, &AnimatorController::Overrides>()(fields);
}

// A transition with a mistake in it is logged and removed.
void AnimatorController::OnLoaded() {
  _terms.clear();
  for (Layer& layer : Layers) {
    auto& terms = _terms.emplace_back();
    std::erase_if(layer.Transitions, [&](const Transition& transition) {
      const auto condition = ParseCondition(transition.When);
      const bool isFromKnown = transition.From == "*" || layer.States.Find(transition.From);
      if (condition && isFromKnown && layer.States.Find(transition.To)) {
        // Terms are added only for transitions that stay, in their order. If the second of three
        // is removed, the third becomes index 1 in both lists.
        terms.push_back(*condition);
        return false;
      }
      Log::Error(
          fmt::format("{}: the transition from \"{}\" to \"{}\" names an unknown state or has a wrong condition.",
                      Name(), transition.From, transition.To));
      return true;
    });
  }
}

const AnimationClip* AnimatorController::Overridden(const Ref<AnimationClip>& clip) const {
  if (!clip || Overrides.Count() == 0) return clip.Get();
  const Ref<AnimationClip>* const other = Overrides.Find(clip->Name());
  return other ? other->Get() : clip.Get();
}

std::vector<const AnimationClip*> AnimatorController::Clips() const {
  std::vector<const AnimationClip*> clips;
  const auto add = [&](const Ref<AnimationClip>& authored) {
    const AnimationClip* const clip = Overridden(authored);  // the clip that replaces it, if there is one
    // Compared after the replacement, so if "Run" is overridden by "Limp" and another state plays
    // "Limp" itself, it's listed once.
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
