/*
 * Registers classes of start options with the engine, and declares their fields, each under the
 * name by which the engine knows it.
 */
#include "Zendrik.Scripts/Settings/StartOptions.h"

#include "Engine/Classes/FieldTypes.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ConnectionInfo, StartOptions, StartOptionsContainer> classes;

}  // namespace

void ConnectionInfo::DeclareFields(Framework::Fields<ConnectionInfo> fields) {
  // The name is a separate string, so renaming the member doesn't change it.
  fields("Address", &ConnectionInfo::Address);
  fields("Port", &ConnectionInfo::Port);
  fields("IsOffline", &ConnectionInfo::IsOffline);
}

void StartOptions::DeclareFields(Framework::Fields<StartOptions> fields) {
  fields("ConnectionInfo", &StartOptions::ConnectionInfo);
  fields("AfkReloadTimeoutSeconds", &StartOptions::AfkReloadTimeoutSeconds);
  fields("RenderingDebuggerEnabled", &StartOptions::RenderingDebuggerEnabled);
}

void SkipOptions::DeclareFields(Framework::Fields<SkipOptions> fields) {
  fields("SkipTutorial", &SkipOptions::SkipTutorial);
}

// BootstrapController passes this container to StaticOptions before it begins the start steps,
// because some of them are skipped depending on StaticOptions.
void StartOptionsContainer::DeclareFields(Framework::Fields<StartOptionsContainer> fields) {
  fields("Options", &StartOptionsContainer::Options);
  fields("SkipOptions", &StartOptionsContainer::SkipOptions);
  fields("CustomUserId", &StartOptionsContainer::CustomUserId);
}

}  // namespace Zendrik::Game
