#pragma once

#include "Zendrik.Scripts/Session/Sdks/SdkValues.h"

namespace Zendrik::Game {

// An outside service, which also gets some of the events that go to our own collector.
class IAnalyticsSdk {
 public:
  virtual ~IAnalyticsSdk() = default;

  // From now on, the service gets events, even if the player has refused consent. What they allow is in
  // AppClientInfo::GdprData.
  virtual void Initialize(const std::string& appKey, const std::string& userId, const std::string& appVersion) = 0;
  virtual void SetCurrentLevel(std::int32_t level) = 0;
  virtual void CustomEvent(const std::string& name, const SdkParameters& parameters) = 0;
  virtual void RealCurrencyPayment(const std::string& orderId, float price, const std::string& product,
                                   const std::string& currency) = 0;
};

}  // namespace Zendrik::Game
