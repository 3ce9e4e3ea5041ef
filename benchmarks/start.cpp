// From the command to the connection view, beside an empty window of the toolkit. Needs a display; without one set
// QT_QPA_PLATFORM=offscreen.
#include "client/shell/app/app.h"
#include "client/shell/app/mainframe.h"
#include "tests/registry.h"
#include "tests/run.h"
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <unistd.h>

namespace {
struct Timed : CNewCorvaneApp {
    enum : UINT { WM_VIEW_IS_OPEN = WM_APP + 99 };
    bool InitInstance() override {  // the message comes after the one that opens the view
        return CNewCorvaneApp::InitInstance() && PostThreadMessage(CurrentThread(), WM_VIEW_IS_OPEN);
    }
    bool OnMessage(MSG& m) override {
        if (m.message != WM_VIEW_IS_OPEN) return CNewCorvaneApp::OnMessage(m);
        CWnd* view = GetMainFrame().GetActiveView();
        if (view) view->UpdateWindow();
        _exit(view ? 0 : 1);
    }
};

double Run(const std::string& program, const char* argument) {
    const auto start = std::chrono::steady_clock::now();
    if (RunToItsEnd(program, argument) != 0) std::exit((std::printf("%s failed\n", program.c_str()), 1));
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}
double Median(std::vector<double> times) {
    std::sort(times.begin(), times.end());
    return times[times.size() / 2];
}
}  // namespace

int main(int count, char**) {
    if (count > 1) return Timed().Run();
    const TestRegistry registry;
    const auto self = std::filesystem::read_symlink("/proc/self/exe");
    std::vector<double> empty, program;
    for (int i = 0; i < 21; ++i) {
        empty.push_back(Run(self.parent_path() / "benchmark_emptywindow", ""));
        program.push_back(Run(self, "run"));
    }
    std::printf("empty window %.0f ms, connection view %.0f ms: %.1f times\n", Median(empty), Median(program),
                Median(program) / Median(empty));
}
