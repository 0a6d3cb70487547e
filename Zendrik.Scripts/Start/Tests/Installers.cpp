#include <gmock/gmock.h>

#include <algorithm>
#include <fstream>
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
    Names own;
    for (const Engine::ServiceRow& row : installer->Rows()) {
      EXPECT_TRUE(own.emplace(row.Name).second) << row.Name << " stands twice in one table";
    }
    names.merge(own);
  }
  return names;
}

// A scope passes over such names without a word, so that only this test finds one that is misspelt.
TEST(Installers, NameNothingUnknownButWhatIsNotBuiltYet) {
  constexpr const char* path = "Zendrik.Scripts/Start/Tests/NotBuiltYet.txt";
  std::ifstream file(path);
  ASSERT_TRUE(file);
  Names listed;
  for (std::string line; std::getline(file, line);) {
    if (!line.empty() && !line.starts_with('#')) listed.insert(line);
  }
  for (const std::string& name : NamesInTables()) {
    if (ServiceClass::Find(name) || ServiceGroup::Find(name)) continue;
    EXPECT_TRUE(listed.erase(name)) << "No service is called " << name;
  }
  EXPECT_THAT(listed, testing::IsEmpty()) << "These are built, or in no table: take their lines out of " << path;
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
