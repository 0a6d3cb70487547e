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
  std::string QvUrl;             // the address of the account service, which the code also calls "qv"
  bool TestEnvironment = false;  // signs every player in as a guest, without asking
};

// Everything that the session's commands and state machines need from outside.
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
