#pragma once

#include <vector>

#include "Zendrik.Scripts/Session/Scopes/ScopeInitializer.h"

// An installer is the table of services that a scope consists of. All tables stand in Start/Installers. Whoever opens a
// scope finds its table by the scope's tag (see ScopeHooks.h), which is ChatInstaller here:
//
//   const Installer<ChatInstaller> chatInstaller({{"ChatModel"}, {"ChatHistory", Itself}});
//   lobby.CreateChild("Chat", Install<ChatInstaller>);
namespace Zendrik::Game {

class BaseInstaller {
 public:
  using Table = std::vector<Engine::ServiceRow>;

  BaseInstaller(const BaseInstaller&) = delete;
  BaseInstaller& operator=(const BaseInstaller&) = delete;

  // Returns null if there is no table for the scope with this tag.
  static const BaseInstaller* Find(Engine::ServiceKey tag);
  static const std::vector<const BaseInstaller*>& Registered();

  const Table& Rows() const { return _table; }
  virtual void Install(Engine::ScopeBuilder& builder) const { builder.Add(_table); }

 protected:
  BaseInstaller(Engine::ServiceKey tag, Table table);
  ~BaseInstaller() = default;

 private:
  Engine::ServiceKey _tag;
  Table _table;
};

template <class TScope>
class Installer : public BaseInstaller {
 public:
  explicit Installer(Table table) : BaseInstaller(Engine::KeyOf<TScope>(), std::move(table)) {}
};

// The ScopeInitializer calls the scope's other services, for example in each frame.
template <class TScope>
void Install(Engine::ScopeBuilder& builder) {
  builder.Add<ScopeInitializer<TScope>>();
  if (const BaseInstaller* installer = BaseInstaller::Find(Engine::KeyOf<TScope>())) installer->Install(builder);
}

}  // namespace Zendrik::Game
