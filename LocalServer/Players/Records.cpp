#include "LocalServer/Players/Records.h"

#include <fmt/format.h>

#include "Engine/Log/Log.h"
#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonText.h"

namespace LocalServer {

// From now on, RollBack returns to the records as they are now.
bool Records::Commit() {
  if (!_mayHaveChanged) return false;
  _mayHaveChanged = false;

  // `_texts` holds all records as JSON texts. `_open` holds the records that features are using, as objects.
  for (auto& [name, open] : _open) {
    if (open.MayHaveChanged) _texts[std::string(name)] = Framework::WriteJson(*open.Type, open.Value.get());
    open.MayHaveChanged = false;
  }
  if (_texts == _committed) return false;
  _committed = _texts;
  return true;
}

void Records::RollBack() {
  if (_mayHaveChanged) Load(_committed);
}

void Records::Clear() {
  _open.clear();
  _texts.clear();
  _mayHaveChanged = true;
}

void Records::Load(Texts texts) {
  _open.clear();
  _texts = texts;
  _committed = std::move(texts);
  _mayHaveChanged = false;
}

// Fills the new object in `open` from the record's JSON text. Without a text, the object keeps its default values.
bool Records::TryRead(std::string_view name, const Open& open) const {
  const auto text = _texts.find(name);
  try {
    return text == _texts.end() || Framework::ReadJson(text->second, *open.Type, open.Value.get());
  } catch (const Framework::FormatError& error) {
    Engine::Log::Error(fmt::format("The record \"{}\" no longer fits and begins anew: {}", name, error.what()));
    return false;
  }
}

}  // namespace LocalServer
