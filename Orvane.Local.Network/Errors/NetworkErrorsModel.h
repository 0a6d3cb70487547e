#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Network/Errors/NetworkError.h"
#include "Orvane.Local.Network/NetworkLogger.h"
#include "Orvane.Tools/Reactive/Trigger.h"

namespace Network {

// The errors that the session has right now. Code that tries something again and again, such as connecting, adds an
// error when this fails. Once it succeeds, it removes all errors of this part of the session.
class NetworkErrorsModel {
 public:
  explicit NetworkErrorsModel(INetworkLogger& logger) : _logger(logger) {}

  // Called with a text if the session can't go on by itself. The game then has to be loaded again.
  Tools::Trigger1<std::string> CriticalErrorReceived;

  // Returns false if the list already contains the same error.
  bool Add(const NetworkError& error);
  // Returns whether this part of the session had any errors.
  bool Remove(NetworkSource source);

 private:
  INetworkLogger& _logger;
  std::vector<NetworkError> _errors;
};

}  // namespace Network
