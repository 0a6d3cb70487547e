/*
 * Registers the classes of the start options, so that content can create them by name; the texts
 * below are the names that the JSON must use.
 */
#include "Zendrik.Scripts/Common/Settings/StartOptions.h"

#include "Engine/Classes/FieldTypes.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ConnectionInfo, StartOptions, StartOptionsContainer> classes;

}  // namespace

void StartOptionsContainer::DeclareFields(Framework::Fields<StartOptionsContainer> fields) {
  fields("Options", &StartOptionsContainer::Options);
  fields("SkipOptions", &StartOptionsContainer::SkipOptions);
  fields("CustomUserId", &StartOptionsContainer::CustomUserId);
}

}  // namespace Zendrik::Game
