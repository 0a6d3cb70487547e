#include "Engine/Text/Localize.h"

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Interface/Text.h"

namespace Engine {
namespace {

const Register<Localize, LocalizationParamsManager> classes;

struct ParametersAbove : IParameterSource {
  const Object* Label = nullptr;

  std::optional<std::string> ParameterValue(std::string_view name) const override {
    for (const Object* object = Label; object; object = object->Parent()) {
      const auto* const holder = object->Find<LocalizationParamsManager>();
      if (auto value = holder ? holder->ParameterValue(name) : std::nullopt) return value;
    }
    return std::nullopt;
  }
};

}  // namespace

void Localize::DeclareFields(Framework::Fields<Localize> fields) {
  fields("Term", &Localize::_term);
}

void Localize::SetTerm(std::string_view term) {
  _term = term;
  Refresh();
}

void Localize::Refresh() {
  Text* const text = Owner().Find<Text>();
  if (_term.empty() || !text) return;
  ParametersAbove parameters;
  parameters.Label = &Owner();
  text->SetText(Localization::Translate(_term, parameters));
  Localized.Raise();
}

void Localize::OnEnabled() {
  _language = Localization::LanguageChanged().Listen(Framework::On<&Localize::Refresh>(this));
  Refresh();
}

void LocalizationParamsManager::DeclareFields(Framework::Fields<LocalizationParamsManager> fields) {
  fields("Parameters", &LocalizationParamsManager::_parameters);
}

void LocalizationParamsManager::SetParameterValue(std::string_view name, std::string_view value, bool refreshLabels) {
  _parameters.Set(std::string(name), std::string(value));
  if (refreshLabels) RefreshLabels();
}

std::optional<std::string> LocalizationParamsManager::ParameterValue(std::string_view name) const {
  const std::string* const value = _parameters.Find(std::string(name));
  return value ? std::optional(*value) : std::nullopt;
}

void LocalizationParamsManager::RefreshLabels() {
  for (Localize* label : Owner().FindAllInChildren<Localize>()) label->Refresh();
}

}  // namespace Engine
