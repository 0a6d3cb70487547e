#include "Zendrik.Scripts/Interface/Dialogs/UniversalConfirmPopup.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"

namespace Zendrik::Game {
namespace {

const Sample<UniversalConfirmPopupViewModel> confirmPopup({.Show = [](UniversalConfirmPopupViewModel& popup, Stage&) {
  Forget(UniversalConfirmPopupVariants::AskBindingAlreadyExists(popup));
}});

}  // namespace
}  // namespace Zendrik::Game
