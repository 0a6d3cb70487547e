#include "Zendrik.Scripts/Features/Board/Fights/DefeatMessage.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Interface/Widgets/BannerTurn.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {
namespace {

const Services<DefeatMessageViewModel> services;

// Also while the message waits for its turn, so that what makes room for it doesn't come back in between.
class Telling {
 public:
  explicit Telling(ClientData& client) : _client(client) { client.IsToldOfDefeat = true; }
  Telling(const Telling&) = delete;
  ~Telling() { _client.IsToldOfDefeat = false; }

 private:
  ClientData& _client;
};

}  // namespace

void DefeatMessageViewModel::Say() {
  if (IsShowed()) return;
  _run.ClearBindings();
  _run.StartTask(Run());
}

Awaiter<> DefeatMessageViewModel::Run() {
  const Telling telling(_client);
  const BannerTurn turn;
  co_await turn.Comes();
  if (!co_await CreateInstanceIfRequiredAsync()) co_return;
  Show();
  co_await Engine::Seconds(AnimationExtension::PlayFromStart(*Model().AnimationComponent.Value()));
  Hide();
}

}  // namespace Zendrik::Game
