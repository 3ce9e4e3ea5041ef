// Settings whose HART field has another form than their register.
#pragma once
#include "catalogue/models.h"
#include "client/transfer/configfile.h"

// Nothing when the value has no such form.
std::optional<CString> ToFileForm(std::string_view registerName, const CString& fieldText, const Model&);
std::optional<CString> ToHartForm(std::string_view registerName, const CString& fileText, const Model&,
                                  const ConfigFile&);
