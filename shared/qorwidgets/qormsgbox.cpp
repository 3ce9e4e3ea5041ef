/*
 * Shows the program's message boxes. The low bits of the type pick a button set, from which the
 * content's constructor builds the rows for message, buttons and an optional check box before
 * CDialog takes the template. Input is ignored for the first moments; then a click or an
 * underlined letter goes to OnButton, which adds the check box's bit to the answer. A static
 * initializer installs the functions, so start-up code needn't call anything here.
 */
#include "shared/qorwidgets/qormsgbox.h"
#include "platform/base/letters.h"
#include "platform/ui/app.h"
#include "platform/ui/ending.h"
#include "platform/ui/messagebox.h"
#include "shared/qortools/messagebox.h"
#include "shared/qortools/texts.h"
#include <algorithm>

namespace {
enum : int { IDC_ICON = 1000, IDC_TEXT = 1001, IDC_HELP = 300, IDC_CHECK = 5555 };
enum : int { TryAgain = 10, Continue = 11, Skip = 14, SkipAll = 15, IgnoreAll = 16, YesAll = 19, NoAll = 20 };

struct Set {
    // Unused places are 0 and are skipped when the row is built.
    int buttons[5];
    int escape;     ///< 0: Escape and the close box do nothing
    int usual = 0;  ///< the default button when the caller names none; 0: the first
};
// The index is `type & 0xF`, so there must be 16 rows: the last six keep any odd type inside the
// table.
constexpr Set kSets[16] = {
    {{IDOK}, IDOK},
    {{IDOK, IDCANCEL}, IDCANCEL},
    {{IDABORT, IDRETRY, IDIGNORE}, 0},
    {{IDYES, YesAll, IDNO, NoAll, IDCANCEL}, IDCANCEL, IDNO},
    {{IDYES, YesAll, IDNO, NoAll}, IDNO, IDNO},  // what loses or changes something needs a Yes
    {{IDRETRY, IDCANCEL}, IDCANCEL},
    {{IDCANCEL, TryAgain, Continue}, IDCANCEL},
    {{Continue, IDABORT}, 0},
    {{Skip, SkipAll, IDCANCEL}, IDCANCEL},
    {{IDIGNORE, IgnoreAll, IDCANCEL}, IDCANCEL},
    {{IDOK}, 0},
    {{IDOK}, 0},
    {{IDOK}, 0},
    {{IDOK}, 0},
    {{IDOK}, 0},
    {{IDOK}, 0},
};
constexpr struct {
    int button;
    DWORD text;
} kCaptions[] = {{IDOK, 9001},     {IDCANCEL, 9002}, {IDIGNORE, 9003},  {IDRETRY, 9004},  {IDABORT, 9005},
                 {IDC_HELP, 9006}, {IDYES, 9007},    {IDNO, 9008},      {Continue, 9009}, {YesAll, 9013},
                 {NoAll, 9014},    {TryAgain, 9015}, {IgnoreAll, 9017}, {Skip, 9018},     {SkipAll, 9019}};
constexpr struct {
    DWORD flag, text;
} kChecks[] = {
    {QorMsgBoxTemplate::DontAsk, 9010}, {QorMsgBoxTemplate::DontTell, 9011}, {QorMsgBoxTemplate::DontShow, 9012}};

/// Keys and clicks before it were meant for what the box covers.
constexpr UINT kNoticedTimer = 1, kNoticedMs = 400;

CString Text(DWORD id) { return LoadString(QorUtility::GetResourceInstance(), id); }

/// The system's own box is for what must be read even when nothing of ours works.
int ShowBox(HWND owner, const CString& text, const CString& caption, DWORD type) {
    if ((type & MB_ICONSTOP) && (type & MB_SYSTEMMODAL)) return SystemMessageBox(owner, text, caption, type);
    if (!(type & QorMsgBoxTemplate::NoSound)) Beep();
    return QorMsgBoxTemplate(text, caption, type).ShowOver(owner);
}
QorUtility::MessageBoxFunction g_without = nullptr;  // a program without windows
// The comma operator runs both installations during static initialization. What the second one
// returns is kept for Show to use while there is no application object.
const bool g_installed =
    (InstallMessageBox(ShowBox), g_without = QorUtility::SetMessageBoxFunction(QorMsgBoxTemplate::Show), true);
}  // namespace

int QorMsgBoxTemplate::Show(HWND owner, const CString& text, const CString& caption, DWORD type) {
    return AfxGetApp() ? ShowMessageBox(owner, text, caption, type) : g_without(owner, text, caption, type);
}

int QorMsgBoxTemplate::ShowOver(HWND owner) {
    SetOwner(owner, m_type & Foreground);
    return DoModal();
}

Control QorMsgBoxContent::Button(int id, bool isDefault) {
    // The result of the search is used unchecked, so a button needs its row in kCaptions before it
    // can go into kSets.
    const auto caption =
        std::find_if(std::begin(kCaptions), std::end(kCaptions), [&](auto& c) { return c.button == id; });
    // The control keeps a pointer into the string. A deque leaves its elements in place when it
    // grows at the end, which a vector wouldn't.
    return Ctl<CButton>(id, texts.emplace_back(Text(caption->text)).c_str(), isDefault ? Default : 0u);
}
QorMsgBoxContent::QorMsgBoxContent(const CString& text, const CString& caption, DWORD type)
    : dialog(DialogTemplate::Of(0, L"", {})) {
    // The caption must be the first text, since the template takes it from texts.front() below.
    texts.push_back(caption.empty() && AfxGetApp() ? AfxGetApp()->m_name : caption);
    texts.push_back(text.substr(0, 1023));
    const Control shown{IDC_TEXT, texts.back().c_str(), Note | Wide};
    lines.push_back(type & 0xF0 ? Row(Ctl<CPicture>(IDC_ICON), shown) : Row(shown));
    std::vector<int> ids;
    // The buttons for all are left out unless the caller's flag asks for them, so positions in
    // `ids` depend on the flags.
    for (const int id : kSets[type & 0xF].buttons)
        if (id && (id != YesAll || type & QorMsgBoxTemplate::YesToAll) &&
            (id != NoAll || type & QorMsgBoxTemplate::NoToAll))
            ids.push_back(id);
    if (type & QorMsgBoxTemplate::WithHelp) ids.push_back(IDC_HELP);
    // Bits 8 to 11 name the default button by its position, and 0 counts as none named. For type 4
    // without further flags `ids` is Yes, No: with 0 the usual IDNO is found at 1, so No is the
    // default. With YesToAll it stands at 2. A position beyond the row, such as 3 among two
    // buttons, falls back to the first.
    const std::size_t named = type >> 8 & 0xF;
    const auto usual = std::ranges::find(ids, kSets[type & 0xF].usual);
    const std::size_t wanted = named || usual == ids.end() ? named : std::size_t(usual - ids.begin());
    const std::size_t chosen = wanted < ids.size() ? wanted : 0;
    Line buttons{Line::centered, {}, nullptr, 0};
    for (std::size_t i = 0; i < ids.size(); ++i) buttons.cells[i] = Button(ids[i], i == chosen);
    // The buttons must stay the second row: OnInitDialog and PreTranslateMessage look for them in
    // lines[1].
    lines.push_back(buttons);
    for (const auto& c : kChecks)
        if (type & c.flag) {
            lines.push_back(Row(Ctl<CCheckBox>(IDC_CHECK, texts.emplace_back(Text(c.text)).c_str())));
            // One check box at most: the first flag in the order of kChecks wins, and OnButton
            // searches in the same order.
            break;
        }
    dialog.caption = texts.front().c_str();
    dialog.lines = lines;
}

bool QorMsgBoxTemplate::OnInitDialog() {
    CDialog::OnInitDialog();
    SetFrame(kSets[m_type & 0xF].escape, m_type & Topmost);
    if (auto* icon = Item<CPicture>(IDC_ICON)) {
        const DWORD kind = m_type & 0xF0;
        const bool known = kind == MB_ICONSTOP || kind == MB_ICONQUESTION || kind == MB_ICONINFORMATION;
        // Other icon bits show the exclamation mark.
        icon->SetPicture(int(known ? kind : MB_ICONEXCLAMATION));
    }
    for (const Control& c : lines[1].cells)
        if (c.style & Default) GetDlgItem(c.id)->SetFocus();
    SetTimer(kNoticedTimer, kNoticedMs);
    // False tells the dialog that the focus has been set already, so the default button keeps it.
    return false;
}
bool QorMsgBoxTemplate::OnMessage(MSG& m) {
    if (On(m, this).Timer(kNoticedTimer, &QorMsgBoxTemplate::OnNoticed)) return true;
    const int id = int(m.wParam & 0xFFFF);
    // Cancel is left to CDialog, and a click on the check box mustn't end the box.
    if (m.message != WM_COMMAND || m.reflected || m.wParam >> 16 != BN_CLICKED || id == IDCANCEL || id == IDC_CHECK)
        return CDialog::OnMessage(m);
    OnButton(id);
    return true;
}
void QorMsgBoxTemplate::OnNoticed() {
    KillTimer(kNoticedTimer);
    m_isNoticed = true;
}
/// A button's underlined letter works without Alt, too.
bool QorMsgBoxTemplate::PreTranslateMessage(MSG& m) {
    const bool isTyped = m.message == WM_KEYDOWN && m.wParam != VK_RETURN && m.wParam != VK_ESCAPE;
    // Setting the timer again restarts the wait: a key after 300 ms moves its end to 700 ms.
    // Return and Escape are swallowed without prolonging it.
    if (!m_isNoticed && isTyped) SetTimer(kNoticedTimer, kNoticedMs);  // he is still typing into a field
    if (!m_isNoticed) return true;
    if (m.message != WM_KEYDOWN) return false;
    for (const Control& c : lines[1].cells) {
        const std::wstring_view caption = c.id ? c.text : L"";
        const std::size_t mark = caption.find(L'&');
        const std::wstring_view letter = mark == caption.npos ? L"" : caption.substr(mark + 1, 1);
        // The virtual key code of a letter is its capital, so a caption "&Yes" answers to the key
        // 0x59, with or without Shift.
        if (letter.empty() || WPARAM(CapitalLetter(letter[0])) != m.wParam) continue;
        OnButton(c.id);
        return true;
    }
    return false;
}
void QorMsgBoxTemplate::OnButton(int id) {
    if (id == IDC_HELP) {
        AfxGetApp()->WinHelp(0);
        // Help leaves the box open.
        return;
    }
    int answer = id;
    const auto* check = Item<CButton>(IDC_CHECK);
    for (const auto& c : kChecks)
        if (m_type & c.flag) {
            // The bits lie far above the button numbers, so the caller can separate them: IDYES,
            // which is 6, with DontAsk ticked gives 0x01000006.
            if (check && check->GetCheck()) answer += int(c.flag);
            break;
        }
    EndDialog(answer);
}
void QorMsgBoxTemplate::OnCancel() {  // the check box isn't read
    // A set whose escape is 0 stays open, except while the program is ending: then the box gives
    // way with IDCANCEL.
    if (const int answer = IsProgramEnding() ? IDCANCEL : kSets[m_type & 0xF].escape) EndDialog(answer);
}
