#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Network/Errors/NetworkError.h"
#include "Orvane.Local.Network/NetworkLogger.h"
#include "Orvane.Tools/Reactive/Trigger.h"

namespace Network {

// The errors that the session has right now. Code that tries something again and again, such as connecting, adds an
// error when this fails. Once it succeeds, it removes the errors of this part of the session, except for ErrorPacket.
class NetworkErrorsModel {
 public:
  explicit NetworkErrorsModel(INetworkLogger& logger) : _logger(logger) {}

  // Called with a text if the session can't go on by itself. The game then has to be loaded again.
  Tools::Trigger1<std::string> CriticalErrorReceived;

  // Returns false if the list already contains the same error.
  bool Add(const NetworkError& error);
  // Returns whether it has removed any errors of this part of the session.
  bool Remove(NetworkSource source);

 private:
  INetworkLogger& _logger;
  std::vector<NetworkError> _errors;
};

}  // namespace Network
