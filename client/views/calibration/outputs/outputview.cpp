/*
 * Ties a view's operations to its FixedOutput, which decides when they run. Hold describes the
 * fixed state and passes the operation on; releasing runs the derived view's Unfix. Both go
 * through Send, so the shown values are read anew either way. The destruction of the window ends
 * in Leave.
 */
#include "client/views/calibration/outputs/outputview.h"
#include "client/views/calibration/outputs/outputs.h"

OutputView::OutputView(const DialogTemplate& t, DWORD contextId, DWORD titleId, DWORD nameId, ScreenGroup<> group)
    : WinFormView(t, contextId, titleId, false, std::move(group)),
      m_output(
          *this, contextId, nameId, [this] { return AskBeforeWrite(); },
          [this] { return Send([this] { return Unfix(); }); }) {}

bool OutputView::OnMessage(MSG& m) {
    // The message still goes on to WinFormView below.
    if (m.message == WM_DESTROY) {
        BeginClosing();
        m_output.Leave();
    }
    return On(m, this).Clicked(IDCANCEL, &OutputView::Close) || WinFormView::OnMessage(m);
}
void OutputView::OnInitialUpdate() {
    GetGroup()->SetInitialActive(true);
    WinFormView::OnInitialUpdate();
}
bool OutputView::Hold(const CString& text, float level, const FixedOutput::Operation& operation) {
    using namespace FixDialog;
    FixedState state{text + L" " + GetDlgItemText(OutputUnit)};
    state.AddLevel(GetGroup()->FindItemByControl(PresentOutput), level);
    for (const int lamp : {Milliamp1Fixed, Milliamp2Fixed, FrequencyFixed})
        state.AddLamp(GetGroup()->FindItemByControl(lamp));
    // With neither an item for the present output nor a lamp, the level itself is noted, without
    // an item, so that the state never goes out without a sign.
    if (state.signs.empty()) state.signs.push_back({.item = nullptr, .value = VARIANT(level), .isMeasured = true});
    return m_output.Hold(state, [&] { return Send(operation); });
}
/// Whatever becomes of it, the former level isn't live any more.
DWORD OutputView::Send(const FixedOutput::Operation& operation) {
    using namespace FixDialog;
    const DWORD result = operation();
    ReadAnew({PresentOutput, Milliamp1Fixed, Milliamp2Fixed, FrequencyFixed});
    return result;
}
void OutputView::Close() { PostMessage(GetParentFrame()->GetSafeHwnd(), WM_CLOSE); }
