/*
 * Samples of a confirm popup, a fader and a loading screen, all marked as ignoring the back key.
 * The popup asks a question whose answer is dropped; the other two have no Show here and are shown
 * the plain way.
 */
#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUIPresenter.h"
#include "Zendrik.Scripts/Interface/Dialogs/UniversalConfirmPopup.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"
#include "Zendrik.Scripts/Start/Loading/LoadingScreenViewModel.h"

namespace Zendrik::Game {
namespace {

const Sample<UniversalConfirmPopupViewModel> confirmPopup(
    {.Show = [](UniversalConfirmPopupViewModel& popup,
                Stage&) { Forget(UniversalConfirmPopupVariants::AskBindingAlreadyExists(popup)); },
     .IgnoresBackKey = true});
const Sample<ScreenFaderUIPresenter> fader({.IgnoresBackKey = true});
const Sample<LoadingScreenViewModel> loadingScreen({.IgnoresBackKey = true});

}  // namespace
}  // namespace Zendrik::Game
