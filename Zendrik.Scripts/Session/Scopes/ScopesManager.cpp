/*
 * Each model keeps what is needed to build its scope, so Load can close the old scope and create a
 * fresh one at any time.
 */
#include "Zendrik.Scripts/Session/Scopes/ScopesManager.h"

namespace Zendrik::Game {

const Services<ScopesManager> services;

Awaiter<> ScopeModel::Load() {
  Destroy();
  _scope = _parent->CreateChild(_name, _installer);
  co_await _scope->Resolve<ScopeInitializerBase>().Started();
}

void ScopeModel::Destroy() {
  if (_scope) _scope->Dispose();
}

ScopeModel& ScopesManager::CreateScopeModel(std::string_view name, Engine::Scope::Installer installer,
                                            Engine::Scope* parent) {
  ScopeModel model(parent ? *parent : _scope, name, std::move(installer));
  // A name that is already known gets the new model in place of the old one, and references from
  // Get then show the new one.
  return _models.insert_or_assign(std::string(name), std::move(model)).first->second;
}

ScopeModel& ScopesManager::Get(std::string_view name) {
  const auto found = _models.find(name);
  if (found == _models.end()) throw Framework::KeyNotFoundError("There is no scope called " + std::string(name) + ".");
  return found->second;
}

}  // namespace Zendrik::Game
