// Everything in the menu is opened, left open for some seconds with each of its tabs, and closed: the longest
// standstill of the window's thread meanwhile. The line is an ordinary one, where each answer takes 40 ms, and no other
// window is open. Behind a progress window the user's input is handled, so that is no standstill. The aim is 3 s at
// most; what takes longer is marked. The first line includes what the walk itself reads. Without a display set
// QT_QPA_PLATFORM=offscreen.
#include "benchmarks/cases.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "platform/ui/sheet.h"
#include "client/device/delivery/pause.h"
#include "tests/client/views/menuwalk.h"
#include <algorithm>
#include <cstdio>
#include <mutex>
#include <thread>

namespace {
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

/// Asks the main window again and again whether it listens.
class Watch {
public:
    explicit Watch(HWND window) : m_window(window) {}
    /// Since the last call, or until now if it stands still.
    double TakeLongest() {
        const std::lock_guard lock(m_lock);
        return Seconds(std::exchange(m_longest, {})).count();
    }

private:
    struct Question : Cargo {
        Watch& watch;
        const Clock::time_point asked = Clock::now();
        explicit Question(Watch& w) : watch(w) {}
        ~Question() override {
            const std::lock_guard lock(watch.m_lock);
            watch.m_longest = std::max(watch.m_longest, Clock::now() - asked);
            watch.m_isAnswered = true;
        }
    };
    void Run(const std::stop_token& over) {
        while (!over.stop_requested() || !m_isAnswered) {
            if (m_isAnswered.exchange(false)) PostMessage(m_window, 0, 0, 0, std::make_unique<Question>(*this));
            std::this_thread::sleep_for(5ms);
        }
    }
    const HWND m_window;
    std::mutex m_lock;
    Clock::duration m_longest{};
    std::atomic<bool> m_isAnswered = true;
    std::jthread m_thread{[this](const std::stop_token& over) { Run(over); }};
};

class Standstill : public MenuWalk, public testing::WithParamInterface<Case> {
protected:
    void Prepare() override {
        MenuWalk::Prepare();
        SetPauseScale(1);
    }
    static void Linger(std::chrono::milliseconds time) {
        const auto end = Clock::now() + time;
        Wait([&] { return Clock::now() > end; });
    }
    void Look(CWnd& screen) override {
        Linger(3s);
        for (CWnd* child : screen.Items())
            if (auto* sheet = dynamic_cast<CPropertySheet*>(child); sheet && !sheet->IsWizard())
                for (int page = 0; page < sheet->GetPageCount(); ++page) {
                    sheet->SetActivePage(page);
                    Linger(1s);
                    Note(L"    " + sheet->GetPage(page)->GetTitle());
                }
    }
    void CheckClosed(int command) override {
        const auto& items = FindMenu(MenuFor(*app.GetTransmitter()))->items;
        Note(std::ranges::find(items, command, &MenuItem::id)->text);
    }
    void Note(const CString& what) {
        const double longest = m_watch->TakeLongest();
        std::printf("%-44s %5.1f s%s\n", ToUtf8(what).c_str(), longest, longest > 3 ? "  <<<" : "");
        std::fflush(stdout);
    }
    std::unique_ptr<Watch> m_watch;
};

TEST_P(Standstill, OfTheWholeMenu) {
    const Case& c = GetParam();
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.type = c.type, .revision = c.revision, .paced = true}, c.line));
    transmitter->Misbehave({.kind = Misbehaviour::InTurn, .delay = 40ms});
    m_watch = std::make_unique<Watch>(app.mainFrame);
    OpenEachScreen();
    Choose(ID_DISCONNECT);
    Note(L"Disconnect");
    m_watch.reset();
}
INSTANTIATE_TEST_SUITE_P(, Standstill, testing::ValuesIn(kCases), [](const auto& p) { return p.param.name; });
}  // namespace
