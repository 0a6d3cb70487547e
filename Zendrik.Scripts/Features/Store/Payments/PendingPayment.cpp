/*
 * Registers the view model as a service, and makes its window's Close command hide it.
 */
#include "Zendrik.Scripts/Features/Store/Payments/PendingPayment.h"

namespace Zendrik::Game {
namespace {

const Services<PendingPaymentViewModel> services;

}  // namespace

void PendingPaymentViewModel::HandleInstanceCreation() {
  OnCommand(Model().Close, [this] { Hide(); });
}

}  // namespace Zendrik::Game
