#pragma once

#include <map>
#include <vector>

#include "Engine/Classes/AuthoredEvent.h"
#include "Orvane.DataBinding/Models/Commands.h"

// At certain moments, animation clips can call code, for example when a hammer hits. A clip's event calls Transmit, and
// names the moment by an index. Code that has called Subscribe with this index is called then:
//
//   "ClipEventTransmitter": [1, 2]
//   "Events": [{ "Time": 0.2, "Method": "Transmit", "Asset": { "ClipEventSO": { "EventIndex": 1, "IntArg": 5 } } }]
namespace Zendrik::Game {

// A clip sends this to the code: the index of the moment, and values that the code may use.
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

// Passes the events of clips on to code. The JSON file lists the indices that this component knows. For any other
// index, Transmit and Subscribe throw a KeyNotFoundError.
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
