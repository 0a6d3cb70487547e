#pragma once

#include "Zendrik.Scripts/Session/Errors/ExceptionParameters.h"

namespace Zendrik::Game {

// The number that the player is shown, and that support knows an error by.
int GetExceptionCode(const ExceptionParameters& error);

}  // namespace Zendrik::Game
