/*
 * Keeps the registry of screen classes and turns a screen's name into an open view or dialog.
 * Offer fills the registry; RegisterDocTemplates then makes a template for each class that has a
 * view, and has to run before OpenScreen can find one. OpenScreen tries the templates first and
 * passes any other known class to RunDialogByName, which creates it through CreateScreenObject.
 * Closing works through the same templates.
 */
#include "client/shell/screen/screens.h"
#include "client/device/connection/proxyserver.h"
#include "client/device/connection/transmitter.h"
#include "client/device/delivery/lineuse.h"
#include "client/shell/app/documents.h"
#include "client/shell/screen/availability.h"
#include "client/shell/screen/texts.h"
#include "platform/ui/app.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qortools/messagebox.h"
#include "shared/qorwidgets/qormultidoctemplate.h"
#include <algorithm>

namespace {
// A local static exists as soon as the first Offer needs it, whatever order the static objects of
// other .cpp files are built in. The keys are views, so the names must live as long as the map;
// string literals do.
std::map<std::string_view, ScreenMaker>& Classes() {
    static std::map<std::string_view, ScreenMaker> all;
    return all;
}
std::vector<std::unique_ptr<QorMultiDocTemplate>> g_templates;

std::string FindClassOfScreen(const CString& screen) {
    return screen == L"Connect" ? "CConnect" : ToUtf8(GetScreenClassName(screen));
}
}  // namespace

// A second offer under the same name replaces the first.
void Offer(std::string_view screenClass, ScreenMaker maker) { Classes()[screenClass] = maker; }
const std::map<std::string_view, ScreenMaker>& GetOfferedScreens() { return Classes(); }
// An unknown name gives a maker with both pointers null, so callers test the pointer they need.
ScreenMaker FindViewClassByName(std::string_view screenClass) {
    const auto found = Classes().find(screenClass);
    return found == Classes().end() ? ScreenMaker() : found->second;
}

// ---- Views

DWORD RegisterDocTemplates() {
    // A repeated call starts afresh instead of adding a second template per class.
    g_templates.clear();
    for (const auto& [name, maker] : Classes())
        if (maker.view)
            g_templates.emplace_back(new QorMultiDocTemplate(ClassOf<CNewCorvaneDoc, CDocument>("CNewCorvaneDoc"),
                                                             ClassOf<CChildFrame, CMDIChildWnd>("CChildFrame"),
                                                             {name, maker.view}));
    return 0;
}
QorMultiDocTemplate* FindTemplateByViewName(const CString& screen) {
    const std::string view = FindClassOfScreen(screen);
    for (const auto& t : g_templates)
        if (t->GetViewClass() == view) return t.get();
    return nullptr;
}
void OpenScreen(const CString& screen) {
    QorMultiDocTemplate* t = FindTemplateByViewName(screen);
    // An empty class name means that there is no such screen, and nothing happens. A class without
    // a template is run as a dialog.
    if (!t) return FindClassOfScreen(screen).empty() ? void() : RunDialogByName(screen);
    LineUse::UntilIdle(Session().mainFrame, Need::Opening);
    try {
        t->OpenDocumentFile();
    } catch (const QorErrorHolder& error) {
        // Whatever the failed opening left behind is closed before the error is shown.
        CloseViewsOfTemplate(*t);
        error->ReportError();
    }
}
void CloseViewsOfTemplate(const QorMultiDocTemplate& t) {
    // Loops over a copy, since closing a document may change the template's own list.
    for (CDocument* document : std::vector(t.GetDocuments())) document->OnCloseDocument();
}
void CloseAllViews() {
    const CWaitCursor wait;
    for (const auto& t : g_templates) CloseViewsOfTemplate(*t);
}
bool MayCloseAllViews() {
    // Fetched anew for each frame: a question lets messages run, and frames may vanish meanwhile.
    // The pointer is looked up in the new list before it is used.
    const auto open = [] { return AfxGetApp()->m_pMainWnd->GetFrames(); };
    for (CMDIChildWnd* frame : open()) {
        if (!std::ranges::count(open(), frame)) return false;  // the connection ended under a question
        if (auto* screen = dynamic_cast<CChildFrame*>(frame); screen && !screen->MayClose()) return false;
    }
    return true;
}

// ---- Pages and dialogs

/// Pages that the database lists although some transmitters of the model lack them.
static bool IsMissing(const QorTransmitter& t, const CString& screen) {
    if (screen == L"ConfigDisplay") return t.IsHeron();
    if (screen == L"ConfigComm") return t.Is("Kavikc") && !t.IsHeron();
    // A Tarn of revision 29 without HART lacks the page; from revision 30 on it is there.
    if (screen == L"ConfigPolledVars") return t.Is("Tarn") && t.GetSoftwareRevision() < 30 && !IsHartProtocol();
    return false;
}
// Unlike a missing page, a refused one gives QOR_E_UNEXPECTED_DIALOG_TYPE. ConfigCarouselSafety
// needs both version 361 or later and CEQ number 9692: version 360 is refused even with that
// number.
static bool IsRefused(const QorTransmitter& t, const CString& screen) {
    if (screen == L"ConfigCarouselSafety") return t.GetSoftwareVersion() < 361 || t.GetCeqNumber() != 9692;
    if (screen == L"ConfigPolledVars" || screen == L"ConfigFrequency")
        return t.Is("Brent") && t.Has(Option::DiscreteBatcher);
    return false;
}
DWORD CreateScreenObject(const CString& screen, std::unique_ptr<CDialog>& out) {
    // On every failure the caller is left with a null pointer.
    out.reset();
    const auto t = Session().GetTransmitter();
    if (t && IsRefused(*t, screen)) return QOR_E_UNEXPECTED_DIALOG_TYPE;
    const ScreenMaker maker = FindViewClassByName(FindClassOfScreen(screen));
    if (!t || IsMissing(*t, screen) || !maker.dialog) return QOR_E_SCREEN_NAME_NOT_FOUND;
    out = maker.dialog();
    return 0;
}
void RunDialogByName(const CString& screen) {
    std::unique_ptr<CDialog> dialog;
    // Any failure code ends in the same message; the code itself isn't shown.
    if (CreateScreenObject(screen, dialog)) return SayNotYetImplemented();
    dialog->DoModal();
}
void SayNotYetImplemented() { QorUtility::QorMessageBox({}, IDS_NOT_YET_IMPLEMENTED); }
