/*
 * Notes what a thread's groups would write, and makes the description of a loan from it. The
 * constructor puts a Rehearsal in force for its thread, UnderWay finds it, and NoteWrite appends
 * to its list.
 */
#include "client/device/group/rehearsal.h"
#include "catalogue/servers.h"
#include "client/device/access/groupconnection.h"
#include "client/device/group/hartcommand.h"

static thread_local Rehearsal* t_rehearsal = nullptr;
// Rehearsals may nest: the inner one takes over and gives way to the outer one at its end, so they
// must end in reverse order.
Rehearsal::Rehearsal() : m_outer(std::exchange(t_rehearsal, this)) {}
Rehearsal::~Rehearsal() { t_rehearsal = m_outer; }
Rehearsal* Rehearsal::UnderWay() { return t_rehearsal; }

void Rehearsal::NoteWrite(const QorGroup::Items& items) {
    for (const auto& item : items) {
        LoanField field{item->GetServerId(), item->GetRequestedValue()};
        // GetRequestedValue gives floats in the transmitter's byte order; the note holds them in
        // ours.
        if (field.value.vt == VT_R4) field.value.fltVal = ClientSideItem::FixFloatByteOrder(field.value.fltVal);
        // NoteCopy has to come before the write, else the field is noted without its source.
        if (const auto source = m_sources.find(item->id); source != m_sources.end()) field.source = source->second;
        m_writes.push_back(field);
    }
}

DWORD DescribeLoan(std::span<const LoanSign> signs, const std::function<DWORD()>& giveBack, Loan& loan) {
    const Rehearsal rehearsal;
    if (const DWORD result = giveBack()) return result;
    loan.former = rehearsal.GetWrites();
    for (const LoanSign& sign : signs) {
        // Without an item the first noted write is the sign, so giveBack must have written
        // something; at(0) throws otherwise.
        const CString shownBy = sign.item ? sign.item->GetServerId() : loan.former.at(0).item;
        loan.taken.push_back({.item = shownBy, .value = sign.value, .mask = sign.mask, .isMeasured = sign.isMeasured});
        if (!sign.item || !sign.item->command) continue;
        // What a command answers depends on its request, so the request's fields are noted with
        // their values.
        for (const CString& id : sign.item->command->GetRequestIds())
            if (const ClientSideItem* field = sign.item->command->GetItem(id))
                loan.questions.push_back({field->GetServerId(), field->GetRequestedValue()});
    }
    const Model* model = modelOf(CurrentConnection().GetModel().type);
    if (!IsHartProtocol() && model && model->line != Family::Ostra)
        loan.byteOrderItem = kRegisterBranch + CString(L"wnc40521_FloatingPointByteOrderCode");
    return 0;
}
