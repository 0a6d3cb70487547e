#pragma once

#include <map>
#include <string>
#include <string_view>

#include "Zendrik.Scripts/Session/Scopes/Installer.h"

// The scopes that open and close while a session runs:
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

// A child scope that can be opened again and again.
class ScopeModel {
 public:
  ScopeModel(Engine::Scope& parent, std::string_view name, Engine::Scope::Installer installer)
      : _parent(parent), _name(name), _installer(std::move(installer)) {}

  // Null while it is closed.
  Engine::Scope* LifetimeScope() const { return _scope.Get(); }

  // Opens the scope, anew if it is open, and waits for its loaders and starters. After an error of theirs it goes on
  // waiting; it ends cancelled when the scope is disposed first.
  Awaiter<> Load();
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

  // Below the manager's own scope unless another is given. It replaces a model of that name, whose scope stays as it
  // is.
  template <class TInstaller>
  ScopeModel& CreateScopeModel(std::string_view name, Engine::Scope* parent = nullptr) {
    return CreateScopeModel(name, Install<TInstaller>, parent);
  }
  ScopeModel& CreateScopeModel(std::string_view name, Engine::Scope::Installer installer,
                               Engine::Scope* parent = nullptr);
  // Throws for a name without a model.
  ScopeModel& Get(std::string_view name);

 private:
  Engine::Scope& _scope;
  std::map<std::string, ScopeModel, std::less<>> _models;
};

}  // namespace Zendrik::Game
