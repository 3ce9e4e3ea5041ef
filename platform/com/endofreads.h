// Beside the standard's interfaces: for a client whose user doesn't want to wait.
#pragma once
#include "platform/com/com.h"

struct IEndOfReads : virtual IUnknown {
    static constexpr IID iid{"34E5C2DB-F24A-4201-A3EB-1689A4DEC77D"};
    virtual HRESULT EndReads() { return Call<&IEndOfReads::EndReads>(); }  ///< those of the group answer E_ABORT now
};
