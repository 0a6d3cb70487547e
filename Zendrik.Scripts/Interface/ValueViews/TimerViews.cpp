/*
 * Passes each new value of a timer model's TimeField on to the TimerView, if the component has
 * one.
 */
#include "Zendrik.Scripts/Interface/ValueViews/TimerViews.h"

namespace Zendrik::Game {
namespace {

const Register<TimerUIComponent> classes;

}  // namespace

void TimerNView::BindViewModel() {
  Listen(ViewModel().TimeField().Changed, [this](const TimeSpan&, const TimeSpan& left) {
    if (Instance().TimerView) Instance().TimerView->Set(left);
  });
}

}  // namespace Zendrik::Game
