#pragma once

#include "Zendrik.Scripts/Session/Errors/ExceptionParameters.h"

namespace Zendrik::Game {

// Returns the number by which the player and the support can speak about this error. It is calculated from the error's
// texts, so the same error always has the same number.
int GetExceptionCode(const ExceptionParameters& error);

}  // namespace Zendrik::Game
