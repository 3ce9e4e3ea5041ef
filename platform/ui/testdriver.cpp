/*
 * Plays the user in tests: it sends input to the program's real widgets, refuses what a user
 * couldn't do, and answers dialogs, file questions and message boxes from queues. The answers have
 * to be queued before the action that needs them, because a modal dialog runs its loop inside that
 * action. While a TestUser exists, its hooks take the answers from the front of the queues. An
 * exception in a script can't pass through Qt's event loop, so it is kept in g_failure and
 * RunPending throws it again in the caller's stack.
 */
#include "platform/ui/testdriver.h"
#include <QAbstractButton>
#include <QApplication>
#include <QComboBox>
#include <QDateTimeEdit>
#include <QKeyEvent>
#include <QLineEdit>
#include <QListWidget>
#include <QMenu>
#include <QMenuBar>
#include <QPointer>
#include <QPushButton>
#include <QTabBar>
#include <QTimer>
#include <QWindow>
#include <QtTest/qtestkeyboard.h>  // its inline part: the program links no test library
#include <algorithm>
#include <deque>
#include <filesystem>
#include <stdexcept>
#include "platform/base/sync.h"
#include "platform/ui/look.h"
#include "platform/ui/messagebox.h"
#include "platform/ui/peer.h"
#include "platform/ui/frame.h"
#include "platform/ui/sheet.h"
#include <cstdio>
#include <cstdlib>
#include <thread>

namespace {
// Used front to back, so scripts must be queued in the order in which their dialogs open.
std::deque<std::function<void(CWnd&)>> g_dialogs;
std::deque<CString> g_files;
std::deque<int> g_answers;
std::vector<CString> g_messages;
std::exception_ptr g_failure;

[[noreturn]] void Impossible(const std::string& what, int id) {
    throw std::runtime_error("the user can't " + what + " " + std::to_string(id));
}
// To be called from a catch block, as there is no current exception elsewhere. A later failure
// replaces one that hasn't been thrown yet.
void NoteFailure() { g_failure = std::current_exception(); }

// Throws for a control that is disabled, hidden, out of the mouse's reach or outside the active
// modal window, so a test can't pass by using what a user couldn't.
Peer& Need(CWnd& w, int id, const char* what) {  // a control that a user could reach
    Peer* p = FindItem(w, id);
    if (!p) throw std::runtime_error("no control " + std::to_string(id));
    const QWidget* modal = QApplication::activeModalWidget();
    if (!p->widget->isEnabled() || p->widget->isHidden() || (modal && modal != p->widget->window()) ||
        !MouseReaches(*p->widget))
        Impossible(what, id);
    return *p;
}
template <class W>
W& Need(CWnd& w, int id, const char* what) {
    auto* native = qobject_cast<W*>(Need(w, id, what).widget);
    if (!native) Impossible(what, id);
    return *native;
}
// Sent straight to the widget, so its handlers run even if the test's window isn't the active one.
void Focus(QWidget* w, bool in) {
    QFocusEvent e(in ? QEvent::FocusIn : QEvent::FocusOut, Qt::MouseFocusReason);
    QCoreApplication::sendEvent(w, &e);
}
void Press(QWidget* w, int key, const QString& text = {}, Qt::KeyboardModifiers with = {}) {
    // The press may destroy the widget, as Enter does in a dialog that closes; the release is then
    // left out.
    const QPointer<QWidget> alive(w);
    for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease}) {
        QKeyEvent e(type, key, with, text);
        if (alive) QCoreApplication::sendEvent(w, &e);
    }
}
int RecordMessage(HWND, const CString& text, const CString&, DWORD type) {
    g_messages.push_back(text);
    if (!g_answers.empty()) {
        const int answer = g_answers.front();
        g_answers.pop_front();
        return answer;
    }
    // Without a queued answer the first button is chosen. The low four bits of the type are the
    // set of buttons: 4, yes and no, gives IDYES, and a value past the table gives IDOK.
    static constexpr int first[] = {IDOK, IDOK, IDABORT, IDYES, IDYES, IDRETRY};
    return first[(type & 15) < std::size(first) ? type & 15 : 0];
}
void Wanted(CDialog& d) {
    if (g_dialogs.empty())
        throw std::runtime_error("unexpected dialog " + std::to_string(d.GetTemplate().id) + " " +
                                 ToUtf8(d.GetTemplate().caption));
}
void Answer(CDialog& d, const std::function<void(CWnd&)>& script) {
    // The timer lets the dialog's own loop start before the script runs, and the widget as context
    // drops the script if the dialog is destroyed first. The handle is kept beside the reference
    // because the script may close the dialog: isOpen() looks the handle up and doesn't touch `d`.
    QTimer::singleShot(0, Find(d)->widget, [&d, h = d.GetSafeHwnd(), script] {
        if (IsPainting()) return Answer(d, script);  // a user's input waits, too
        const auto isOpen = [&] { return Find(h) && Find(h)->loop; };
        try {
            script(d);
            // 200 rounds with waits of up to 100 ms give the dialog about 20 seconds to close
            // after its script.
            constexpr int kTenths = 200;
            for (int tenths = 0; tenths < kTenths && isOpen(); ++tenths) {  // it may close by itself
                RunPending();
                if (isOpen()) CEvent().LockOrMessage(100, 0, ~0u);
            }
            if (isOpen()) throw std::runtime_error("dialog " + std::to_string(d.GetTemplate().id) + " was left open");
        } catch (...) {
            // The failure is kept before the dialog is ended, so that the modal call returns and
            // the test can get to RunPending, which reports it.
            NoteFailure();
            if (isOpen()) d.EndDialog(-1);
        }
    });
}
// Needs a queued script; Wanted throws when there is none. The script leaves the queue before it
// runs, so a dialog that it opens itself finds the next one.
void Opened(CDialog& d) {
    const auto script = std::move(g_dialogs.front());
    g_dialogs.pop_front();
    Answer(d, script);
}
bool AnswerFile(CString& name) {
    if (g_files.empty()) throw std::runtime_error("unexpected file dialog");
    // kProposedFile leaves the name as the program proposed it. An empty name, queued or proposed,
    // counts as cancelling.
    if (g_files.front() != kProposedFile) name = g_files.front();
    g_files.pop_front();
    return !name.empty();
}
}  // namespace

TestUser::TestUser() {
    // Prints what is critical or fatal and drops Qt's lesser messages, which would clutter the
    // test's output.
    qInstallMessageHandler([](QtMsgType type, const QMessageLogContext&, const QString& text) {
        if (type == QtFatalMsg || type == QtCriticalMsg) std::fprintf(stderr, "%s\n", qPrintable(text));
    });
    HandlerFailed = NoteFailure;
    g_stand = {.modalWanted = Wanted, .modalOpened = Opened, .askFile = AnswerFile};
    InstallMessageBox(RecordMessage);
}
TestUser::~TestUser() {
    g_stand = {};
    g_dialogs.clear();  // one that closed before it opened has left its script
    InstallMessageBox(SystemMessageBox);
}
void ExpectDialog(std::function<void(CWnd&)> script) { g_dialogs.push_back(std::move(script)); }
void ExpectFile(const CString& path) { g_files.push_back(path); }
void AnswerMessages(std::initializer_list<int> ids) { g_answers.insert(g_answers.end(), ids); }
std::vector<CString> TakeMessages() { return std::exchange(g_messages, {}); }
void SetDarkDesktop(bool dark) { UseDarkColors(dark); }
void SetFontScale(double scale) {
    QFont f = QApplication::font();
    // Dividing by the former scale keeps calls from adding up: going from 1.5 to 2 turns 15 points
    // into 20, not 30.
    f.setPointSizeF(f.pointSizeF() * scale / std::exchange(g_stand.fontScale, scale));
    QApplication::setFont(f);
}
// Handlers may post more work, so it goes round until nothing is waiting, but at least 3 times and
// at most 1000, which also ends a program that keeps posting.
void RunPending() {
    for (int i = 0; i < 1000; ++i) {
        QCoreApplication::processEvents();
        // processEvents() alone may leave objects given to deleteLater() alive, so they are
        // deleted explicitly.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        if (i > 1 && !PeekMessage(nullptr, {}, 0, 0xFFFF, false)) break;
    }
    // Cleared before it is thrown, so one failure is reported once.
    if (g_failure) std::rethrow_exception(std::exchange(g_failure, nullptr));
}
std::vector<int> UnknownIds(CWnd& w) {
    std::vector<int> all, unknown;
    // The window answers by calling the function in wParam for each id, with lParam as its first
    // argument. OnMessage is called directly, so the local vector is still there when the ids
    // arrive.
    MSG m{.hwnd = w.GetSafeHwnd(),
          .message = WM_LISTIDS,
          .wParam = WPARAM(+[](void* v, int id) { static_cast<std::vector<int>*>(v)->push_back(id); }),
          .lParam = LPARAM(&all)};
    w.OnMessage(m);
    for (int id : all)
        if (!w.GetDlgItem(id) && id > IDCANCEL) unknown.push_back(id);
    return unknown;
}
std::vector<CWnd*> OwnedBy(CWnd& w) {
    std::vector<CWnd*> owned;
    if (const Peer* owner = Find(w))
        for (const Peer* p : owner->children)
            if (p->popup && p->object) owned.push_back(p->object);
    return owned;
}

static std::vector<int> CrowdedNow(CWnd& w) {
    std::vector<const Peer*> shown;
    // Group boxes and panels are left out, as other controls may stand inside their area.
    for (const Peer* p : Find(w)->children)
        if (p->widget->isVisible() && p->kind != Native::GroupBox && p->kind != Native::Panel) shown.push_back(p);
    std::vector<int> crowded;
    for (const Peer* p : shown) {
        // A text that wraps has no fixed height: what counts is the height it needs at its present
        // width, and its width isn't tested.
        const bool wraps = (p->style & Note) || p->kind == Native::Banner || p->kind == Native::Notice;
        const bool cut = p->widget->height() < (wraps ? p->widget->heightForWidth(p->widget->width())
                                                      : p->widget->minimumSizeHint().height()) ||
                         (!wraps && p->widget->width() < p->widget->minimumSizeHint().width());
        // An overlap is found from both sides, so both ids are reported.
        const bool covered = std::any_of(shown.begin(), shown.end(), [&](const Peer* other) {
            return other != p && other->widget->parent() == p->widget->parent() &&  // else one of them may scroll
                   other->widget->geometry().intersects(p->widget->geometry());
        });
        if (cut || covered) crowded.push_back(p->id);
    }
    return crowded;
}
/// A list that was filled anew asks for its room by a timer of Qt's, so the layout is given time to follow.
std::vector<int> CrowdedIds(CWnd& w) {
    // Waits up to 25 times 20 ms, half a second; a layout that already fits returns without
    // waiting.
    for (int i = 0; i < 25 && !CrowdedNow(w).empty(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        RunPending();
    }
    return CrowdedNow(w);
}

void Screen::type(int id, const CString& text) {
    QWidget& e = *Need(w, id, "type into").widget;
    auto* combo = qobject_cast<QComboBox*>(&e);
    // A combo box passes its keys on to its line edit, so keys go to the control itself and only
    // the selection is made in the edit. A list without an edit field can't be typed into.
    QLineEdit* edit = combo ? combo->lineEdit() : qobject_cast<QLineEdit*>(&e);
    if (!edit || edit->isReadOnly()) Impossible("type into", id);
    const QPointer<QWidget> alive(&e);
    Focus(&e, true);
    // The first key replaces the old text. An empty text has no first key, hence the Delete below.
    edit->selectAll();
    if (text.empty()) Press(&e, Qt::Key_Delete);
    // Each key may close the window, so the control is checked before each one and before the
    // focus leaves it.
    for (const wchar_t c : text)
        if (alive) Press(&e, c == '\n' ? int(Qt::Key_Return) : int(towupper(wint_t(c))), Q(CString(1, c)));
    if (alive) Focus(&e, false);
    RunPending();
}
void Screen::paste(int id, const CString& text) {
    auto& e = Need<QLineEdit>(w, id, "paste into");
    if (e.isReadOnly()) Impossible("paste into", id);
    const QPointer<QLineEdit> alive(&e);
    Focus(&e, true);
    e.selectAll();
    // Replaces the selection in a single change, where type() causes one for each key.
    e.insert(Q(text));
    if (alive) Focus(&e, false);
    RunPending();
}
namespace {
struct Stroke {
    int code;
    QString text;
    Qt::KeyboardModifiers with;
};
// Splits a key into Qt's code, the text it enters and its modifiers, which are read before the
// mask removes them. Named keys come from the table; from VK_F1 on the distance counts, so VK_F5
// gives Key_F1 + 4. Only digits and letters carry text.
Stroke StrokeOf(UINT key) {
    const auto with = (key & Screen::WithCtrl ? Qt::ControlModifier : Qt::NoModifier) |
                      (key & Screen::WithAlt ? Qt::AltModifier : Qt::NoModifier) |
                      (key & Screen::WithShift ? Qt::ShiftModifier : Qt::NoModifier);
    key &= 0xFF;
    static constexpr std::pair<UINT, Qt::Key> others[] = {
        {VK_RETURN, Qt::Key_Return}, {VK_ESCAPE, Qt::Key_Escape},      {'\t', Qt::Key_Tab},
        {8, Qt::Key_Backspace},      {Screen::PageUp, Qt::Key_PageUp}, {Screen::PageDown, Qt::Key_PageDown},
        {Screen::Up, Qt::Key_Up},    {Screen::Down, Qt::Key_Down}};
    const auto other = std::ranges::find(others, key, &std::pair<UINT, Qt::Key>::first);
    const bool isText = (key >= '0' && key <= '9') || (key >= 'A' && key <= 'Z');
    const int code = other != std::end(others) ? int(other->second)
                     : key >= VK_F1            ? int(Qt::Key_F1 + key - VK_F1)
                                               : int(key);
    return {code, isText ? QString(QChar(key)).toLower() : QString(), with};
}
}  // namespace
void Screen::key(int id, UINT key) {
    const Stroke s = StrokeOf(key);
    Peer& p = Need(w, id, "press a key in");
    p.chosen = true;
    Press(p.widget, s.code, s.text, s.with);
    RunPending();
}
static QWindow& FocusWindow() {
    // A window that was just opened may get the focus only through events that are still waiting.
    RunPending();
    if (!QGuiApplication::focusWindow()) throw std::runtime_error("no window has the focus");
    return *QGuiApplication::focusWindow();
}
void StrayKey(UINT key) {
    const Stroke s = StrokeOf(key);
    FocusWindow();
    for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease})
        if (QWindow* window = QGuiApplication::focusWindow()) qt_handleKeyEvent(window, type, s.code, s.with, s.text);
    RunPending();
}
void HeldKey(UINT key) {
    const Stroke s = StrokeOf(key);
    // The release comes first and the press last, the reverse of Press, so the key is still down
    // at the end.
    for (const auto type : {QEvent::KeyRelease, QEvent::KeyPress}) {
        QKeyEvent e(type, s.code, s.with, s.text);
        e.setTimestamp(1);
        QSpontaneKeyEvent::setSpontaneous(&e);
        // sendEvent() would clear the spontaneous flag that was just set, so the event goes to
        // notify() directly.
        qApp->notify(&FocusWindow(), &e);
    }
    RunPending();
}
void Screen::click(int id) {
    auto& b = Need<QAbstractButton>(w, id, "click");
    const QPointer<QAbstractButton> alive(&b);
    if (b.focusPolicy() & Qt::ClickFocus) b.setFocus(Qt::MouseFocusReason);
    MSG down{.hwnd = w.GetDlgItem(id)->GetSafeHwnd(), .message = WM_LBUTTONDOWN};
    // click() sends no mouse events, so the button-down message is dispatched first for handlers
    // that wait for it. They may destroy the button, hence the check after it.
    DispatchMessage(down);
    if (alive) b.click();
    RunPending();
}
void Screen::pick(int id, const CString& text) {
    Peer& p = Need(w, id, "pick in");
    const int i = w.Item<CTextList>(id) ? w.Item<CTextList>(id)->FindStringExact(text) : -1;
    if (i < 0) Impossible("pick '" + ToUtf8(text) + "' in", id);
    Focus(p.widget, true);
    if (auto* c = qobject_cast<QComboBox*>(p.widget)) {
        c->setCurrentIndex(i);
        // Setting the index in code doesn't emit activated(), as a user's choice does, so it is
        // emitted by hand.
        emit c->activated(i);
    } else
        static_cast<QListWidget*>(p.widget)->setCurrentRow(i);
    RunPending();
}
void Screen::date(int id, int year, int month, int day) {
    auto& e = Need<QDateTimeEdit>(w, id, "set a date in");
    Focus(&e, true);
    e.setDate(QDate(year, month, day));
    RunPending();
}
void Screen::tab(const CString& title) {
    auto& tabs = Need<QTabBar>(w, ID_TABS, "choose a tab of");
    for (int i = 0; i < tabs.count(); ++i)
        if (FromQ(tabs.tabText(i)) == title) {
            tabs.setCurrentIndex(i);
            return RunPending();
        }
    Impossible("choose tab '" + ToUtf8(title) + "' of", ID_TABS);
}
static QAction* MenuAction(CWnd& frame, int id) {
    for (QMenu* m : Find(frame)->widget->findChildren<QMenu*>())
        for (QAction* a : m->actions())
            if (a->data().toInt() == id) {
                // Handlers that bring a menu up to date run as it opens. The signal gives them
                // that chance before the action's state is read or the action is triggered.
                emit m->aboutToShow();
                return a;
            }
    throw std::runtime_error("no menu command " + std::to_string(id));
}
void Screen::menu(int id) {
    QAction* a = MenuAction(w, id);
    if (!a->isEnabled()) Impossible("choose menu command", id);
    a->trigger();
    RunPending();
}
bool Screen::menuEnabled(int id) { return MenuAction(w, id)->isEnabled(); }
CRect Screen::openMenu(int id) {
    auto& menu = *qobject_cast<QMenu*>(MenuAction(w, id)->parent());
    auto& bar = *qobject_cast<QMenuBar*>(menu.parent());
    const QRect title = bar.actionGeometry(menu.menuAction());
    const QPointF at = title.center(), onScreen = bar.mapToGlobal(at);
    QMouseEvent press(QEvent::MouseButtonPress, at, onScreen, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(&bar, &press);
    RunPending();
    if (!menu.isVisible()) Impossible("open the menu of", id);
    // Measured from the point just under the title's lower left corner, so a menu that opens right
    // there has left and top 0.
    const QRect place = menu.geometry().translated(-bar.mapToGlobal(title.bottomLeft() + QPoint(0, 1)));
    menu.close();
    RunPending();
    // QRect's right and bottom are the last pixels inside: a menu 100 wide at 0 has right 99, and
    // the CRect gets 100.
    return {place.left(), place.top(), place.right() + 1, place.bottom() + 1};
}
// Unlike Need, this also finds controls that are hidden or disabled, so their state can be read.
static CWnd& Get(CWnd& w, int id) {
    CWnd* c = w.GetDlgItem(id);
    if (!c) throw std::runtime_error("no control " + std::to_string(id));
    return *c;
}
CString Screen::text(int id) { return Get(w, id).GetWindowText(); }
bool Screen::shown(int id) { return Get(w, id).IsShown(); }
bool Screen::enabled(int id) { return Get(w, id).IsWindowEnabled(); }
CString Screen::buttonWithFocus() {
    QWidget* window = Find(w)->widget->window();
    const auto* button = qobject_cast<const QAbstractButton*>(window->focusWidget());
    const auto* answer = qobject_cast<const QPushButton*>(button);
    // In a modal window the default button gives an empty text, as does a focus that isn't on a
    // button.
    return button && !(window->isModal() && answer && answer->isDefault()) ? FromQ(button->text()) : L"";
}
void Screen::close() {
    // A window inside a frame is closed through that frame; a top-level window, or one without a
    // frame, is closed itself.
    CWnd* frame = Find(w)->widget->isWindow() ? nullptr : w.GetParentFrame();
    Find(frame ? *frame : w)->widget->close();
    RunPending();
}
void Screen::shot(const char* name) {
    // Without this variable in the environment no picture is taken, and the window isn't touched.
    const char* folder = std::getenv("CORVANE_SHOTS");
    if (!folder) return;
    QWidget* native = Find(w)->widget;
    // A top-level window that isn't shown yet is first given its size and shown, so that its
    // layout is done before the picture is saved.
    if (native->isWindow() && native->isHidden()) {
        native->adjustSize();
        native->show();
    }
    RunPending();
    std::filesystem::create_directories(folder);
    w.SavePicture(std::string(folder) + "/" + name + ".png");
}
