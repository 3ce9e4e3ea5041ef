/*
 * Holds one window and message, and posts that message when a good answer is next noted, after
 * which the window is forgotten.
 */
#include "client/device/delivery/answerwatch.h"
#include <mutex>

static std::mutex g_lock;
static HWND g_window;
static UINT g_message = 0;

void PostAtNextAnswer(HWND window, UINT message) {
    std::lock_guard lock(g_lock);
    g_window = window;
    g_message = message;
}
void NoteGoodAnswer() {
    std::lock_guard lock(g_lock);
    if (g_window) PostMessage(std::exchange(g_window, {}), g_message);
}
