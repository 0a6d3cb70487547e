#pragma once

#include <string>
#include <vector>

#include "Engine/Animation/AnimationClip.h"

// Which clips a body plays when. Each layer is a state machine that begins in its first state:
//
//   { "AnimatorController": { "Layers": [{
//       "States": { "Move": { "Blend": "Speed", "Clips": [[0, "Idle"], [1, "Run"]] },
//                   "Attack": { "Clip": "Swing", "SpeedParameter": "Haste", "Behaviours": [{ "AttackEnds": {} }] },
//                   "Dead": "Fall" },
//       "Transitions": [["Move", "Attack", "Attack & Weapon == 2"],    // from, to, when, and seconds of fading
//                       ["Attack", "Move"],                            // without a condition: when the clip is over
//                       ["*", "Dead", "!Alive", 0.2]] }] } }           // from any other state
//
// Parameters need no declaring; one that was never set is 0. A variant of a controller may swap its clips by their
// names: { "template": "Zombie", "Overrides": { "Run": "Limp" } }.
namespace Engine {

class Animator;

struct AnimatorStateInfo {
  std::string_view Name;
  const AnimationClip* Clip = nullptr;  // of a blend, the one with more weight
  float NormalizedTime = 0;             // goes on past 1
  float Length = 0;                     // in seconds, at the state's speed
};

// Code that runs with a state. Each animator has copies of its own.
class StateBehaviour : public DataAsset {
 public:
  virtual void OnStateEnter(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
  // Every frame in which the state plays, fading in and out included; OnStateMove follows it.
  virtual void OnStateUpdate(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
  virtual void OnStateMove(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
  virtual void OnStateExit(Animator&, const AnimatorStateInfo&, int /*layer*/) {}
};

struct AnimatorController : DataAsset {
  struct BlendedClip {
    float At = 0;
    Ref<AnimationClip> Clip;

    static void DeclareFields(Framework::Fields<BlendedClip> fields);
  };
  struct State {
    Ref<AnimationClip> Clip;
    float Speed = 1;
    std::string SpeedParameter;  // multiplies the speed, once it has been set
    std::string Blend;           // the parameter that mixes the two nearest of the clips
    std::vector<BlendedClip> Clips;
    std::vector<Ref<StateBehaviour>> Behaviours;

    static void DeclareFields(Framework::Fields<State> fields);
  };
  struct Transition {
    std::string From, To;
    std::string When;  // terms joined by "&": a parameter, "!" and one, or one compared by <, >, == or != to a number
    float Duration = 0.1f;
    float ExitTime = -1;  // the share of the state that has to be over as well

    static void DeclareFields(Framework::Fields<Transition> fields);
  };
  struct Layer {
    std::string Name;
    float Weight = 1;
    Framework::OrderedMap<std::string, State> States;
    std::vector<Transition> Transitions;

    static void DeclareFields(Framework::Fields<Layer> fields);
  };
  struct Term {
    std::string Parameter;
    char Comparison = '!';  // '<', '>', '=' or '!'
    float Value = 0;
  };

  std::vector<Layer> Layers;
  Framework::OrderedMap<std::string, Ref<AnimationClip>> Overrides;

  const AnimationClip* Overridden(const Ref<AnimationClip>& clip) const;
  // Those of all states.
  std::vector<const AnimationClip*> Clips() const;
  const std::vector<Term>& TermsOf(std::size_t layer, std::size_t transition) const {
    return _terms[layer][transition];
  }

  void OnLoaded() override;
  static void DeclareFields(Framework::Fields<AnimatorController> fields);

 private:
  std::vector<std::vector<std::vector<Term>>> _terms;
};

}  // namespace Engine
