// The base of every page that shows a group: configuration, status and wizards. A page is its rows and its rules
// (UpdateControls); reading, polling, Enter, OK, the tab's colour and the write are here.
#pragma once
#include "client/device/delivery/lineuse.h"
#include "client/shell/screen/advice.h"
#include "client/shell/screen/devicescreen.h"
#include "client/shell/screen/rows.h"
#include "platform/ui/sheet.h"
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>

class QorButton;
class QorCodeCombo;
class QorEdit;
class QorTransmitter;

/// Questions and progress windows serve messages, so a page's window may go while its handler runs. Held by a
/// shared_ptr, the page lives until the handler has ended, and that ends at its next write or use of a control.
class ConfigPage : private TemplateWithAdvice,
                   public CPropertyPage,
                   protected DeviceScreen,
                   public std::enable_shared_from_this<ConfigPage> {
public:
    enum : int { ApplyButton = 1874 };
    using Ids = std::vector<int>;
    /// `contextId`: the text that names the page in its errors. The tab shows the template's caption.
    ConfigPage(const DialogTemplate&, DWORD contextId, ScreenGroup<> = {});
    bool OnMessage(MSG&) final;

    using DeviceScreen::GetGroup;
    bool IsHot() const;             ///< it has edits that aren't written, bound to an item or its own
    void RestoreEditedFields();     ///< drops them
    bool IsAwaitingValues() const;  ///< grey ones, which a write may have changed
    bool IsBusy() const { return m_handlers > 0; }
    /// Set by a verification while its results aren't saved: Cancel asks first.
    static inline bool isVerificationDataHeld = false;

protected:
    // ---- What a page may override
    /// `return bool(On(m, this)...)`. An edit of a data-bound control needs no rule: UpdateControls follows anyway.
    virtual bool OnPageMessage(MSG&) { return false; }
    /// The page's rules. Runs after each edit, arrival of values, activation and write; never inside itself.
    virtual void UpdateControls() {}
    virtual void UpdateTabColor();    ///< yellow with an edit
    void OnValuesShown() override {}  ///< before the rules; also while the page opens, so it opens no box
    /// Enter, Apply and OK. After Declined or Failed an override does nothing further.
    virtual Applied Apply() { return ApplyChanges(); }
    virtual CString GetReadingText() const;  ///< stands while the page is read over a slow line
    virtual void Cleanup() {}                ///< the window is about to go; no values arrive any more

    bool OnInitDialog() override;  ///< starts the group: prepare before
    bool OnSetActive() override;   ///< reads and shows it, each time: other pages may have changed it
    bool OnKillActive() override;
    bool OnQueryCancel() override;
    void OnOK() override;
    void OnCancel() override;

    // ---- Rules, for UpdateControls. A control is enabled (shown) when all rules allow it; one without an item, or one
    // that the template disables, never. An edit is dropped when its control becomes disabled or hidden.
    void EnableIf(bool, const Ids&);
    void ShowIf(bool, const Ids&);
    Ids RowsOf(const Ids& ids) const { return ::RowsOf(GetTemplate(), ids); }
    /// Never written together: an edit of one disables the other. What is typed in the other is meant for the unit or
    /// variable chosen in the one: should that become another, the edit is dropped.
    void Lock(const Ids& one, const Ids& other);
    struct Bit {
        int box;
        DWORD mask;
    };
    /// Check boxes for bits of the register that a hidden edit is bound to. Bits without a box stay as they were read.
    void Bits(int word, std::span<const Bit>);
    /// Controls that need no item, since the page itself serves them; also in a constructor. `sources`: they show what
    /// these hold, and can't be used while the transmitter refuses to tell one of them.
    void Own(const Ids&, const Ids& sources = {});

    // ---- Controls
    QorEdit& Edit(int id) const;
    QorCodeCombo& Combo(int id) const;
    QorButton& CheckBox(int id) const;
    int CodeOf(int combo) const;  ///< -1 without a selection
    bool IsChecked(int box) const;
    bool IsHot(const Ids&) const;  ///< any of them
    bool HasItem(int control) const;
    void Propose(int edit, const CString&);  ///< a computed value, for the next write; nothing for an edit without item
    void DropEdits(const Ids&);              ///< back to the transmitter's values
    void OnControlChanged();                 ///< runs the rules and colours the tab; for changes made by program
    void CheckLength(CDataExchange&, int edit, int max) const;  ///< of what the user has typed
    /// The same for a calibration factor, a text of digits, points and signs whatever the user's locale.
    void CheckFactor(CDataExchange&, int edit, int max) const;
    void RefreshCodeCombos();  ///< their lists depend on options and on names of totals
    static CFont CreateHeadingFont() { return {12, true}; }

    // ---- The transmitter
    const QorTransmitter& Connected() const;
    /// Writes the hot controls that have an item, and reports a failure.
    Applied ApplyChanges(ApplyOptions = {});
    bool Confirm();  ///< the question before a write, for a page that writes more than its controls
    /// Warns on a fieldbus transmitter whose units are about to change; Cancel puts these boxes back.
    void ConfirmFieldbusUnitChange(const Ids& combos);
    DWORD ReadValues();      ///< from the transmitter, now, and shows them
    void RefreshControls();  ///< shows all that the group holds
    void ReadCompanions();   ///< the units and limits of variables that have just been shown
    bool IsActive() const { return GetSheet() && GetSheet()->GetActivePage() == this; }
    bool IsInWizard() const { return GetSheet() && GetSheet()->IsWizard(); }
    void RunCommand(int id);  ///< one of the program's, once this handler has ended. Over HART it closes the window

    /// Scans would share the line with what the page reads and writes. The outermost pause counts. Until its end no
    /// read is repeated, unless something was written since.
    class ScanPause {
    public:
        explicit ScanPause(ConfigPage&, bool isNeeded = true);
        ScanPause(const ScanPause&) = delete;
        ~ScanPause() { End(); }
        void End() {
            if (m_isOuter) m_page.ResumeScans();
            m_work.reset();
        }

    private:
        ConfigPage& m_page;
        const bool m_isOuter;
        std::shared_ptr<const void> m_work;
    };

    /// Of several writes in a row, so that the status bar's reads don't come in between. Ends before a message.
    std::optional<LineUse> m_goesFirst;
    bool m_isSubscribed = true;           ///< false: the group gets no values by subscription
    bool m_areSettingsUnrelated = false;  ///< none changes with another, so a write outdates no other
    int m_chooser = 0;                    ///< the box that says what is read: it can be used when that has failed

private:
    struct Gone {};  // thrown to OnMessage
    void EndIfGone() const;
    template <class T>
    T& ControlOf(int id) const;
    bool IsChoiceHot() const;    // anything but what is typed
    bool MayDropEdits();         // of all tabs; asks if there are any
    bool KeepsEdits();           // of this one, although a new screen would lose them
    bool HasLostValues() const;  // to a silence
    bool MayHaveEmptyBoxes() const;
    bool RunRules();  // true: they allow an edit no longer, and it is gone
    bool FollowRules();
    void FollowTransmitter();  // the same, but nothing that the user did here has made an edit impossible
    void FindUnread();
    void FollowControls();  // with their captions
    void LockUnits();
    bool Handle(MSG&);
    void OnNews() final;
    void Read();
    void ResumeScans();  // also before a message, behind which values would stand still
    void ActivateLackingItems(bool);
    Applied ApplyEdits();
    void Await(const QorGroup::Items&);  // grey until they come
    void OnApplyButton() { ApplyEdits(); }
    void OnOptionsChanged();
    void OnDestroy();

    std::shared_ptr<const QorTransmitter> m_transmitter;
    std::map<int, bool> m_enabled, m_shown;  // what the rules have said, of every control that they ever named
    std::set<int> m_onlyShown;               // the template disables them
    std::map<int, Ids> m_own;                // and their sources
    std::set<int> m_unknown;                 // nobody has their values
    std::vector<ControlCaption> m_captions;
    QorGroup::Items m_lacking;  // what the transmitter has refused to tell
    int m_handlers = 0;
    bool m_isInRules = false, m_areScansPaused = false;
};
