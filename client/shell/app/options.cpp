/*
 * Runs the Options dialog, which edits two settings kept in different places: the error log switch
 * in the application object and the language in the profile. OnInitDialog loads both into the
 * controls and OnOK stores them; the dialog stays open if the language can't be stored.
 */
#include "client/shell/app/options.h"
#include "client/shell/app/app.h"
#include "client/shell/app/language.h"
#include "client/shell/app/pictures.h"
#include "client/shell/app/texts.h"
#include "platform/base/registry.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qortools/messagebox.h"
#include "shared/qorwidgets/qorbutton.h"
#include "shared/qorwidgets/qorcombo.h"

namespace {
enum : int { ErrorLog = 1109, Language = 1115 };
constexpr Line kLines[] = {
    Row({10, L"L&anguage"}, Ctl<QorCodeCombo>(Language)),
    Box(1111, L"&Log Files:"),
    Row(Ctl<QorButton>(ErrorLog, L"&Error Log On")),
    EndBox(),
    Buttons(Ctl<CButton>(IDOK, L"OK", Default), Ctl<CButton>(IDCANCEL, L"Cancel")),
};
constexpr DialogTemplate kDialog{313, L"Options", kLines};
// Each number serves both as the entry's code in the list and as the stored profile value.
constexpr LCID kLanguages[] = {1031, kEnglish, 1036, 2052};
}  // namespace

COptions::COptions() : CDialog(kDialog) {}

bool COptions::OnInitDialog() {
    CDialog::OnInitDialog();
    SetIcon(PictureProgram);
    Item<QorButton>(ErrorLog)->Display(App().errorLogOn ? L"1" : L"0");
    auto* languages = Item<QorCodeCombo>(Language);
    for (const LCID id : kLanguages) languages->AddMyEntry(GetNativeLanguageName(id), int(id));
    languages->Display(Format(L"%d", GetProfileInt(kLanguageSection, kLanguageEntry, kEnglish)));
    return true;
}
void COptions::OnOK() {
    App().errorLogOn = Item<QorButton>(ErrorLog)->GetCheck() != 0;
    // The language is written only if the user has changed the list, so a plain OK neither writes
    // it nor asks for a restart.
    if (const auto* languages = Item<QorCodeCombo>(Language); languages->IsHot()) {
        const int chosen = int(languages->GetCode(languages->GetCurSel()));
        // Stored before it is loaded: after a failed write the running program keeps its language.
        if (FAILED(WriteProfileInt(kLanguageSection, kLanguageEntry, chosen))) {
            CreateQorError(QOR_W_REGISTRY_WRITE_FAILED)->ReportError();
            return;
        }
        LoadLanguageResources(chosen);
        QorUtility::QorMessageBox({}, IDS_RESTART_FOR_LANGUAGE, {}, MB_ICONEXCLAMATION);
    }
    CDialog::OnOK();
}
