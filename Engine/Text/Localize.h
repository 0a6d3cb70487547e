#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Engine/Objects/Component.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Framework/Collections/OrderedMap.h"

namespace Engine {

// Shows a text in the player's language, and changes it when the player chooses another language. The text is shown by
// the Text component of the same object. Content names it by its key in the tables, which is called its term:
// "Localize": "gift_title". Without a term, the Text stays as it is.
class Localize : public Component {
 public:
  const std::string& Term() const { return _term; }
  void SetTerm(std::string_view term);
  // Translates the term again. Call this after a parameter in its text has changed.
  void Refresh();

  // Raised after each translation. A listener may still change what the Text shows.
  Signal<> Localized;

  void OnEnabled() override;
  void OnDisabled() override { _language = {}; }
  void OnAnimated() override { Refresh(); }
  static void DeclareFields(Framework::Fields<Localize> fields);

 private:
  std::string _term;
  Framework::Subscription _language;
};

// Holds the parameters for all Localize components on its object and below it. If several objects above a label have a
// value for the same name, the nearest one counts.
class LocalizationParamsManager : public Component, public IParameterSource {
 public:
  void SetParameterValue(std::string_view name, std::string_view value, bool refreshLabels = true);
  std::optional<std::string> ParameterValue(std::string_view name) const override;
  void RefreshLabels();

  static void DeclareFields(Framework::Fields<LocalizationParamsManager> fields);

 private:
  Framework::OrderedMap<std::string, std::string> _parameters;
};

}  // namespace Engine
