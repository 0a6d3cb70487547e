#pragma once

#include <memory>
#include <string>

#include "Orvane.Framework/Http/HttpProtocol.h"
#include "Orvane.Framework/Promises/Cancellation.h"
#include "Orvane.Local.Network/Dns/EngineDns.h"
#include "Orvane.Local.Network/Session/NetworkComponent.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Settings/DeviceQuality.h"
#include "Zendrik.Scripts/Session/Application/GameConfig.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"

namespace Zendrik::Game {

// What the steps at the start of the game (StartStep.h) load and create. Afterwards, the lobby owns the LoadContext.
// The members are destroyed from the last to the first, so each can use those above it.
struct LoadContext {
  void ProcessError(const ExceptionParameters& error) {
    Exceptions->Process(error);
    LoadStepsCancellationTokenSource.Cancel();
  }

  ExceptionsModel* Exceptions = nullptr;
  Framework::CancellationSource LoadStepsCancellationTokenSource;

  std::unique_ptr<DeviceQualitySettingModel> QualitySettingModel;
  std::unique_ptr<Framework::INow> RealNow;
  std::unique_ptr<Game::GameConfig> GameConfig;
  std::shared_ptr<const Shared::Metadata> Metadata;
  std::unique_ptr<Shared::UserClientData> User;  // has only defaults until the lobby has loaded the player

  std::unique_ptr<Network::IDns> Dns;
  std::unique_ptr<Framework::Http::IHttpTransport> HttpTransport;
  std::unique_ptr<Framework::Http::HttpProtocol> HttpProtocol;
  Network::HostFactory HostFactory;
  std::string AuthToken;  // the name under which the player's sign-in is stored
};

}  // namespace Zendrik::Game
