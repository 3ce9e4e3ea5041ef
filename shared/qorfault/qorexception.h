// An error object for code that prefers to throw.
#pragma once
#include "shared/qorfault/qorerror.h"
#include <exception>

class QorException : public std::exception {
public:
    bool operator==(DWORD code) const { return m_error == code; }
    bool operator==(const QorException& other) const { return m_error == other.m_error; }
    void AddTo(DWORD code, DWORD contextId, HINSTANCE module = nullptr) { m_error.AddTo(code, contextId, module); }
    CString GetErrorString(bool withChain) const { return m_error.GetErrorString(withChain); }
    int GetErrorMessage(std::span<wchar_t> buffer) const { return m_error.GetErrorMessage(buffer); }
    int ReportError(DWORD type = 0, DWORD stringId = 0) const { return m_error.ReportError(type, stringId); }
    void Delete();  ///< frees what QorExceptionGenerator made; nothing happens to the shared exception

    static QorException* GetMemException() { return &m_AllocationException; }  ///< stands in when there is no memory

private:
    friend class QorExceptionGenerator;
    QorException(DWORD code, DWORD contextId, HINSTANCE module) : m_error(code, contextId, module) {}
    static QorException m_AllocationException;
    QorError m_error;  // its chain holds the earlier exceptions
};

class QorExceptionGenerator {
public:
    struct Release {
        void operator()(QorException* e) const { e->Delete(); }
    };
    /// Never null: the shared exception when there is no memory.
    static std::unique_ptr<QorException, Release> Create(DWORD code, DWORD contextId, HINSTANCE module = nullptr);
};
