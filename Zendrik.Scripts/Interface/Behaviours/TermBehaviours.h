#pragma once

#include <string>

#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Binding/Behaviours.h"

namespace Zendrik::Game {

// Returns the component that stores what replaces the parameters in the label's text, such as {[NUM]}.
Engine::LocalizationParamsManager& ParametersOf(Engine::Localize& label);

// The base of behaviours that put a value of the model into a translated text. If the text with the key gift_count is
// "{[NUM]} gifts", this label shows "3 gifts" while the member Amount is "3":
//
//   "Localize": "gift_count", "StringToParamLocalizeViewBehaviour": "Amount"
template <class T>
class ParamLocalizeBehaviour : public DataBinding::WidgetBehaviour<T, Engine::Localize> {
 public:
  std::string ParamName = "NUM";  // which parameter of the text the value replaces

  static constexpr Framework::MembersAfter<DataBinding::WidgetBehaviour<T, Engine::Localize>,
                                           &ParamLocalizeBehaviour::ParamName>
      DeclareFields{};

 protected:
  void SetParameter(std::string_view value) {
    ParametersOf(this->Widget()).SetParameterValue(ParamName, value, /*refreshLabels=*/false);
    this->Widget().Refresh();
  }
};

}  // namespace Zendrik::Game
