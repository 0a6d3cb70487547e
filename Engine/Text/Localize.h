#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Engine/Objects/Component.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Framework/Collections/OrderedMap.h"

namespace Engine {

// Keeps the Text of its object at the translation of a term: "Localize": "gift_title". Without a term it leaves the
// text alone.
class Localize : public Component {
 public:
  const std::string& Term() const { return _term; }
  void SetTerm(std::string_view term);
  // Translates anew, with the parameters as they are now.
  void Refresh();

  // After each translation, which the listener may edit in the Text.
  Signal<> Localized;

  void OnEnabled() override;
  void OnDisabled() override { _language = {}; }
  void OnAnimated() override { Refresh(); }
  static void DeclareFields(Framework::Fields<Localize> fields);

 private:
  std::string _term;
  Framework::Subscription _language;
};

// The parameters for the labels on its object and below it; the nearest holder that has a name answers.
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
