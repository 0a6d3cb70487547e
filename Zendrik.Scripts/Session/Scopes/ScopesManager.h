#pragma once

#include <map>
#include <string>
#include <string_view>

#include "Zendrik.Scripts/Session/Scopes/Installer.h"

// A scope is a set of services that exist together. Some scopes exist only during a part of a session, such as the one
// for a duel with another survivor. This class opens and closes them:
//
//   scopes.CreateScopeModel<PvpInstaller>(ScopeNames::Pvp, &pathScope);
//   co_await scopes.Get(ScopeNames::Pvp).Load();
namespace Zendrik::Game {

struct ScopeNames {
  static constexpr std::string_view Path = "Path";
  static constexpr std::string_view Builder = "Builder";
  static constexpr std::string_view Equip = "Equip";
  static constexpr std::string_view Raid = "Raid";
  static constexpr std::string_view GlobalMap = "GlobalMap";
  static constexpr std::string_view CharacterCustomization = "CharacterCustomization";
  static constexpr std::string_view Inventory = "Inventory";
  static constexpr std::string_view CompletedBuilder = "CompletedBuilder";
  static constexpr std::string_view FixingBuilder = "FixingBuilder";
  static constexpr std::string_view Pvp = "Pvp";
  static constexpr std::string_view Heist = "Heist";
};

// A scope that can be opened and closed any number of times.
class ScopeModel {
 public:
  ScopeModel(Engine::Scope& parent, std::string_view name, Engine::Scope::Installer installer)
      : _parent(parent), _name(name), _installer(std::move(installer)) {}

  Engine::Scope* LifetimeScope() const { return _scope.Get(); }

  // Opens the scope anew, and waits until its loaders and starters have ended. If one of them throws an error, Load
  // never completes. If the scope is closed meanwhile, Load throws a CancelledError.
  Awaiter<> Load();
  // Closes the scope.
  void Destroy();

 private:
  Engine::Ref<Engine::Scope> _parent;
  std::string _name;
  Engine::Scope::Installer _installer;
  Engine::Ref<Engine::Scope> _scope;
};

class ScopesManager {
 public:
  explicit ScopesManager(Engine::Scope& scope) : _scope(scope) {}

  // The scope is opened later, by Load. Without a `parent`, it is opened below the session.
  template <class TInstaller>
  ScopeModel& CreateScopeModel(std::string_view name, Engine::Scope* parent = nullptr) {
    return CreateScopeModel(name, Install<TInstaller>, parent);
  }
  ScopeModel& CreateScopeModel(std::string_view name, Engine::Scope::Installer installer,
                               Engine::Scope* parent = nullptr);
  // Throws a KeyNotFoundError if there is no such scope.
  ScopeModel& Get(std::string_view name);

 private:
  Engine::Scope& _scope;
  std::map<std::string, ScopeModel, std::less<>> _models;
};

}  // namespace Zendrik::Game
