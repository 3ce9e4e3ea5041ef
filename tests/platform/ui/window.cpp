/*
 * Tests windows at awkward moments: destroyed inside a handler, during a modal question or while
 * another thread waits for an answer, painted ahead of waiting messages, or kept from the mouse by
 * a capture. Input comes from Screen, and RunPending delivers what is queued. Steps given to
 * ExpectDialog run in the order in which the dialogs open.
 */
#include "platform/base/sync.h"
#include "tests/screentest.h"
#include <clocale>
#include <stdexcept>
#include <thread>

namespace {
enum : int { Text = 10, Go = 11 };
constexpr Line kLines[] = {Row(Ctl<CEdit>(Text)), Buttons(Ctl<CButton>(Go, L"Go", Default))};
constexpr DialogTemplate kDialog{501, L"Window", kLines};

/// Destroys and deletes itself from inside whatever handler runs first.
struct Suicide : CDialog {
    explicit Suicide(bool& dead) : CDialog(kDialog), dead(dead) {}
    ~Suicide() override { dead = true; }
    bool OnMessage(MSG& m) override {
        return On(m, this)
                   .Timer(1, &Suicide::DestroyWindow)
                   .Changed(Text, &Suicide::DestroyWindow)
                   .Notified(Text, EN_SETFOCUS, &Suicide::OnFocus)
                   .Clicked(Go, &Suicide::DestroyWindow)
                   .Message(WM_SHOWWINDOW, &Suicide::OnShow) ||
               CDialog::OnMessage(m);
    }
    void OnFocus() {
        if (when == 3) DestroyWindow();
    }
    void OnShow() {
        if (when == 4) DestroyWindow();
    }
    // Needs an object made with new, and nothing may touch its members afterwards.
    void PostNcDestroy() override { delete this; }
    bool& dead;
    // Index into the test's ways; 3 and 4 enable OnFocus and OnShow, which in the other ways must
    // leave the window alone.
    int when = 0;
};
class Windows : public ScreenTest {};
}  // namespace

TEST_F(Windows, MayBeDestroyedFromInsideTheirOwnHandlers) {
    // Ways 1 and 3 type the same text: 1 ends at the change, 3 already when the field gets the
    // focus. Return in way 5 presses the default button.
    const std::function<void(Suicide&)> ways[] = {
        [](Suicide& d) { d.SetTimer(1, 10), AdvanceClock(10); },
        [](Suicide& d) { Screen{d}.type(Text, L"abc"); },
        [](Suicide& d) { Screen{d}.click(Go); },
        [](Suicide& d) { Screen{d}.type(Text, L"abc"); },
        [](Suicide& d) { d.ShowWindow(SW_SHOW); },
        [](Suicide& d) { Screen{d}.key(Text, VK_RETURN); },
    };
    for (int i = 0; i < int(std::size(ways)); ++i) {
        bool dead = false;
        auto* d = new Suicide(dead);
        d->when = i;
        ASSERT_TRUE(d->Create());
        // Kept beforehand, as d dangles after its way has run.
        const HWND h = d->GetSafeHwnd();
        ways[i](*d);
        EXPECT_TRUE(dead) << i;
        EXPECT_FALSE(IsWindow(h));
        EXPECT_FALSE(PostMessage(h, WM_USER));
        RunPending();
    }
}

TEST_F(Windows, HandlersOutliveTheirWindowAndCanStillAsk) {
    struct Asking : CDialog {
        Asking() : CDialog(kDialog) {}
        int first = 0, second = 0;
        bool OnMessage(MSG& m) override {
            return On(m, this).Changed(Text, &Asking::Ask).Clicked(Go, &Asking::Ask) || CDialog::OnMessage(m);
        }
        void Ask() {
            // The first question ends with -1 as the window dies under it, yet the handler goes on
            // and asks the second.
            first = CDialog(kDialog).DoModal();
            second = CDialog(kDialog).DoModal();
        }
    };
    const std::function<void(CWnd&)> ways[] = {[](CWnd& w) { Screen{w}.type(Text, L"a"); },
                                               [](CWnd& w) { Screen{w}.click(Go); }};
    for (const auto& way : ways) {
        Asking d;
        d.Create();
        d.ShowWindow(SW_SHOW);
        RunPending();
        ExpectDialog([&](CWnd&) { d.DestroyWindow(); });
        ExpectDialog([](CWnd& w) { RunPending(), Screen{w}.key(Go, VK_ESCAPE); });
        way(d);
        EXPECT_EQ(d.first, -1) << "a question goes with its window";
        EXPECT_EQ(d.second, IDCANCEL);
    }
}

TEST_F(Windows, ThreadsThatAskADyingWindowGetNoAnswer) {
    struct Asked : CDialog {
        Asked() : CDialog(kDialog) {}
        bool OnMessage(MSG& m) override {
            return On(m, this).Message(WM_USER, &Asked::Answer) || CDialog::OnMessage(m);
        }
        LRESULT Answer() { return 1; }
    };
    // The window dies after at least i answers, thus at varying points of the exchange.
    for (int i = 0; i < 20; ++i) {
        auto d = std::make_unique<Asked>();
        d->Create();
        std::atomic<int> answers = 0;
        // The handle is copied here, because the asker must not touch d, which is reset while it
        // runs.
        std::thread asker([&, h = d->GetSafeHwnd()] {
            while (SendMessage(h, WM_USER)) ++answers;
            answers = -1;
        });
        while (answers < i) RunPending();
        d.reset();
        while (answers >= 0) RunPending();
        // Joined after -1 has been seen; until then the asker may be waiting for this thread to
        // answer.
        asker.join();
    }
}

TEST_F(Windows, PaintingNowLeavesMessagesAndTimersWaiting) {
    struct Busy : CDialog {
        Busy() : CDialog(kDialog) {}
        int got = 0, ticks = 0, paints = 0;
        bool OnMessage(MSG& m) override {
            return On(m, this)
                       .Message(WM_USER + 1, &Busy::OnGot)
                       .Message(WM_PAINT, &Busy::OnPaint)
                       .Timer(1, &Busy::OnTick) ||
                   CDialog::OnMessage(m);
        }
        void OnGot() { ++got; }
        void OnPaint() { ++paints; }
        void OnTick() { ++ticks; }
    } busy;
    busy.Create();
    busy.ShowWindow(SW_SHOW);
    busy.SetTimer(1, 1);
    PostMessage(busy.GetSafeHwnd(), WM_USER + 1);
    // Nobody sets this event, so 15 ms pass without messages being handled and the 1 ms timer
    // falls due.
    CEvent().Lock(15);
    busy.UpdateWindow();
    EXPECT_EQ(busy.paints, 1);
    EXPECT_EQ(busy.got + busy.ticks, 0);
    RunPending();
    EXPECT_EQ(busy.got, 1);
    EXPECT_GE(busy.ticks, 1);
}

TEST_F(Windows, CapturedMouseReachesNoOtherWindow) {
    CDialog a(kDialog), b(kDialog);
    a.Create();
    b.Create();
    a.SetCapture();
    EXPECT_THROW(Screen{b}.click(Go), std::runtime_error);
    ExpectDialog([](CWnd& w) { Screen{w}.click(Go), Screen{w}.key(Go, VK_ESCAPE); });
    CDialog question(kDialog);  // a question must be answerable
    question.DoModal();
    // The capture is back with a once the question has closed.
    EXPECT_THROW(Screen{b}.click(Go), std::runtime_error);
    ExpectDialog([&](CWnd& w) { a.ReleaseCapture(), Screen{w}.key(Go, VK_ESCAPE); });
    question.DoModal();
    EXPECT_NO_THROW(Screen{b}.click(Go)) << "released while the question was open";
}

// Passing nullptr asks without setting. In the C locale, numbers are read and written with a point
// whatever the user's language.
TEST_F(Windows, NumbersKeepTheirPoint) { EXPECT_STREQ(std::setlocale(LC_NUMERIC, nullptr), "C"); }
