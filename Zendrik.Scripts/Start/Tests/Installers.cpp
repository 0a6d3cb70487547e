/*
 * Compares the tables of the registered installers with the registered services and groups, in
 * both directions. A name in a table must belong to a service or a group, and a group must have a
 * row. A service needs either a row of its own or a group that covers a base class of it.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <set>
#include <string>

#include "Zendrik.Scripts/Session/Scopes/Installer.h"

namespace Zendrik::Game {
namespace {

using Engine::ServiceClass;
using Engine::ServiceGroup;
using Names = std::set<std::string, std::less<>>;

Names NamesInTables() {
  Names names;
  for (const BaseInstaller* installer : BaseInstaller::Registered()) {
    // Duplicates are looked for within one table only, so the same name may stand in the tables of
    // several installers.
    Names own;
    for (const Engine::ServiceRow& row : installer->Rows()) {
      EXPECT_TRUE(own.emplace(row.Name).second) << row.Name << " stands twice in one table";
    }
    names.merge(own);
  }
  return names;
}

// Also those of a scope that no other test opens.
TEST(Installers, NameNothingUnknown) {
  for (const std::string& name : NamesInTables()) {
    EXPECT_TRUE(ServiceClass::Find(name) || ServiceGroup::Find(name)) << "No service is called " << name;
  }
}

TEST(Installers, NameEveryService) {
  const Names named = NamesInTables();
  std::vector<const std::type_info*> covered;
  std::vector<std::string> unnamed;
  for (const ServiceGroup* group : ServiceGroup::Registered()) {
    if (!named.contains(group->Name)) unnamed.emplace_back(group->Name);
    if (group->Covers) covered.push_back(group->Covers);
  }
  for (const ServiceClass* service : ServiceClass::Registered()) {
    const auto covers = [&](const std::type_info* base) { return service->IsDerivedFrom(*base); };
    if (!named.contains(service->Name()) && std::ranges::none_of(covered, covers)) unnamed.push_back(service->Name());
  }
  EXPECT_THAT(unnamed, testing::IsEmpty()) << "No scope would build these: give each a row in Start/Installers";
}

}  // namespace
}  // namespace Zendrik::Game
