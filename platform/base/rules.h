// One class's message rules:  return On(m, this).Clicked(IDOK, &Page::OnOk).Timer(200, &Page::OnPoll) ||
// Base::OnMessage(m);
#pragma once
#include "platform/base/message.h"
#include <initializer_list>
#include <type_traits>

enum : UINT {
    BN_CLICKED = 0,
    CBN_SELCHANGE = 1,
    LBN_SELCHANGE = 1,
    EN_SETFOCUS = 0x100,
    EN_KILLFOCUS = 0x200,
    EN_CHANGE = 0x300
};

struct CCmdUI {
    int m_nID;
    bool enabled = true, checked = false;
    void Enable(bool on = true) { enabled = on; }
    void SetCheck(bool on = true) { checked = on; }
};

template <class T>
class Rules {
public:
    Rules(MSG& m, T* self) : m(m), self(self) {}
    template <class F>
    Rules& Message(UINT message, F f) {
        return Try(m.message == message && !m.reflected, f);
    }
    template <class F>
    Rules& Timer(UINT id, F f) {
        return Try(m.message == WM_TIMER && m.wParam == id, f);
    }
    template <class F>
    Rules& Clicked(int id, F f) {
        return Notified(id, BN_CLICKED, f);
    }
    template <class F>
    Rules& Clicked(std::initializer_list<int> ids, F f) {
        return Notified(ids, BN_CLICKED, f);
    }
    template <class F>
    Rules& Changed(int id, F f) {
        return Notified(id, EN_CHANGE, f);
    }
    template <class F>
    Rules& Changed(std::initializer_list<int> ids, F f) {
        return Notified(ids, EN_CHANGE, f);
    }
    template <class F>
    Rules& Selected(int id, F f) {
        return Notified(id, CBN_SELCHANGE, f);
    }
    template <class F>
    Rules& Selected(std::initializer_list<int> ids, F f) {
        return Notified(ids, CBN_SELCHANGE, f);
    }
    template <class F>
    Rules& Notified(int id, UINT code, F f) {
        return Try(Is(id, code), f);
    }
    template <class F>
    Rules& Notified(std::initializer_list<int> ids, UINT code, F f) {
        for (int id : ids) Try(Is(id, code), f);
        return *this;
    }
    /// The control's own view of its notification, before its parent's.
    template <class F>
    Rules& Own(UINT code, F f) {
        return Try(m.message == WM_COMMAND && m.reflected && Code() == code, f);
    }
    template <class F>
    Rules& Update(int id, F f) {
        if (!done && m.message == WM_UPDATEUI && m.wParam == WPARAM(id)) {
            (self->*f)(*reinterpret_cast<CCmdUI*>(m.lParam));
            done = true;
        }
        return *this;
    }
    explicit operator bool() const { return done; }

private:
    UINT Code() const { return UINT(m.wParam >> 16); }
    bool Is(int id, UINT code) const {
        if (m.message == WM_LISTIDS)
            reinterpret_cast<void (*)(void*, int)>(m.wParam)(reinterpret_cast<void*>(m.lParam), id);
        return m.message == WM_COMMAND && !m.reflected && int(m.wParam & 0xFFFF) == id && Code() == code;
    }
    template <class F, class... A>
    void Answer(F f, A&&... a) {
        if constexpr (std::is_void_v<decltype((self->*f)(std::forward<A>(a)...))>)
            (self->*f)(std::forward<A>(a)...);
        else
            m.result = LRESULT((self->*f)(std::forward<A>(a)...));
    }
    template <class R, class B>
    void Call(R (B::*f)()) {
        Answer(f);
    }
    template <class R, class B>
    void Call(R (B::*f)(WPARAM, LPARAM)) {
        Answer(f, m.wParam, m.lParam);
    }
    template <class R, class B, class C>
    void Call(R (B::*f)(WPARAM, LPARAM, C)) {
        Answer(f, m.wParam, m.lParam, m.template Take<C>());
    }
    template <class F>
    Rules& Try(bool match, F f) {
        if (match && !done) {
            done = true;
            Call(f);
        }
        return *this;
    }
    MSG& m;
    T* self;
    bool done = false;
};
template <class T>
Rules<T> On(MSG& m, T* self) {
    return {m, self};
}
