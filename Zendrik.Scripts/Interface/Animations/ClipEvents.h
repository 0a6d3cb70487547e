#pragma once

#include <map>
#include <vector>

#include "Engine/Classes/AuthoredEvent.h"
#include "Orvane.DataBinding/Models/Commands.h"

// At certain moments, animation clips can call code, for example when a hammer hits. The JSON files give each such
// moment a number, its EventIndex. Here, the clip calls Transmit after 0.2 s with the number 1, and this calls all
// functions that were passed to Subscribe with the number 1:
//
//   "ClipEventTransmitter": [1, 2]
//   "Events": [{ "Time": 0.2, "Method": "Transmit", "Asset": { "ClipEventSO": { "EventIndex": 1, "IntArg": 5 } } }]
namespace Zendrik::Game {

// EventIndex is the number of a moment in an animation clip. The other members are values that code may use.
struct ClipEventSO : Engine::DataAsset {
  int EventIndex = 0;
  int IntArg = 0;
  float FloatArg = 0;
  bool BoolArg = false;

  using Self = ClipEventSO;
  static constexpr Framework::Members<&Self::EventIndex, &Self::IntArg, &Self::FloatArg, &Self::BoolArg>
      DeclareFields{};
};
using ClipEventSOCommandAsset = DataBinding::CommandAsset<Engine::Ref<ClipEventSO>>;

// The JSON file lists the numbers (EventIndex) that this component knows. For any other number, Transmit and Subscribe
// throw a KeyNotFoundError.
class ClipEventTransmitter : public Engine::Component {
 public:
  void Transmit(ClipEventSO* clipEvent);
  [[nodiscard]] Framework::Subscription Subscribe(int eventIndex, Framework::Handler<ClipEventSO&> action);

  static void DeclareFields(Framework::Fields<ClipEventTransmitter> fields);
  static void DeclareMethods(Engine::Methods<ClipEventTransmitter> methods);

 private:
  Engine::Signal<ClipEventSO&>& EventAt(int index);

  std::vector<int> _indexes;
  Framework::OrderedMap<int, std::vector<Engine::AuthoredListener>> _listeners;  // for each index, the methods to call
  std::map<int, Engine::Signal<ClipEventSO&>> _transmitMap;
};

}  // namespace Zendrik::Game
