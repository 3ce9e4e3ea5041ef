#include "client/device/group/itemsource.h"
#include "catalogue/registernumbers.h"
#include "catalogue/servers.h"
#include "catalogue/units.h"
#include "client/device/access/groupconnection.h"
#include "client/texts/clienttexts.h"
#include <algorithm>

namespace {
const ClientText IDS_NEEDS_NUMBER(L"The grey fields need register numbers: press F1.");
const ClientText IDS_HART_OFFERS_IT(L"A HART connection needs none.");

// Null as well while the connected model isn't known.
const StandIn* StandInOf(const OpenRegister& open) {
    const Model* model = modelOf(CurrentConnection().GetModel().type);
    return model && !HasEntry(open) ? FindStandIn(open.name, *model) : nullptr;
}
/// Of the device-specific commands' answers this one's has its fields surely in another order than the catalogue's.
constexpr std::wstring_view kUnorderedAnswer = L".C214_ReadTransmitterTestPointDiagnostic.";
}  // namespace

ItemSource ItemSource::Of(const CString& itemId) {
    if (!itemId.starts_with(kRegisterBranch)) return {itemId, nullptr, itemId.find(kUnorderedAnswer) != itemId.npos};
    const OpenRegister* open = FindOpenRegister(ToUtf8(itemId.substr(std::wstring_view(kRegisterBranch).size())));
    if (!open) return {itemId};
    const StandIn* standIn = StandInOf(*open);
    const bool isAssumed = !standIn && open->use == OpenRegister::Assumed && !HasEntry(*open);
    if (!standIn || standIn->source.empty()) return {itemId, standIn, isAssumed};
    return {kRegisterBranch + FromUtf8(standIn->source), standIn};
}
// For a Bit with operand 4, the value 6 gives true (6 & 4 = 4) and 3 gives false. Empty and null
// pass unchanged, else a missing value would turn into false.
VARIANT ItemSource::Convert(const VARIANT& value) const {
    if (!standIn || value.vt == VT_EMPTY || value.vt == VT_NULL) return value;
    switch (standIn->meaning) {
        case StandIn::Bit:
            return VARIANT((value.lVal & standIn->operand) != 0);
        case StandIn::Code:
            return VARIANT(value.lVal == standIn->operand);
        case StandIn::TotalUnit:
            if (const auto flow = FindFlowUnit(value.lVal)) return VARIANT(flow->total);
            return value;  // a special unit
        case StandIn::Same:
        case StandIn::Slot:
            break;
    }
    return value;
}

bool LacksNumber(const CString& name) {
    const OpenRegister* open = FindOpenRegister(ToUtf8(name));
    return open && !EnteredFacts(*open).number && !StandInOf(*open);
}
CString GetNumberAdvice(std::span<const CString> names) {
    const auto isRegister = [](const CString& name) { return FindOpenRegister(ToUtf8(name)) != nullptr; };
    if (std::ranges::none_of(names, isRegister)) return {};
    const Model* model = modelOf(CurrentConnection().GetModel().type);
    // A single name that isn't an open register, or isn't offered over HART, drops the second
    // sentence.
    const bool overHart = model && !model->modbusOnly && std::ranges::all_of(names, [](const CString& name) {
                              const OpenRegister* open = FindOpenRegister(ToUtf8(name));
                              return open && open->where == OpenRegister::AlsoHart;
                          });
    return LoadString(IDS_NEEDS_NUMBER) + (overHart ? L" " + LoadString(IDS_HART_OFFERS_IT) : CString());
}
