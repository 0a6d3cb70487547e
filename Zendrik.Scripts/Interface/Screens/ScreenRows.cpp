#include "Zendrik.Scripts/Interface/Screens/ScreenRows.h"

#include <strings.h>

#include "Engine/Content/Assets.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ScreenRows> classes;

// For the class "Zendrik::Game::GiftViewModel", the row may say "giftviewmodel".
bool NamesClass(const ScreenRow& row, const std::string& fullName) {
  if (row.Class.size() > fullName.size()) return false;
  const std::size_t start = fullName.size() - row.Class.size();
  const bool isStartOfWord = start == 0 || fullName[start - 1] == ':';
  return isStartOfWord && strcasecmp(fullName.c_str() + start, row.Class.c_str()) == 0;
}

}  // namespace

// Each row says which template belongs to the class of a screen.
ScreenStorage::ScreenStorage() {
  Engine::Assets& assets = Engine::Assets::Current();
  for (const std::string& key : assets.FilesIn("Screens")) {
    const auto* const file = dynamic_cast<const ScreenRows*>(assets.LoadForGood(key));
    if (!file) {
      Engine::Logger::LogError(key + " lies in Content/Screens, but is no list of screens.");
      continue;
    }
    for (const ScreenRow& row : file->Rows) _rows.push_back(&row);
    for (const ScreenRow& row : file->Primary) _primary.push_back(&row);  // screens that stay until the program ends
  }
}

const ScreenRow* ScreenStorage::Find(const std::type_info& type, std::string_view templateName) const {
  for (const ScreenRow* row : RowsOf(type)) {
    if (templateName.empty() || row->Template == templateName) return row;
  }
  return nullptr;
}

// Comparing the names of classes is slow, so this is done only once for each class.
const std::vector<const ScreenRow*>& ScreenStorage::RowsOf(const std::type_info& type) const {
  const auto [entry, isNew] = _byClass.try_emplace(type);
  std::vector<const ScreenRow*>& rowsOfClass = entry->second;
  if (!isNew) return rowsOfClass;

  const std::string name = Framework::FullTypeName(type);
  for (const auto* rows : {&_primary, &_rows}) {  // the screens that always exist, and all others
    for (const ScreenRow* row : *rows) {
      if (NamesClass(*row, name)) rowsOfClass.push_back(row);
    }
  }
  return rowsOfClass;
}

const ScreenRow& ScreenStorage::Get(const std::type_info& type) const {
  const ScreenRow* const row = Find(type);
  if (!row) throw Framework::KeyNotFoundError("Not found Data for " + Framework::FullTypeName(type));
  return *row;
}

}  // namespace Zendrik::Game
