#pragma once

#include <string>

#include "Engine/Objects/Component.h"

namespace Engine {

// Text on the screen.
class Text : public Component {
 public:
  const std::string& Value() const { return _text; }
  void SetText(std::string text) { _text = std::move(text); }

  static void DeclareFields(Framework::Fields<Text> fields);

 private:
  std::string _text;
};

}  // namespace Engine
