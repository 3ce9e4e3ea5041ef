// Takes the user's changes from a screen's controls to the transmitter.
#pragma once
#include "client/device/delivery/requestqueue.h"
#include "client/device/group/group.h"
#include "platform/ui/window.h"

class QorControl;

class QorGroupHelper {
public:
    QorGroupHelper(QorGroup* group, CWnd& window) : m_group(group), m_window(window) {}
    virtual ~QorGroupHelper() = default;
    QorGroup* GetGroup() const { return m_group; }

    bool IsAnyControlHot(std::span<const int> except = {}) const;
    /// Writes every hot control's value. A text that isn't one is refused before anything is written. Controls turn
    /// cool when the transmitter has taken all their items; the others stay hot, and their items keep the
    /// transmitter's. `delayMs`: items one by one, with this pause after each. `readBack`: else older values aren't
    /// shown for a while. The token keeps new values of the transmitter out of the items meanwhile; without it nothing
    /// is written. `expected`: read again after registers; a HART command carries its own, and isn't sent with another.
    DWORD WriteChanges(const ProcessingToken&, int delayMs, bool readBack, std::span<const int> except = {},
                       const Expectations& expected = {});
    /// The transmitter has taken the last changes, but holds another number than it was given: the nearest one, say.
    bool HoldsOtherNumber() const { return m_holdsOtherNumber; }
    /// It may have taken one of the last changes that aren't confirmed, whatever has become of the others.
    bool MayHoldUnconfirmed() const { return m_mayHoldUnconfirmed; }
    void RestoreEditedControls();  ///< back to the transmitter's values

protected:
    struct Change {
        std::shared_ptr<ClientSideItem> item;
        QorControl* control;
        bool isConfirmed = false;
    };
    using Changes = std::vector<Change>;
    virtual DWORD CollectChanges(Changes&);

private:
    template <class Visit>
    void EachControl(Visit) const;
    DWORD WriteThroughCommands(std::span<Change>, const Expectations&);
    DWORD WritePlain(std::span<Change>, int delayMs, bool readBack, const Expectations&);

    QorGroup* const m_group;
    CWnd& m_window;
    bool m_holdsOtherNumber = false, m_mayHoldUnconfirmed = false;
};
