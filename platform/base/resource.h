// Texts by number. Every library and program is a module; a language pack, a file in the program's folder, covers it.
#pragma once
#include "platform/base/text.h"
#include "platform/base/types.h"
#include <map>
#include <span>
#include <vector>

struct ResourceText {
    DWORD id;  ///< 16 bits for a string, more for the message of a result code
    const wchar_t* text;
};

/// The texts of one library or program, as a static object. While it lives it is a link of the chain that LoadString
/// searches for callers that name no module.
class Module {
public:
    Module(const wchar_t* name, std::span<const ResourceText> texts);
    Module(const Module&) = delete;
    /// One more text, while the program starts. Without a number (0) it gets one, and a pack names it by its English.
    DWORD Add(DWORD id, const wchar_t* text);
    ~Module();
    const wchar_t* name() const { return m_name; }
    const CString* FindInPack(std::wstring_view key) const;
    const wchar_t* Find(DWORD id) const;  ///< a pack's text, else the covered table's; null when missing
    std::span<const ResourceText> GetTexts() const { return m_texts; }

private:
    friend const Module* LoadLanguagePack(const Module&, std::wstring_view);
    using Pack = std::map<CString, CString, std::less<>>;
    Module(const Module& covered, Pack pack);
    const wchar_t* m_name;
    std::vector<ResourceText> m_texts;
    const Module* m_covered = nullptr;
    Pack m_pack;
};
using HINSTANCE = const Module*;
extern const Module NoTexts;  ///< a module without any

/// Reads "<name><abbreviation>.txt" ("qorfaultDEU.txt") from the program's own folder: UTF-8, lines "10007=..." for
/// strings, "0xE1000200=..." for messages, "206.1030=..." for dialogs and "English=..." for strings without a number,
/// "\n" for a line feed. Null when there is none. Lives as long as the program.
HINSTANCE LoadLanguagePack(const Module& covered, std::wstring_view abbreviation);
CString GetLanguageAbbreviation(LCID);  ///< "DEU" for 1031; empty for a language that isn't known
CString GetNativeLanguageName(LCID);    ///< "Deutsch" for 1031

/// The module that is searched first, the client's pack.
void SetResourceHandle(HINSTANCE);

/// Null means the resource handle's module, then the chain. Empty when the text is missing.
/// A loaded text is never a format: FillText puts values into it.
CString LoadString(HINSTANCE, DWORD id);
inline CString LoadString(DWORD id) { return LoadString(nullptr, id); }
/// The system's text for an HRESULT or a Win32 error code; empty when it has none.
CString SystemMessage(DWORD code);
/// The caption of a dialog's control (0: of the dialog itself), or `otherwise`. Menu commands belong to dialog 0 (their
/// lines in the status bar too, as -32794), the popups of a menu count down from -1.
CString LoadDialogText(int dialog, int control, const wchar_t* otherwise);
