// Drives screens by control id, the way a user does, without a display. Throws when the user could not do it.
#pragma once
#include "platform/ui/app.h"
#include "platform/ui/dialog.h"

struct Screen {
    CWnd& w;
    void type(int id, const CString& text);   ///< replaces the text; '\n' is the Enter key
    void paste(int id, const CString& text);  ///< with the mouse, no key
    enum : UINT { PageUp = 33, PageDown, Up, Down, WithCtrl = 0x100, WithAlt = 0x200, WithShift = 0x400 };
    void key(int id, UINT key);           ///< VK_..., one of these or a capital letter, and what is held with it
    void click(int id);                   ///< also twice: a list's selected entry
    void doubleClick(int id);             ///< a list's selected entry; the second half is a ClickAgain
    void wheel(int id, int notches = 1);  ///< turned over the control; negative: towards the user
    void pressWheel(int id);              ///< the middle button, which pastes what was selected last
    void touch(int id, int down = 0);     ///< with a finger that moves on by so many pixels
    void pick(int id, const CString& text);
    void date(int id, int year, int month, int day);
    void tab(const CString& title);  ///< of a property sheet
    void menu(int id);               ///< of a frame; opens the menu first
    bool menuEnabled(int id);
    CRect openMenu(int id);  ///< where the menu with this command opens, from its title's lower left corner
    CString text(int id);
    bool shown(int id);
    bool enabled(int id);
    CString buttonWithFocus();    ///< that Space would press; empty: none, or a dialog's default button
    void close();                 ///< the close box
    void shot(const char* name);  ///< a picture for people, in the folder that $CORVANE_SHOTS names
};
void ClickAgain();                            ///< at once and in the same place, whatever is there now
void TouchBelow(int distance, int down = 0);  ///< the last place, such as the list that it has opened
void StrayKey(UINT key);                      ///< as Screen::key; goes wherever the focus is
void HeldKey(UINT key);                       ///< a repetition, as X tells it
void RunPending();                            ///< rethrows what a handler threw
std::vector<int> UnknownIds(CWnd&);           ///< ids in the message rules that the dialog lacks
std::vector<int> CrowdedIds(CWnd&);  ///< shown controls that lie over another one or are too small for their text
std::vector<CWnd*> OwnedBy(CWnd&);   ///< its windows of their own, such as a notice
void AdvanceClock(UINT ms);          ///< runs the timers that fall due

void ExpectDialog(std::function<void(CWnd&)>);         ///< answers the next modal dialog; it must be closed in the end
void ExpectFile(const CString& path);                  ///< answers the next file dialog; empty: Cancel
inline constexpr const wchar_t* kProposedFile = L"?";  ///< for ExpectFile
void AnswerMessages(std::initializer_list<int>);       ///< of the next message boxes; the others get their first button
std::vector<CString> TakeMessages();                   ///< texts of the boxes since the last call

/// Takes the place of a user for the application beside it, while it lives. A modal dialog that no ExpectDialog awaits
/// is an error, not a hang.
struct TestUser {
    TestUser();
    TestUser(const TestUser&) = delete;
    ~TestUser();
};
struct TestApp : CWinApp {
    TestUser user;
};
void SetDarkDesktop(bool);
void SetFontScale(double);  ///< of all dialogs that open from now on
