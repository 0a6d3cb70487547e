#pragma once

#include <string>

#include "Orvane.Framework/Messages/Message.h"
#include "Orvane.Framework/Time/Timers.h"
#include "Orvane.Local.Network/Dns/DnsModel.h"
#include "Orvane.Local.Network/Errors/NetworkErrorsModel.h"
#include "Orvane.Local.Network/NetworkLogger.h"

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
  Framework::MessageEncoder MessageEncoder = {};
};

}  // namespace Network
