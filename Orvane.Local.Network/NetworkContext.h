#pragma once

#include "Orvane.Local.Network/Errors/NetworkErrorsModel.h"
#include "Orvane.Local.Network/NetworkLogger.h"

namespace Network {

// What commands and the session's state machines work with.
struct NetworkContext {
  INetworkLogger& Logger;
  NetworkErrorsModel& Errors;
};

}  // namespace Network
