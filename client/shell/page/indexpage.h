// A page of which some controls show one of several like things: a box chooses which, at once and without Apply.
#pragma once
#include "client/shell/page/configpage.h"

/// Edits belong to the one that they were made for: whoever moves the index, they are dropped, but the user is asked.
class IndexPage : public ConfigPage {
public:
    IndexPage(const DialogTemplate&, DWORD contextId, int box, Ids followers, ScreenGroup<>);

protected:
    /// Over Modbus it only writes the index, by default to the box's register; over HART it reads with that index.
    virtual DWORD Select(int index);
    void BeginWith(int index);  ///< in OnSetActive, after the base's

    bool OnPageMessage(MSG&) override;
    void OnValuesShown() override;
    void UpdateControls() override;  ///< an override calls it
    Applied Apply() override;        ///< ApplyChanges, to the one that the box names

private:
    void OnChosen();
    void OnFailure(WPARAM result, LPARAM) { Report(DWORD(result)); }
    DWORD Choose(int index);
    DWORD Fetch(int index);

    const int m_box;
    const Ids m_followers;
    int m_index = -1;  // of the values on show
    bool m_isApplying = false;
};
