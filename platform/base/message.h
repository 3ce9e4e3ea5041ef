// Messages between threads and windows. No window system in here: servers use it too.
#pragma once
#include "platform/base/types.h"
#include <memory>
#include <utility>

enum : UINT {
    WM_DESTROY = 2,
    WM_SIZE = 5,
    WM_CLOSE = 16,
    WM_QUIT = 18,
    WM_SHOWWINDOW = 24,
    WM_KEYDOWN = 256,
    WM_COMMAND = 273,
    WM_TIMER = 275,
    WM_LISTIDS = 0x3FD,  // asks a window's rules which control ids they know; see rules.h
    WM_CALL = 0x3FE,
    WM_UPDATEUI = 0x3FF,
    WM_USER = 0x400,
    WM_APP = 0x8000
};
/// A number that no other message has: `inline const UINT WM_TELL = NewMessage();`
UINT NewMessage();

/// Names a window. Numbers are never used twice, so an old HWND is harmless.
struct HWND {
    std::uint64_t id = 0;
    explicit operator bool() const { return id != 0; }
    friend bool operator==(HWND, HWND) = default;
};

/// What a message owns. It is given back when the message dies, read or not.
struct Cargo {
    virtual ~Cargo() = default;
};
template <class T>
struct CargoOf final : Cargo {
    T value;
    explicit CargoOf(T v) : value(std::move(v)) {}
};

struct MSG {
    HWND hwnd = {};
    UINT message = 0;
    WPARAM wParam = 0;
    LPARAM lParam = 0;
    std::unique_ptr<Cargo> cargo = nullptr;
    bool reflected = false;  ///< a control sees its own notification
    LRESULT result = 0;
    template <class T>
    T Take() {
        auto* held = dynamic_cast<CargoOf<T>*>(cargo.get());
        return held ? std::move(held->value) : T{};
    }
};

struct ThreadQueue;
using ThreadRef = std::weak_ptr<ThreadQueue>;
ThreadRef CurrentThread();

bool IsWindow(HWND);
/// Waits for the answer of the window's thread; 0 when the window has gone.
LRESULT SendMessage(HWND, UINT message, WPARAM = 0, LPARAM = 0);
bool PostMessage(HWND, UINT message, WPARAM = 0, LPARAM = 0, std::unique_ptr<Cargo> = nullptr);
bool PostThreadMessage(const ThreadRef&, UINT message, WPARAM = 0, LPARAM = 0, std::unique_ptr<Cargo> = nullptr);
template <class T>
std::unique_ptr<Cargo> MakeCargo(T value) {
    return std::unique_ptr<Cargo>(new CargoOf<T>(std::move(value)));
}

/// Looks for a posted message of this thread, any window when `hwnd` is null. Without `remove` `found` stays as it is.
bool PeekMessage(MSG* found, HWND hwnd, UINT first, UINT last, bool remove);
/// The same by any mark, such as what a message carries. `wanted` runs under the layer's lock: it only looks.
using WantedMessage = bool (*)(const MSG&);
bool PeekMessage(MSG& found, WantedMessage wanted);
bool GetMessage(MSG&);  ///< worker threads; false after WM_QUIT
void DispatchMessage(MSG&);

/// Runs `f` on the window's thread and waits for its end; false when the window has gone.
template <class F>
bool CallOn(HWND h, F f) {
    return SendMessage(h, WM_CALL, WPARAM(+[](void* p) { (*static_cast<F*>(p))(); }), LPARAM(&f)) == 1;
}

/// What a handler threw arrives here, inside the catch. The default ends the program; the window layer reports it.
extern void (*HandlerFailed)();
