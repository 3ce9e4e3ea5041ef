#pragma once
#include "client/shell/page/configpage.h"

/// What the two tabs of enhanced density share.
class CurvePage : public ConfigPage {
public:
    CurvePage(const DialogTemplate&, ScreenGroup<>);

protected:
    /// Fills these boxes with the curves' names, which moves the curve index and back, and then reads the page anew.
    void ReadNamesAndValues(std::initializer_list<QorCodeCombo*>);
    virtual Ids ControlsOfCurve() const = 0;  ///< with what belongs to the curve being configured
    // What the user has entered for it on both tabs and not applied
    CString ListEdits() const;  ///< a line a tab; empty: nothing
    void DropEditsOfCurve();
    /// Asks the transmitter, and tells the user if it isn't: what he has edited would go to another curve.
    bool IsStillSelected(int curve);

private:
    bool FillNames(std::initializer_list<QorCodeCombo*>);
    std::vector<CurvePage*> BothTabs() const;
};
