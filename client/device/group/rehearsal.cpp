#include "client/device/group/rehearsal.h"

static thread_local Rehearsal* t_rehearsal = nullptr;
Rehearsal::Rehearsal() : m_outer(std::exchange(t_rehearsal, this)) {}
Rehearsal::~Rehearsal() { t_rehearsal = m_outer; }
Rehearsal* Rehearsal::UnderWay() { return t_rehearsal; }

void Rehearsal::NoteWrite(const QorGroup::Items& items) {
    for (const auto& item : items) {
        LoanField field{item->GetServerId(), item->GetRequestedValue()};
        if (field.value.vt == VT_R4) field.value.fltVal = ClientSideItem::FixFloatByteOrder(field.value.fltVal);
        if (const auto source = m_sources.find(item->id); source != m_sources.end()) field.source = source->second;
        m_writes.push_back(field);
    }
}
