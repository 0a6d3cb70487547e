#include "Zendrik.Scripts/Interface/Screens/ScreenRows.h"

#include <strings.h>

#include "Engine/Content/Assets.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ScreenRows> classes;

// Whatever the case, and with as much of the namespace as the row gives.
bool NamesClass(const ScreenRow& row, const std::string& fullName) {
  if (row.Class.size() > fullName.size()) return false;
  const std::size_t start = fullName.size() - row.Class.size();
  return (start == 0 || fullName[start - 1] == ':') && strcasecmp(fullName.c_str() + start, row.Class.c_str()) == 0;
}

}  // namespace

ScreenStorage::ScreenStorage() {
  Engine::Assets& assets = Engine::Assets::Current();
  for (const std::string& key : assets.FilesIn("Screens")) {
    const auto* const file = dynamic_cast<const ScreenRows*>(assets.LoadForGood(key));
    if (!file) {
      Engine::Logger::LogError(key + " lies in Content/Screens, but is no list of screens.");
      continue;
    }
    for (const ScreenRow& row : file->Rows) _rows.push_back(&row);
    for (const ScreenRow& row : file->Primary) _primary.push_back(&row);
  }
}

const ScreenRow* ScreenStorage::Find(const std::type_info& type, std::string_view templateName) const {
  const auto [known, isNew] = _byClass.try_emplace(type);
  if (isNew) {
    const std::string name = Framework::FullTypeName(type);
    for (const auto* rows : {&_primary, &_rows}) {
      for (const ScreenRow* row : *rows) {
        if (NamesClass(*row, name)) known->second.push_back(row);
      }
    }
  }
  for (const ScreenRow* row : known->second) {
    if (templateName.empty() || row->Template == templateName) return row;
  }
  return nullptr;
}

const ScreenRow& ScreenStorage::Get(const std::type_info& type) const {
  const ScreenRow* const row = Find(type);
  if (!row) throw Framework::KeyNotFoundError("Not found Data for " + Framework::FullTypeName(type));
  return *row;
}

}  // namespace Zendrik::Game
