#include "platform/base/resource.h"
#include "platform/base/encodings.h"
#include "platform/base/folder.h"
#include <algorithm>
#include <atomic>
#include <cwchar>
#include <fstream>
#include <memory>
#include <vector>

namespace {
std::vector<const Module*>& Chain() {
    static auto* all = new std::vector<const Module*>;
    return *all;
}
std::atomic<HINSTANCE> g_resources = nullptr;
CString KeyOf(DWORD id) { return id <= 0xFFFF ? Format(L"%d", id) : Format(L"0x%08X", id); }
}  // namespace

const Module NoTexts(L"", {});

Module::Module(const wchar_t* name, std::span<const ResourceText> texts)
    : m_name(name), m_texts(texts.begin(), texts.end()) {
    Chain().insert(Chain().begin(), this);  // the program's own texts come before its libraries'
}
Module::Module(const Module& covered, Pack pack)
    : m_name(covered.m_name), m_covered(&covered), m_pack(std::move(pack)) {}
Module::~Module() { std::erase(Chain(), this); }
DWORD Module::Add(DWORD id, const wchar_t* text) {
    for (const ResourceText& t : m_texts)  // one in a header comes with each file that includes it
        if ((id ? t.id == id : t.id > 0xFFFF) && std::wcscmp(t.text, text) == 0) return t.id;
    if (!id) id = DWORD(0x10000 + m_texts.size());  // above the strings, far below the result codes
    m_texts.push_back({id, text});
    return id;
}

const CString* Module::FindInPack(std::wstring_view key) const {
    const auto found = m_pack.find(key);
    return found == m_pack.end() ? nullptr : &found->second;
}
const wchar_t* Module::Find(DWORD id) const {
    if (m_covered) {
        const wchar_t* english = m_covered->Find(id);
        const CString* text = FindInPack(KeyOf(id));
        if (!text && english) text = FindInPack(english);
        return text ? text->c_str() : english;
    }
    for (const ResourceText& t : m_texts)
        if (t.id == id) return t.text;
    return nullptr;
}

HINSTANCE LoadLanguagePack(const Module& covered, std::wstring_view abbreviation) {
    const auto path = ProgramFolder() / ToUtf8(covered.name() + CString(abbreviation) + L".txt");
    if (std::error_code ignored; abbreviation.empty() || !is_regular_file(path, ignored)) return nullptr;
    std::ifstream file(path);
    if (!file) return nullptr;
    const std::string bytes{std::istreambuf_iterator(file), {}};
    const CString text = Decode(bytes, EncodingOf(bytes));
    Module::Pack pack;
    for (std::wstring_view left = text; !left.empty();) {
        const std::wstring_view line = CutFirstLine(left);
        const std::size_t equals = line.find(L'=');
        if (equals != line.npos && line[0] != L'#')
            pack[Unescape(line.substr(0, equals))] = Unescape(line.substr(equals + 1));
    }
    static auto* loaded = new std::vector<std::unique_ptr<const Module>>;  // their texts may be in use until the end
    return loaded->emplace_back(new Module(covered, std::move(pack))).get();
}
static constexpr struct {
    LCID id;
    const wchar_t *abbreviation, *name;
} kLanguages[] = {{1031, L"DEU", L"Deutsch"},
                  {1033, L"ENU", L"English"},
                  {1036, L"FRA", L"fran\u00E7ais"},
                  {2052, L"CHS", L"\u4E2D\u6587"}};
CString GetLanguageAbbreviation(LCID language) {
    for (const auto& l : kLanguages)
        if (l.id == language) return l.abbreviation;
    return L"";
}
CString GetNativeLanguageName(LCID language) {
    for (const auto& l : kLanguages)
        if (l.id == language) return l.name;
    return Format(L"%u - ???", language);
}

void SetResourceHandle(HINSTANCE module) { g_resources = module; }

CString LoadString(HINSTANCE module, DWORD id) {
    const HINSTANCE first = module ? module : g_resources.load();
    const wchar_t* text = first ? first->Find(id) : nullptr;
    if (!module)
        for (auto link = Chain().begin(); !text && link != Chain().end(); ++link) text = (*link)->Find(id);
    return text ? text : L"";
}
CString LoadDialogText(int dialog, int control, const wchar_t* otherwise) {
    const HINSTANCE module = g_resources;
    const CString* text = module ? module->FindInPack(Format(L"%d.%d", dialog, control)) : nullptr;
    if (module && !text)  // ".Apply=...": that text in every dialog
        text = module->FindInPack(CString(L".") + otherwise);
    return text ? *text : otherwise;
}
