#pragma once

#include <string>

#include "Orvane.Framework/Http/HttpProtocol.h"
#include "Orvane.Framework/Messages/Message.h"
#include "Orvane.Framework/Time/Timers.h"
#include "Orvane.Local.Network/Dns/DnsModel.h"
#include "Orvane.Local.Network/Errors/NetworkErrorsModel.h"
#include "Orvane.Local.Network/NetworkLogger.h"
#include "Orvane.Local.Network/SignIn/AuthorizationSelectorModel.h"
#include "Orvane.Local.Network/SignIn/TokenStorage.h"

namespace Network {

struct NetworkSettings {
  std::string QvUrl;  // of the account service, chosen at start-up
  bool TestEnvironment = false;
};

// What commands and the session's state machines work with.
struct NetworkContext {
  Framework::Timers& Timers;
  INetworkLogger& Logger;
  const NetworkSettings& Settings;
  DnsModel& Dns;
  NetworkErrorsModel& Errors;
  Framework::Http::HttpProtocol& Accounts;
  IDataStorage& TokenStorage;
  AuthorizationSelectorModel& AuthorizationSelector;
  ISocialServiceModel& SocialServices;
  Framework::MessageEncoder MessageEncoder = {};
};

}  // namespace Network
