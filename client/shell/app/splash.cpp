/*
 * Shows splash.bmp from the program's folder in a window of its own, if the splash is enabled and
 * the file loads. g_splash owns the single window, and null there means that none is up.
 * EnableSplashScreen(true) has to come before ShowSplashScreen; the timer, a key or click, or
 * HideSplashScreen then ends it.
 */
#include "client/shell/app/splash.h"
#include "client/shell/app/dib.h"
#include "client/shell/app/pictures.h"
#include "platform/base/folder.h"
#include "platform/base/resource.h"
#include "platform/ui/picture.h"
#include <algorithm>

namespace {
enum : int { Image = 10, EndTimer = 1 };
constexpr UINT kShownMs = 2000;
constexpr Line kLines[] = {Row(Ctl<CPicture>(Image))};
constexpr DialogTemplate kDialog{0, L"Corvane II", kLines};

bool g_enabled = false;
std::unique_ptr<CSplashWnd> g_splash;
CDib g_image;
void Draw(CDC& dc) { g_image.Draw(dc, dc.GetArea()); }
Picture g_picture{PictureSplash, {}, 0, Draw};
}  // namespace

void CSplashWnd::EnableSplashScreen(bool on) { g_enabled = on; }
void CSplashWnd::ShowSplashScreen() {
    const std::filesystem::path file = ProgramFolder() / "splash.bmp";
    std::error_code ignored;
    // The file is mapped last, once nothing else speaks against showing it. The error code
    // overload keeps a file system error from throwing.
    if (!g_enabled || g_splash || !is_regular_file(file, ignored) || !g_image.AttachMapFile(file)) return;
    // The size is known only now, so the picture is completed and registered here rather than at
    // startup.
    g_picture.size = g_image.GetSize();
    g_picture.height = g_picture.size.y;
    AddPictures({&g_picture, 1});
    // The constructor is private, which rules out std::make_unique.
    g_splash.reset(new CSplashWnd);
    // Back to null, so that a later call can try again.
    if (!g_splash->Create()) return g_splash.reset();
    g_splash->SetFrame(false, true, false);
    g_splash->Item<CPicture>(Image)->SetPicture(PictureSplash);
    g_splash->CenterWindow();
    g_splash->SetTimer(EndTimer, kShownMs);
    g_splash->ShowWindow(SW_SHOW);
}
void CSplashWnd::HideSplashScreen() { g_splash.reset(); }

CSplashWnd::CSplashWnd() : CDialog(kDialog) {}
bool CSplashWnd::OnMessage(MSG& m) {
    return On(m, this).Timer(EndTimer, &CSplashWnd::OnTimer) || CDialog::OnMessage(m);
}
bool CSplashWnd::PreTranslateAppMessage(const MSG& m) {
    constexpr UINT kInput[] = {WM_KEYDOWN, WM_LBUTTONDOWN, WM_RBUTTONDOWN, WM_MBUTTONDOWN};
    if (!g_splash || std::find(std::begin(kInput), std::end(kInput), m.message) == std::end(kInput)) return false;
    HideSplashScreen();
    return true;
}

// The comparison is exact, including case, and one match anywhere in the list is enough.
bool ShowsSplash(const std::vector<std::string>& arguments) {
    return std::none_of(arguments.begin(), arguments.end(), [](const std::string& a) {
        return a == "-Embedding" || a == "/Embedding" || a == "-Automation" || a == "/Automation";
    });
}
