/*
 * Turns a result code into the text that a user reads, and makes the error objects that carry it.
 * An error takes its code and context at the start, but its message is looked up through the
 * virtual SetErrorString() when the text is first wanted. CreateQorError() picks the class and
 * falls back to an object of the thread when memory runs out. The text module, the server and the
 * last OPC result are shared by all threads, and SetOpcError() has to store a result before
 * CreateQorError() is asked for QOR_E_OPC_CALL_FAILED.
 */
#include "shared/qorfault/qorerror.h"
#include "platform/base/locale.h"
#include "platform/base/time.h"
#include "shared/qorfault/messages.h"
#include "shared/qorfault/textroom.h"
#include "shared/qorfault/typednumber.h"
#include "shared/qortools/messagebox.h"
#include "shared/qortools/numbers.h"
#include <algorithm>
#include <new>

namespace {
constexpr std::size_t kLongestText = 1025, kLongestReport = 11285;
// Windows keeps this bit clear in its own codes, so it tells the program's codes from the
// system's.
constexpr DWORD kCustomerBit = 0x20000000;
enum : DWORD { LayoutText = 4, NoMessageText = 6, NoServerText = 20000 };

std::atomic<HINSTANCE> g_module = &QorFaultTexts;
std::atomic<const OPCServer*> g_server = nullptr;
}  // namespace

std::atomic<HRESULT> QorError::m_dwLastError = 0;
thread_local QorError QorError::m_allocationError(QOR_E_OUT_OF_MEMORY, L"");  // needs no memory

QorError::QorError() : QorError(QOR_E_ERRSYS_UNKNOWN, L"") {}
QorError::QorError(DWORD code, std::wstring_view context, bool ownTable)
    : m_code(code),
      m_ownTable(ownTable),
      m_created(CTime::GetCurrentTime().GetTime()),
      m_context(context.substr(0, kLongestText)) {}
QorError::QorError(DWORD code, DWORD contextId, HINSTANCE module, bool ownTable) : QorError(code, L"", ownTable) {
    ChangeContext(contextId, module);
}

void QorError::ChangeContext(DWORD contextId, HINSTANCE module) {
    m_context = contextId ? LoadString(module, contextId).substr(0, kLongestText) : L"";
}
void QorError::AddTo(DWORD code, DWORD contextId, HINSTANCE module) { m_chain.emplace_back(code, contextId, module); }

CString MessageOf(DWORD code) {
    if (IsTextTooLong(code))
        return FillText(LoadString(g_module, QOR_E_TEXT_TOO_LONG), {std::to_wstring(RoomOf(code))});
    const CString text = LoadString(g_module, code);
    return code == QOR_E_WRONG_DECIMAL_SIGN ? FillText(text, {UserLocale().numbers.decimal}) : text;
}
void QorError::SetErrorString() const {
    if (m_code & kCustomerBit)
        m_message = MessageOf(m_code);
    else
        m_message = m_ownTable ? CString() : SystemMessage(m_code);  // our table has no such codes
}
CString QorError::OwnText() const {
    // A message that was found is kept, and a later SetResourceInstance() doesn't change it. An
    // empty one is looked up again the next time.
    if (m_message.empty()) {
        SetErrorString();
        if (m_message.size() > kLongestText) m_message.resize(kLongestText);
        QorUtility::TrimRight(m_message);
    }
    const SYSTEMTIME now = GetLocalTime();
    CString text = FillText(LoadString(g_module, LayoutText),
                            {m_message, GetDateFormat(DATE_LONGDATE, now) + L"  " + GetTimeFormat(now), m_context});
    QorUtility::TrimRight(text);
    return text;
}
CString QorError::GetErrorString(bool withChain) const {
    CString text;
    // After AddTo(A) and AddTo(B) the text runs B, A, then this error. An earlier error brings its
    // own chain along.
    if (withChain)
        for (auto earlier = m_chain.rbegin(); earlier != m_chain.rend(); ++earlier)
            text += earlier->GetErrorString(true) + L"\n\n";
    return text + OwnText();
}
int QorError::GetErrorMessage(std::span<wchar_t> buffer) const {
    if (buffer.empty()) return 0;
    // One place is left for the closing zero: a buffer of 10 takes 9 characters at most.
    CString text = GetErrorString(true).substr(0, buffer.size() - 1);
    QorUtility::TrimRight(text);
    *std::copy(text.begin(), text.end(), buffer.begin()) = 0;
    return int(text.size());
}
int QorError::ReportError(DWORD type, DWORD stringId) const {
    CString text = GetErrorString(true);
    if (text.empty()) text = stringId ? LoadString(stringId) : LoadString(g_module, NoMessageText);
    return QorUtility::QorMessageBox({}, text.substr(0, kLongestReport), {}, type);
}

DWORD QorError::SetOpcError(HRESULT result) {
    m_dwLastError = result;
    return QOR_E_OPC_CALL_FAILED;
}
DWORD QorError::GetLastError() { return DWORD(m_dwLastError.load()); }
QorError* QorError::GetAllocationError(DWORD contextId, HINSTANCE module) {
    // Loading the context can itself run out of memory. The error then goes out without one, as
    // clear() needs no memory.
    try {
        m_allocationError.ChangeContext(contextId, module);
    } catch (const std::bad_alloc&) {
        m_allocationError.m_context.clear();
    }
    return &m_allocationError;
}
void QorError::SetResourceInstance(HINSTANCE module) { g_module = module ? module : &QorFaultTexts; }
HINSTANCE QorError::GetResourceInstance() { return g_module; }

QorOPCError::QorOPCError(const OPCServer* server, DWORD code, DWORD contextId, HINSTANCE module, bool ownTable)
    : QorError(code, contextId, module, ownTable), m_server(server) {}
QorOPCError::QorOPCError(const OPCServer* server, DWORD code, std::wstring_view context, bool ownTable)
    : QorError(code, context, ownTable), m_server(server) {}
void QorOPCError::SetErrorString() const {
    // Our own table comes first, then the server, and the fixed text when there is no server or it
    // has no answer.
    m_message = LoadString(GetResourceInstance(), GetErrorCode());  // the server knows English only
    if (!m_message.empty()) return;
    if (!m_server || !m_server->GetErrorString(HRESULT(GetErrorCode()), m_message))
        m_message = LoadString(GetResourceInstance(), NoServerText);
}

void SetErrorServer(const OPCServer* server) { g_server = server; }
QorErrorHolder CreateQorError(DWORD code, DWORD contextId, HINSTANCE module, bool ownTable) {
    const bool noMemory = code == QOR_E_OUT_OF_MEMORY || code == QOR_E_ERRSYS_OUT_OF_MEMORY;
    try {
        // The new error carries the stored result as its code, so it doesn't compare equal to
        // QOR_E_OPC_CALL_FAILED.
        if (code == QOR_E_OPC_CALL_FAILED)
            return QorErrorHolder(new QorOPCError(g_server, QorError::GetLastError(), contextId, module, ownTable));
        if (!noMemory) return QorErrorHolder(new QorError(code, contextId, module, ownTable));
    } catch (const std::bad_alloc&) {
    }
    // The object belongs to the thread: the holder must not delete it or outlive the thread, and
    // the next failure here changes its context.
    return {QorError::GetAllocationError(contextId, module), {.lent = true}};
}
