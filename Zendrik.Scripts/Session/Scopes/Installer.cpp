/*
 * Installers add themselves to one shared list when they are constructed, and Find searches it by
 * tag.
 */
#include "Zendrik.Scripts/Session/Scopes/Installer.h"

#include <string_view>

namespace Zendrik::Game {
namespace {

// The list is filled before main begins, and only read afterwards.
std::vector<const BaseInstaller*>& Installers() {
  // Created on the first call, so it exists however early an installer is constructed.
  static std::vector<const BaseInstaller*> installers;
  return installers;
}

}  // namespace

BaseInstaller::BaseInstaller(Engine::ServiceKey tag, Table table) : _tag(tag), _table(std::move(table)) {
  Installers().push_back(this);
}

const BaseInstaller* BaseInstaller::Find(Engine::ServiceKey tag) {
  for (const BaseInstaller* installer : Installers()) {
    // Compares characters, not addresses. If two installers share a tag, the first constructed
    // wins.
    if (std::string_view(installer->_tag) == tag) return installer;
  }
  return nullptr;
}

const std::vector<const BaseInstaller*>& BaseInstaller::Registered() {
  return Installers();
}

}  // namespace Zendrik::Game
