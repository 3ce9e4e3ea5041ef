#pragma once

/// A program that was cut short may have left something of this transmitter changed. Gives it back, and asks before
/// where the user would notice.
void GiveBackWhatWasLeft();
