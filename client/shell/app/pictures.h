#pragma once

/// Pictures of the shell; their numbers are the program's.
enum : int { PictureProgram = 128, PictureSplash = 153, PictureGood = 263, PictureBad = 264, PictureUnknown = 265 };
