// Settings: one readable file of the user's for all our programs. Every change is written whole or not at all.
#pragma once
#include "platform/base/text.h"
#include "platform/base/types.h"
#include <filesystem>
#include <optional>
#include <variant>
#include <vector>

/// A key by its full path, "HKEY_LOCAL_MACHINE\\SOFTWARE\\QOR\\..."; it need not exist. Names are blind to case.
class CRegKey {
public:
    using Data = std::variant<DWORD, CString>;
    struct Value {
        CString name;
        Data data;
    };
    explicit CRegKey(CString path) : m_path(std::move(path)) {}
    std::optional<DWORD> GetNumber(std::wstring_view name) const;  ///< nothing for a text
    std::optional<CString> GetText(std::wstring_view name) const;  ///< nothing for a number
    std::vector<Value> GetValues() const;
    HRESULT Set(const std::vector<Value>&) const;  ///< all of them at once
    HRESULT DeleteTree() const;                    ///< the key and all below it

private:
    CString m_path;
};

/// The application's profile: sections of settings under HKEY_CURRENT_USER\Software\<company>\<application>.
void SetRegistryKey(std::wstring_view company, std::wstring_view application);
int GetProfileInt(std::wstring_view section, std::wstring_view entry, int otherwise);
CString GetProfileString(std::wstring_view section, std::wstring_view entry, std::wstring_view otherwise = L"");
HRESULT WriteProfile(std::wstring_view section, const std::vector<CRegKey::Value>&);
HRESULT WriteProfileInt(std::wstring_view section, std::wstring_view entry, int value);
HRESULT WriteProfileString(std::wstring_view section, std::wstring_view entry, std::wstring_view value);

/// S_OK, also when there is no file yet. ERROR_FILE_CORRUPT: what can be read is used, and the next change keeps the
/// damaged file beside the new one.
HRESULT CheckRegistry();
inline constexpr HRESULT ERROR_FILE_CORRUPT = HR(0x80070570);
/// Makes that change. Where a damaged file lies that it or any program's change has found since the last call, or
/// empty.
std::filesystem::path MendRegistry();

/// The environment's CORVANE_SETTINGS, so that tests and the servers they start can have their own.
std::filesystem::path RegistryFile();
