/*
 * Numbers the controls that the custody transfer dialog works with.
 */
#pragma once

namespace CustodyDialog {
enum Id : int { Outcome = 1886, EnableButton = 1887, DisableButton = 1888, Instructions = 2334, MissingCode = 2335 };
}
