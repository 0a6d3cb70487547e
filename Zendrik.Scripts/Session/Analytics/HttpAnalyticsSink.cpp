#include "Engine/Scopes/Scope.h"
#include "Orvane.Framework/Analytics/Analytics.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Application/GameConfig.h"
#include "Zendrik.Scripts/Session/Network/HttpRequestModel.h"

namespace Zendrik::Game {
namespace {

// If the build settings name no collector, nothing is sent.
class HttpAnalyticsSink final : public Framework::ISink {
 public:
  HttpAnalyticsSink(HttpRequestModel& model, const GameConfig& config) : _model(model), _url(config.AnalyticUrl) {}

  void Write(std::string line) override {
    if (!_url.empty()) Framework::Forget(_model.SendPost(_url, std::move(line)));
  }

 private:
  HttpRequestModel& _model;
  const std::string _url;
};

// Analytics makes a row of text from each event, and HttpAnalyticsSink sends this row.
const Engine::ServiceGroup analyticsSender("Analytics", [](Engine::ScopeBuilder& builder) {
  builder.Add<HttpAnalyticsSink>();
  builder.AddFactory<Framework::Analytics>([](Engine::Scope& scope) {
    const auto& info = scope.Resolve<AppClientInfo>();
    return std::make_unique<Framework::Analytics>(
        Framework::AppInfo{.Name = "zendrik-client", .Version = info.Version, .Environment = info.PlatformId()},
        scope.Resolve<Framework::ISink>(), scope.Resolve<Framework::INow>());
  });
});

}  // namespace
}  // namespace Zendrik::Game
