// A result code with its text, what the program was doing, and what went wrong before it.
#pragma once
#include "platform/base/resource.h"
#include "shared/qorfault/resultcodes.h"
#include <atomic>
#include <memory>
#include <span>
#include <vector>

class QorError {
public:
    QorError();  ///< QOR_E_ERRSYS_UNKNOWN
    /// `contextId` names a text of `module`, or of the running program when that is null; 0 means no context.
    /// `ownTable`: take the message from our own table although the code isn't one of ours.
    QorError(DWORD code, DWORD contextId, HINSTANCE module = nullptr, bool ownTable = false);
    QorError(DWORD code, std::wstring_view context, bool ownTable = false);
    QorError(const QorError&) = default;
    QorError& operator=(const QorError&) = default;
    virtual ~QorError() = default;
    bool operator==(DWORD code) const { return m_code == code; }
    bool operator==(const QorError& other) const { return m_code == other.m_code; }

    DWORD GetErrorCode() const { return m_code; }
    void ChangeContext(DWORD contextId, HINSTANCE module = nullptr);
    void AddTo(DWORD code, DWORD contextId, HINSTANCE module = nullptr);  ///< an earlier error

    /// Message, date and time, context; with the chain, the earlier errors come first, the latest on top.
    CString GetErrorString(bool withChain) const;
    int GetErrorMessage(std::span<wchar_t> buffer) const;  ///< all of that, cut to fit; 0 when nothing was written
    /// Shows it in a message box and returns the button. `stringId`: the program's text for an error without one.
    virtual int ReportError(DWORD type = 0, DWORD stringId = 0) const;

    static DWORD SetOpcError(HRESULT);  ///< keeps the result of a failed call and returns QOR_E_OPC_CALL_FAILED
    static DWORD GetLastError();        ///< what SetOpcError kept last, whatever the thread
    static QorError* GetAllocationError(DWORD contextId, HINSTANCE module = nullptr);  ///< one for each thread
    static void SetResourceInstance(HINSTANCE);
    static HINSTANCE GetResourceInstance();

protected:
    virtual void SetErrorString() const;  ///< looks the message up, when it is first needed
    mutable CString m_message;

private:
    static thread_local QorError m_allocationError;
    CString OwnText() const;
    DWORD m_code;
    bool m_ownTable;
    std::int64_t m_created;  ///< seconds since 1970
    CString m_context;
    std::vector<QorError> m_chain;
    static std::atomic<HRESULT> m_dwLastError;
};

/// The connected server, as far as errors need it. The client's proxy of the server is one.
class OPCServer {
public:
    virtual ~OPCServer() = default;
    /// The server's own text for a result code; false when there is no connection.
    virtual bool GetErrorString(HRESULT code, CString& text) const = 0;
};

/// A failed call of the server: its code is the call's result, its message the server's.
class QorOPCError : public QorError {
public:
    QorOPCError() = default;
    QorOPCError(const OPCServer*, DWORD code, DWORD contextId, HINSTANCE module = nullptr, bool ownTable = false);
    QorOPCError(const OPCServer*, DWORD code, std::wstring_view context, bool ownTable = false);

protected:
    void SetErrorString() const override;

private:
    const OPCServer* m_server = nullptr;
};

/// Frees an error, but not the one that GetAllocationError lends.
struct QorErrorRelease {
    bool lent = false;
    void operator()(QorError* error) const {
        if (!lent) delete error;
    }
};
using QorErrorHolder = std::unique_ptr<QorError, QorErrorRelease>;

/// The error object for a result code, never null:  CreateQorError(result, 10007)->ReportError();
QorErrorHolder CreateQorError(DWORD code, DWORD contextId = 0, HINSTANCE module = nullptr, bool ownTable = false);
/// Whom CreateQorError asks for the text of a failed call; it has to outlive every error.
void SetErrorServer(const OPCServer*);
