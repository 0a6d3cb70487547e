#pragma once

#include <map>
#include <vector>

#include "Engine/Classes/AuthoredEvent.h"
#include "Orvane.DataBinding/Models/Commands.h"

// Clips tell code of their moments by number:
//
//   "ClipEventTransmitter": [1, 2]
//   "Events": [{ "Time": 0.2, "Method": "Transmit", "Asset": { "ClipEventSO": { "EventIndex": 1, "IntArg": 5 } } }]
namespace Zendrik::Game {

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

// Its operations throw for an index that content doesn't list.
class ClipEventTransmitter : public Engine::Component {
 public:
  void Transmit(ClipEventSO* clipEvent);
  [[nodiscard]] Framework::Subscription Subscribe(int eventIndex, Framework::Handler<ClipEventSO&> action);

  static void DeclareFields(Framework::Fields<ClipEventTransmitter> fields);
  static void DeclareMethods(Engine::Methods<ClipEventTransmitter> methods);

 private:
  Engine::Signal<ClipEventSO&>& EventAt(int index);

  std::vector<int> _indexes;
  Framework::OrderedMap<int, std::vector<Engine::AuthoredListener>> _listeners;  // that content adds
  std::map<int, Engine::Signal<ClipEventSO&>> _transmitMap;
};

}  // namespace Zendrik::Game
