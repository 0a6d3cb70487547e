#pragma once

#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"

namespace Zendrik::Game {

// Keeps widgets from coming up, from Raise until Lower. Widgets are the panels that appear over the HUD for a few
// seconds.
class WidgetsBlock {
 public:
  explicit WidgetsBlock(IUIFeedbackContext& feedback) : _feedback(feedback) {}
  ~WidgetsBlock() { Lower(); }
  WidgetsBlock(const WidgetsBlock&) = delete;
  WidgetsBlock& operator=(const WidgetsBlock&) = delete;

  void Raise() {
    if (_isRaised) return;
    _isRaised = true;
    _feedback.GlobalWidgetsFlag.AddUniqueFlag(_flag);
  }
  void Lower() {
    if (!_isRaised) return;
    _isRaised = false;
    _feedback.GlobalWidgetsFlag.RemoveFlag(_flag);
  }
  IUIFeedbackContext& Feedback() const { return _feedback; }

 private:
  IUIFeedbackContext& _feedback;
  Shared::ConstFlag _flag{true};
  bool _isRaised = false;
};

}  // namespace Zendrik::Game
