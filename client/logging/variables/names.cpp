#include "client/logging/variables/names.h"
#include "client/device/connection/transmitter.h"
#include "client/logging/texts.h"

static const struct {
    DWORD database, shown;
} kRenamed[] = {{IDS_NAME_MASS_FLOW, IDS_NAME_FLOW}, {IDS_NAME_MASS_TOTAL, IDS_NAME_TOTAL}};

CString DisplayName(const CString& name) {
    const auto t = Session().GetTransmitter();
    return t && t->Is("Wend Sorn") ? FlowOnlyName(name) : name;
}
CString FlowOnlyName(const CString& name) {
    for (const auto& renamed : kRenamed)
        if (name == LoadString(renamed.database)) return LoadString(renamed.shown);
    return name;
}
CString DatabaseName(const CString& name) {
    static const HINSTANCE kLanguages[] = {nullptr, &ClientTexts, LoadLanguagePack(ClientTexts, L"DEU"),
                                           LoadLanguagePack(ClientTexts, L"FRA"),
                                           LoadLanguagePack(ClientTexts, L"CHS")};
    for (const HINSTANCE language : kLanguages)
        for (const auto& renamed : kRenamed)
            if (name == LoadString(language, renamed.shown)) return LoadString(renamed.database);
    return name;
}
