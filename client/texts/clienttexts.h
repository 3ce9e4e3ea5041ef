// The texts of the client. Each stands where it is shown, as a static object.
#pragma once
#include "platform/base/resource.h"

extern Module ClientTexts;

/// Serves wherever the number of a text is asked for. Language packs know a text by its number; a new one needs none,
/// and is known by its English.
class ClientText {
public:
    ClientText(DWORD number, const wchar_t* english) : m_id(ClientTexts.Add(number, english)) {}
    explicit ClientText(const wchar_t* english) : ClientText(0, english) {}
    operator DWORD() const { return m_id; }

private:
    DWORD m_id;
};
