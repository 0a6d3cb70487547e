#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Network/Errors/NetworkError.h"
#include "Orvane.Local.Network/NetworkLogger.h"
#include "Orvane.Tools/Reactive/Trigger.h"

namespace Network {

// What is wrong with the session right now. Whatever retries adds an error for each failure, and removes those of its
// source once it succeeds.
class NetworkErrorsModel {
 public:
  explicit NetworkErrorsModel(INetworkLogger& logger) : _logger(logger) {}

  // Called with the text of a failure that the session can't mend.
  Tools::Trigger1<std::string> CriticalErrorReceived;

  // False for an error that is there already.
  bool Add(const NetworkError& error);
  bool Remove(NetworkSource source);

 private:
  INetworkLogger& _logger;
  std::vector<NetworkError> _errors;
};

}  // namespace Network
