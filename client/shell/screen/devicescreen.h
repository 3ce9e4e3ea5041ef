// What views, dialogs and pages of a transmitter share: values come in, the refresh goes round, changes go out.
#pragma once
#include "client/device/delivery/messages.h"
#include "client/device/delivery/requestqueue.h"
#include "client/device/group/screengroup.h"
#include "client/shell/screen/grouphelper.h"
#include "client/shell/screen/pageof.h"
#include "client/shell/screen/typedunits.h"
#include "client/shell/screen/windowupdater.h"
#include <set>

/// What is read once a write has succeeded.
enum class After {
    ReadBack,       ///< the registers written
    AwaitNextScan,  ///< the same; a scan brings what the write changed besides
    RereadGroup,    ///< the whole group too, for what the write changed besides
    Nothing         ///< but for a while older values aren't shown
};
struct ApplyOptions {
    bool confirm = true;
    int pauseMs = 0;  ///< registers one by one, with this pause after each
    After after = After::ReadBack;
    std::vector<int> except = {};  ///< controls that are checked, but stay hot for a write of their own
    Expected meantFor = {};        ///< all that is written relies on this entry, or unit
};
/// Of one Apply. A failure has been reported, and what wasn't confirmed is still hot.
enum class Applied { Nothing, Declined, Failed, Written };

/// The processing token for the user's action; a message says why, should it take longer. Whoever holds it opens no
/// message box: other screens would run under it.
ProcessingToken TakeToken(CWnd* owner);

/// A second base of a screen's window class, whose OnMessage calls OnDeviceMessage.
class DeviceScreen {
protected:
    DeviceScreen(CWnd& window, DWORD contextId, ScreenGroup<>);
    ~DeviceScreen() = default;
    QorGroup* GetGroup() const { return m_group.get(); }
    virtual std::vector<QorGroup*> GetShownGroups() const { return {GetGroup()}; }  ///< for a screen with several
    bool OnDeviceMessage(MSG&);
    void Report(DWORD result) const;       ///< with the screen's context; nothing for 0
    void ReportWrite(DWORD result) const;  ///< the same of settings: they may have arrived, and may be sent again

    /// Then the group's slots are renewed, which may take seconds.
    void ShowValues(QorGroup&, bool changedOnly);

    // ---- Values. The token has gone back before these two are called, so they may write.
    virtual void OnNews() { OnValuesShown(); }  ///< for the bases, which end with OnValuesShown
    virtual void OnValuesShown() {}             ///< after each arrival, also of a part

    // ---- The refresh, if the group NeedsRefresh: request, answer, pause, request. One is under way at a time.
    void ShowFirstValues();     ///< after the group's start: what that has read, and the cycle begins
    void PostRefreshRequest();  ///< begins the cycle or cuts its pause short, for instance for another index
    DWORD RefreshNow();         ///< the same, but reads and shows before it returns; answers the first failure
    void StopRefresh();         ///< one under way ends after its step; the group reads no steps until the next of these
    /// After an action: what these controls show is outdated. They are grey until they have been read, which begins at
    /// once. None: all of the screen's.
    void ReadAnew(const std::set<int>& controls = {});

    // ---- The user's changes
    bool AskBeforeWrite();  ///< false, too, when the window has gone meanwhile
    /// Asks, writes the hot controls, shows what the transmitter has then, and reports a failure.
    Applied ApplyChanges(ApplyOptions = {});
    DWORD Write(const ApplyOptions&);  ///< no more than that: no question, no check, no report
    /// With the token, before numbers go out that no item holds: drops what was typed in another unit than the present
    /// one, and answers QOR_E_UNIT_CHANGED; also when `meantFor` isn't met.
    DWORD CheckUnits(const Expected& meantFor = {});
    void DropOutdatedEdits();  ///< when values have come: the same with the units that the group has now, and a notice

    /// In WM_DESTROY. A worker may go on with the screen's groups for a while (ScreenGroup); nothing is shown any more.
    void BeginClosing();
    bool IsClosing() const { return m_isClosing; }

    QorWindowUpdater m_updater;
    QorGroupHelper m_helper;
    TypedUnits m_units;
    const DWORD m_contextId;

private:
    enum : UINT { RefreshTimer = 200, IdentityTimer = 290 };
    void BeginShowing();
    /// Over HART no measurement looks live that is older than 15 s. Reading a configuration page may take longer.
    void ShowAges(QorGroup&);
    void DropIfSilent(QorGroup&);
    void ShowChanged(LPARAM group);
    void OnRefreshEnded(DWORD pauseMs);
    void DoubtValuesBeneathEdits();
    void ReadAll();

    const ScreenGroup<> m_group;
    CWnd& m_screen;
    bool m_isClosing = false, m_isShowing = false, m_isRequested = false, m_isRequestedAgain = false;
};
