// The frame of both wizards. Their five pages share one Verification, and know nothing of each other.
#pragma once
#include "client/shell/page/configpage.h"
#include "client/verification/evaluation/meterkind.h"
#include "client/verification/records/database.h"
#include "platform/base/messagebox.h"
#include "platform/base/time.h"
#include "platform/ui/chart/chart.h"

/// What the pages hand on. Each method adds its test and what leads to it.
struct Verification {
    CFcfvDBIF database;
    MeterKind meter;
    bool isViewing = false;      ///< stored results in place of a new test
    std::optional<Chart> chart;  ///< from the results to the report
};

/// Only the page that is shown reads from the transmitter: on a slow line the others would take its time.
class WizardPage : public ConfigPage {
public:
    enum Place { MeterPlace, DefinitionPlace, RunPlace, ResultsPlace, ReportPlace };
    WizardPage(const DialogTemplate&, Verification&, ScreenGroup<> = {});
    virtual void OnWizardClosed() {}  ///< after Finish and Cancel alike, on every page; the windows have gone

protected:
    /// The group has just been read, at an arrival on the page or later; false when the page can't do without
    /// something that is missing.
    virtual bool OnRead() { return true; }
    virtual void OnEnter() {}                       ///< at each arrival, from either side
    virtual bool OnLeaveForward() { return true; }  ///< the controls' data have been taken; false: the page stays
    bool EnsureRead();                  ///< asks once more for what is missing, and says so if the page needs it
    bool IsMissing(int control) const;  ///< the transmitter has the value, but hasn't told it
    void ForgetRead() { m_isRead = false; }
    bool m_isReadOnArrival = false;  ///< also without a subscription

    void AllowNext(bool);
    void GoTo(Place);
    void SetLight(int control, int picture) { Item<CPicture>(control)->SetPicture(picture); }
    int Say(const CString& text, DWORD type = MB_ICONEXCLAMATION, DWORD caption = 0);

    bool OnSetActive() override;
    bool OnWizardNext() override;
    bool OnWizardBack() override;
    bool OnQueryCancel() override;

private:
    bool Read();
    bool ReadGaps();
    void Rest();
    Verification& m_verification;
    bool m_isRead = false;
};

using WizardPages = std::array<std::unique_ptr<WizardPage>, 5>;  ///< by their places
/// Opens the database, or reports that it can't, and shows the pages.
void RunWizard(Verification&, const WizardPages&);

CString Trimmed(CString);
/// A number in the user's format; not a number when the text isn't wholly one.
float ParseUserNumber(const CString&);
TIMESTAMP ToTimestamp(const SYSTEMTIME&);
