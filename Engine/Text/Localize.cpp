#include "Engine/Text/Localize.h"

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Interface/Text.h"

namespace Engine {
namespace {

const Register<Localize, LocalizationParamsManager> classes;

class LabelParameters : public IParameterSource {
 public:
  explicit LabelParameters(const Object& label) : _label(label) {}

  // The value may be on the label's own object, or on an object above it, such as the window that the label is in.
  std::optional<std::string> ParameterValue(std::string_view name) const override {
    for (const Object* object = &_label; object; object = object->Parent()) {
      const auto* const parameters = object->Find<LocalizationParamsManager>();
      if (!parameters) continue;
      if (std::optional<std::string> value = parameters->ParameterValue(name)) return value;
    }
    return std::nullopt;
  }

 private:
  const Object& _label;
};

}  // namespace

void Localize::DeclareFields(Framework::Fields<Localize> fields) {
  fields("Term", &Localize::_term);
}

void Localize::SetTerm(std::string_view term) {
  _term = term;
  Refresh();
}

// Placeholders such as {[NAME]} get the values that this object or the nearest one above it has for them.
void Localize::Refresh() {
  Text* const text = Owner().Find<Text>();
  if (_term.empty() || !text) return;
  text->SetText(Localization::Translate(_term, LabelParameters(Owner())));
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
