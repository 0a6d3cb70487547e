#pragma once

#include <string>
#include <vector>

#include "Engine/Animation/AnimationClip.h"

// Says which animations a character plays, and when. A controller has one or more layers. Each layer is always in one
// state, which plays a clip. A transition leads to another state as soon as its condition is true. Layers begin in the
// state that is listed first:
//
//   { "AnimatorController": { "Layers": [{
//       "States": { "Move": { "Blend": "Speed", "Clips": [[0, "Idle"], [1, "Run"]] },
//                   "Attack": { "Clip": "Swing", "SpeedParameter": "Haste", "Behaviours": [{ "AttackEnds": {} }] },
//                   "Dead": "Fall" },
//       "Transitions": [["Move", "Attack", "Attack & Weapon == 2"],    // from, to, when, and how many seconds it takes
//                       ["Attack", "Move"],                            // without a condition: when the clip has ended
//                       ["*", "Dead", "!Alive", 0.2]] }] } }           // from any other state
//
// Conditions use parameters, which code sets by Animator::SetFloat and the like. A parameter that was never set is 0. A
// variant of a controller can replace clips by others: { "template": "Zombie", "Overrides": { "Run": "Limp" } }.
namespace Engine {

class Animator;

struct AnimatorStateInfo {
  std::string_view Name;
  const AnimationClip* Clip = nullptr;  // if the state mixes two clips, the one with more weight
  float NormalizedTime = 0;  // how often the clip has played: 0.5 is its middle, and 2 the end of its second round
  float Length = 0;          // how many seconds the clip takes, at the speed of the state
};

// The base of code that runs while an animator is in a state. Each animator has its own copy.
class StateBehaviour : public DataAsset {
 public:
  virtual void OnStateEnter(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
  // OnStateUpdate and then OnStateMove are called in every frame in which the state plays. During a transition, both
  // the old and the new state play.
  virtual void OnStateUpdate(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
  virtual void OnStateMove(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
  virtual void OnStateExit(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
};

struct AnimatorController : DataAsset {
  struct BlendedClip {
    float At = 0;  // for this value of the parameter, only this clip plays
    Ref<AnimationClip> Clip;

    static void DeclareFields(Framework::Fields<BlendedClip> fields);
  };
  struct State {
    Ref<AnimationClip> Clip;
    float Speed = 1;
    std::string SpeedParameter;  // the name of a parameter; if it was set, the speed is multiplied by its value
    // The name of a parameter. If a state has several Clips, the value of this parameter decides which of them plays.
    // Between the values of two clips, both play, and their movements are mixed.
    std::string Blend;
    std::vector<BlendedClip> Clips;  // ordered by At
    std::vector<Ref<StateBehaviour>> Behaviours;

    static void DeclareFields(Framework::Fields<State> fields);
  };
  struct Transition {
    std::string From, To;
    std::string When;       // the condition, such as "Attack & !Stunned & Weapon == 2"; also < > and !=
    float Duration = 0.1f;  // how many seconds the change takes, in which both states play
    float ExitTime = -1;    // how much of the clip must have played: 0.5 is half of it. Below 0, this doesn't matter

    static void DeclareFields(Framework::Fields<Transition> fields);
  };
  struct Layer {
    std::string Name;
    float Weight = 1;
    Framework::OrderedMap<std::string, State> States;
    std::vector<Transition> Transitions;

    static void DeclareFields(Framework::Fields<Layer> fields);
  };
  // A part of a condition, which compares a parameter with a number. "Attack" alone means that Attack isn't 0, and
  // "!Alive" means that Alive is 0.
  struct Term {
    std::string Parameter;
    char Comparison = '!';  // '<', '>', '=' (equal) or '!' (not equal)
    float Value = 0;
  };

  std::vector<Layer> Layers;
  Framework::OrderedMap<std::string, Ref<AnimationClip>> Overrides;  // by the name of the clip that each replaces

  // Returns the clip that is played instead of the given one, which may be the given one itself.
  const AnimationClip* Overridden(const Ref<AnimationClip>& clip) const;
  std::vector<const AnimationClip*> Clips() const;  // of all states, each once
  // The parts of the transition's condition, which must all be true.
  const std::vector<Term>& TermsOf(std::size_t layer, std::size_t transition) const {
    return _terms[layer][transition];
  }

  void OnLoaded() override;
  static void DeclareFields(Framework::Fields<AnimatorController> fields);

 private:
  std::vector<std::vector<std::vector<Term>>> _terms;  // by layer, then by transition
};

}  // namespace Engine
