#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Engine/Objects/Component.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Framework/Collections/OrderedMap.h"

namespace Engine {

// Shows a text in the player's language by the Text component of the same object. When the player chooses another
// language, the text changes. "Localize": "gift_title" shows the text that the tables have for the term "gift_title"
// (see Localization.h). Without a term, the Text stays as it is.
class Localize : public Component {
 public:
  const std::string& Term() const { return _term; }
  void SetTerm(std::string_view term);
  // Call this after the value of a placeholder in the text has changed.
  void Refresh();

  // Raised whenever a text was put into the Text component. A listener may still change it there.
  Signal<> Localized;

  void OnEnabled() override;
  void OnDisabled() override { _language = {}; }
  void OnAnimated() override { Refresh(); }
  static void DeclareFields(Framework::Fields<Localize> fields);

 private:
  std::string _term;
  Framework::Subscription _language;
};

// Has the values of placeholders, such as {[NAME]}, for all Localize components on its object and below it. If several
// objects above a label have a value for the same name, the nearest one counts.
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
