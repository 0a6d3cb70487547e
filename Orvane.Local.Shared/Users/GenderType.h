/*
 * Defines a scoped gender type, in which Male is 0 and Female is 1.
 */
#pragma once

namespace Zendrik::Shared {

enum class GenderType { Male, Female };

}  // namespace Zendrik::Shared
