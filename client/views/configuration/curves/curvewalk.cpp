#include "client/views/configuration/curves/curvewalk.h"
#include "client/device/connection/session.h"
#include "client/device/delivery/pause.h"
#include "client/shell/screen/devicescreen.h"
#include "client/texts/clienttexts.h"
#include <algorithm>

namespace {
const ClientText IDS_READING_DATA(10339, L"Reading Data from transmitter...");
const ClientText IDS_WRITING_DATA(10341, L"Writing Data to transmitter...");
}  // namespace

CurveWalk::CurveWalk(CWnd& page, QorGroup& group, Direction direction, std::size_t steps)
    : m_page(page), m_group(group) {
    m_curve.wanted = m_group.ValueOf(m_curve.name);  // as the page knows it, not as it may be by now
    m_group.SetActive(false);
    m_progress.GoModal();
    m_progress.ShowCancelButton(false);  // half a curve is of no use
    m_progress.SetRange(0, int(steps));
    m_progress.SetText(LoadString(direction == Reading ? IDS_READING_DATA : IDS_WRITING_DATA));
    const ProcessingToken token = TakeToken(&m_page);
    if (CheckIndexes()) return;
    for (Index* index : {&m_row, &m_column}) index->before = m_group.ValueOf(index->name);
}
CurveWalk::~CurveWalk() {
    if (!m_page.GetSafeHwnd()) return;
    const ProcessingToken token = TakeToken(&m_page);
    for (Index* index : {&m_row, &m_column})
        if (index->wanted != Curve::Place::Any) Move(*index, index->before);
    m_group.RestoreActiveState();
}

DWORD CurveWalk::Read(const Curve::Place& place) { return Read(place, {&place.name, 1}); }
DWORD CurveWalk::Read(const Curve::Place& place, std::span<const Register> shownWith) {
    std::vector<CString> ids;
    for (const Register r : shownWith) ids.push_back(QorGroup::IdOf(r));
    return Step(place, [&](ClientSideItem&) { return m_group.ReadItemsById(ids); });
}
DWORD CurveWalk::Write(const Curve::Place& place, const std::function<DWORD(ClientSideItem&)>& request) {
    return Step(place, [&](ClientSideItem& item) {
        if (const DWORD refused = request(item)) return refused;
        if (const DWORD moved = CheckIndexes()) return moved;
        item.FlagPending();
        return Paused(m_group.WritePendingItems(true));
    });
}
bool CurveWalk::IsUndisturbed() {
    const ProcessingToken token = TakeToken(&m_page);
    return !CheckIndexes();
}
DWORD CurveWalk::CheckIndexes() {
    const Index* const all[] = {&m_curve, &m_row, &m_column};
    std::vector<CString> ids;
    for (const Index* index : all) ids.push_back(QorGroup::IdOf(index->name));
    if (const DWORD r = m_group.ReadItemsById(ids)) return r;
    const bool areInPlace = std::ranges::all_of(all, [this](const Index* index) {
        const bool wasPut = index->wanted != Curve::Place::Any && !index->result;
        return !wasPut || index->wanted == m_group.ValueOf(index->name);
    });
    return areInPlace ? 0 : QOR_E_SYNC_READ_FAILED;
}

DWORD CurveWalk::Step(const Curve::Place& place, const std::function<DWORD(ClientSideItem&)>& access) {
    m_progress.StepIt();
    m_progress.PeekAndPump(false);
    ClientSideItem* item = m_group.FindItem(place.name);
    if (!item || !m_page.GetSafeHwnd()) return QOR_E_ITEM_NOT_FOUND;
    const ProcessingToken token = TakeToken(&m_page);
    if (const DWORD r = Move(m_row, place.row)) return r;
    if (const DWORD r = Move(m_column, place.column)) return r;
    return access(*item);
}
DWORD CurveWalk::Move(Index& index, int to) {
    if (to == Curve::Place::Any) return 0;
    if (std::exchange(index.wanted, to) != to)
        index.result = Paused(m_group.WriteItemValue(QorGroup::IdOf(index.name), VARIANT(to)));
    return index.result;
}
DWORD CurveWalk::Paused(DWORD written) const {
    PauseForDevice(Session().GetCurveWriteDelay());
    return written;
}
