#pragma once

#include "Zendrik.Scripts/Session/Errors/ExceptionParameters.h"

namespace Zendrik::Game {

// Returns the number of this error, which the player can tell the support. The same error always has the same number,
// because the number is calculated from the error's texts.
int GetExceptionCode(const ExceptionParameters& error);

}  // namespace Zendrik::Game
