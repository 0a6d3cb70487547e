#pragma once

#include <string>

#include "Engine/Content/DataAsset.h"
#include "Engine/Objects/Component.h"

// Options for the start of the client, which the JSON file of the first scene sets. Most of them are copied to
// StaticOptions, where the code reads them.
namespace Zendrik::Game {

class ConnectionInfo : public Engine::DataAsset {
 public:
  std::string Address;
  int Port = 0;
  bool IsOffline = false;

  using Self = ConnectionInfo;
  static constexpr Framework::Members<&Self::Address, &Self::Port, &Self::IsOffline> DeclareFields;
};

class StartOptions : public Engine::DataAsset {
 public:
  Engine::Ref<Game::ConnectionInfo> ConnectionInfo;
  int AfkReloadTimeoutSeconds = 60;
  bool RenderingDebuggerEnabled = false;

  using Self = StartOptions;
  static constexpr Framework::Members<&Self::ConnectionInfo, &Self::AfkReloadTimeoutSeconds,
                                      &Self::RenderingDebuggerEnabled>
      DeclareFields;
};

struct SkipOptions {
  bool SkipTutorial = false;

  static constexpr Framework::Members<&SkipOptions::SkipTutorial> DeclareFields;
};

class StartOptionsContainer : public Engine::Component {
 public:
  Engine::Ref<StartOptions> Options;
  Game::SkipOptions SkipOptions;
  std::string CustomUserId = "0";

  static void DeclareFields(Framework::Fields<StartOptionsContainer> fields);
};

}  // namespace Zendrik::Game
