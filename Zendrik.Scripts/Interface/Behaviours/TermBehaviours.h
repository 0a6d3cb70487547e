#pragma once

#include <string>

#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Binding/Behaviours.h"

namespace Zendrik::Game {

// The holder of parameters on the label's own object, which gets one when it has none.
Engine::LocalizationParamsManager& ParametersOf(Engine::Localize& label);

// Fills one mark of a term: "Localize": "gift_count", "StringToParamLocalizeViewBehaviour": "Amount".
template <class T>
class ParamLocalizeBehaviour : public DataBinding::WidgetBehaviour<T, Engine::Localize> {
 public:
  std::string ParamName = "NUM";

  static constexpr Framework::MembersAfter<DataBinding::WidgetBehaviour<T, Engine::Localize>,
                                           &ParamLocalizeBehaviour::ParamName>
      DeclareFields{};

 protected:
  void SetParameter(std::string_view value) {
    ParametersOf(this->Widget()).SetParameterValue(ParamName, value, false);
    this->Widget().Refresh();
  }
};

}  // namespace Zendrik::Game
