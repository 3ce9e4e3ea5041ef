/*
 * Tells which registers still wait for a number from the settings, and words the advice that a
 * screen shows for them.
 */
#include "client/device/group/missingnumbers.h"
#include "catalogue/models.h"
#include "catalogue/registernumbers.h"
#include "client/device/group/groupconnection.h"
#include "client/texts/clienttexts.h"
#include <algorithm>

namespace {
const ClientText IDS_NEEDS_NUMBER(19100, L"Over Modbus this needs a register number in the settings.");
const ClientText IDS_HART_OFFERS_IT(19101, L"A HART connection offers it.");
}  // namespace

// A name that isn't an open register has nothing to enter, so it lacks nothing.
bool LacksNumber(const CString& name) {
    const OpenRegister* open = FindOpenRegister(ToUtf8(name));
    return open && !EnteredFacts(*open).number;
}
CString GetNumberAdvice(std::span<const CString> names) {
    if (names.empty()) return {};
    const Model* model = modelOf(CurrentConnection().GetModel().type);
    // HART is offered only if the model is known, speaks it, and has every one of the names there;
    // one exception drops the sentence.
    const bool overHart = model && !model->modbusOnly && std::ranges::all_of(names, [](const CString& name) {
                              const OpenRegister* open = FindOpenRegister(ToUtf8(name));
                              return open && open->where == OpenRegister::AlsoHart;
                          });
    return LoadString(IDS_NEEDS_NUMBER) + (overHart ? L" " + LoadString(IDS_HART_OFFERS_IT) : CString());
}
