// Pauses that a transmitter needs after a write. The simulated one needs none, so tests scale them to 0.
#pragma once

int ScaledPause(int ms);
void PauseForDevice(int ms);  ///< serves sent messages meanwhile, like every wait
void SetPauseScale(double);
