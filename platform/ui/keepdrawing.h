#pragma once

/// While one lives, windows are drawn during the user-interface thread's waits. Input, timers and posted messages
/// still wait.
class CKeepDrawing {
public:
    CKeepDrawing();
    CKeepDrawing(const CKeepDrawing&) = delete;
    ~CKeepDrawing();
};
