// Screens are opened by name; the connected transmitter decides which class that is. A screen offers itself in its own
// .cpp file, so that nobody has to include it:
//   static const OfferScreen<DiagnosticInfo> kOffer("DiagnosticInfo");
// data/client/screens.txt says which models show it.
#pragma once
#include "platform/ui/document.h"
#include "shared/qorfault/resultcodes.h"
#include <map>

class QorMultiDocTemplate;

/// How objects of a screen's class are made.
struct ScreenMaker {
    std::unique_ptr<CDialog> (*dialog)() = nullptr;  ///< null while the program has no such class
    std::unique_ptr<CFormView> (*view)() = nullptr;  ///< views only
};
void Offer(std::string_view screenClass, ScreenMaker);
const std::map<std::string_view, ScreenMaker>& GetOfferedScreens();
ScreenMaker FindViewClassByName(std::string_view screenClass);

template <class Screen>
struct OfferScreen {
    explicit OfferScreen(const char* screenClass) {
        ScreenMaker maker{[] { return std::unique_ptr<CDialog>(new Screen); }};
        if constexpr (std::is_base_of_v<CFormView, Screen>)
            maker.view = [] { return std::unique_ptr<CFormView>(new Screen); };
        Offer(screenClass, maker);
    }
};

// ---- Views
DWORD RegisterDocTemplates();  ///< once, when the main frame stands
/// Null when the connected transmitter has no such screen. "Connect" is there without one.
QorMultiDocTemplate* FindTemplateByViewName(const CString& screen);
/// Opens the connected transmitter's screen of that name, or shows it again; nothing happens when it has none. A dialog
/// runs until it is closed. A view's constructor may throw a QorErrorHolder: it is reported.
void OpenScreen(const CString& screen);
void CloseViewsOfTemplate(const QorMultiDocTemplate&);
void CloseAllViews();     ///< without asking
bool MayCloseAllViews();  ///< asks what the close box of each of them asks, up to the first No

// ---- Pages and dialogs
DWORD CreateScreenObject(const CString& screen, std::unique_ptr<CDialog>& out);
/// The connected transmitter's page or dialog of that name, of a certain base class.
template <class Base>
DWORD CreateScreenObject(const CString& screen, std::unique_ptr<Base>& out) {
    std::unique_ptr<CDialog> any;
    if (const DWORD result = CreateScreenObject(screen, any)) return out.reset(), result;
    out.reset(dynamic_cast<Base*>(any.get()));
    if (!out) return QOR_E_UNEXPECTED_DIALOG_TYPE;
    any.release();
    return 0;
}
void RunDialogByName(const CString& screen);  ///< or says that there is none
void SayNotYetImplemented();
