// The base of the screens that start, stop and reset totalizers.
#pragma once
#include "client/device/connection/transmitter.h"
#include "client/shell/screen/winformview.h"
#include "client/texts/clienttexts.h"
#include "client/views/monitoring/totalizer.h"
#include "platform/ui/readout.h"

const ClientText IDS_TOTALIZER(10008, L"Totalizer Control Dialog");
const ClientText IDS_TOTALIZER_TITLE(10704, L"Totalizer Control -");

class TotalizerView : public WinFormView {
public:
    // Ties a button to the operation it starts. The member pointer still makes a virtual call, so
    // the group's own override runs.
    struct Action {
        int button;
        DWORD (ITotalizerControl::*operation)();
    };
    using Actions = std::vector<Action>;
    bool OnMessage(MSG&) override;

protected:
    using Counter = TotalizerDialog::Counter;
    /// `actions`: of the single counters; they come besides those of `all`.
    TotalizerView(const DialogTemplate&, DWORD contextId, DWORD titleId, const TotalizerDialog::AllButtons& all,
                  Actions actions, ScreenGroup<>);
    void OnInitialUpdate() override;
    void OnValuesShown() override;
    // Called at the end of OnValuesShown, so a derived screen can set its buttons by the new
    // values.
    virtual void UpdateControls() {}

    // Throws std::bad_cast when the group isn't a totalizer control, so a screen must be given a
    // fitting one.
    ITotalizerControl& Totalizer() const { return dynamic_cast<ITotalizerControl&>(*GetGroup()); }
    void Allow(int button, bool);  ///< but never one that the group has nothing for
    static bool HasSingleResets();
    bool MayResetInventories() const;
    void ShowVolume(const Counter& liquid, bool mayResetInventories);  ///< or gas in its place

    // Fetched once, at construction, and shared: the transmitter stays alive as long as the view
    // does.
    const std::shared_ptr<QorTransmitter> m_transmitter = Session().GetTransmitter();

private:
    void OnButton(WPARAM, LPARAM);
    Actions m_actions;
    const int m_resetInventories;
};

// ---- Rows of their templates
constexpr Line CounterRow(const TotalizerDialog::Counter::Row& row, const wchar_t* label,
                          const wchar_t* reset = nullptr) {
    // Without a reset text the last cell is an empty Control, which suits a flow, whose reset id
    // is 0.
    return Row({row.label, label}, Value(row.value), {row.unit}, reset ? Ctl<CButton>(row.reset, reset) : Control{});
}
constexpr Line StartAndStop(const TotalizerDialog::AllButtons& all) {
    return Row(Ctl<CButton>(all.reset, L"Reset"), Ctl<CButton>(all.start, L"Start"), Ctl<CButton>(all.stop, L"Stop"));
}
// The buttons are a reference parameter, so each set gets a table of its own at compile time and
// must have static storage.
template <const TotalizerDialog::AllButtons& All, int BoxId>
inline constexpr Line kAllTotals[] = {
    Box(BoxId, L"All Totals"),
    StartAndStop(All),
    EndBox(),
    Buttons(Ctl<CButton>(All.resetInventories, L"Reset Inventories")),
};
