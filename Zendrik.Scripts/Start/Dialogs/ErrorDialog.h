#pragma once

#include "Zendrik.Scripts/Session/Errors/ExceptionParameters.h"

namespace Zendrik::Game {

// Calculated from the error's texts, so that the same error always has the same number.
int GetExceptionCode(const ExceptionParameters& error);

}  // namespace Zendrik::Game
