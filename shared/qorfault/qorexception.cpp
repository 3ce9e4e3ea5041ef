#include "shared/qorfault/qorexception.h"
#include "shared/qorfault/messages.h"
#include "shared/qorfault/reporting.h"
#include <new>

void QorException::AddTo(DWORD code, DWORD contextId, HINSTANCE module) {
    m_chain.emplace_back(code, contextId, module);
}
CString QorException::GetErrorString(bool withChain) const {
    CString text;
    if (withChain)
        for (auto earlier = m_chain.rbegin(); earlier != m_chain.rend(); ++earlier)
            text += earlier->GetErrorString(false) + L"\n\n";
    return text + m_error.GetErrorString(false);
}
int QorException::GetErrorMessage(std::span<wchar_t> buffer) const { return CopyCut(GetErrorString(true), buffer); }
int QorException::ReportError(DWORD type, DWORD stringId) const {
    return ShowReport(GetErrorString(true), type, stringId);
}
void QorException::Delete() {
    if (this != GetMemException()) delete this;
}

QorException* QorException::GetMemException() {
    constexpr DWORD runTimeError = 5;
    static QorException shared(QOR_E_ERRSYS_OUT_OF_MEMORY, runTimeError, &QorFaultTexts);
    return &shared;
}
std::unique_ptr<QorException, QorExceptionGenerator::Release> QorExceptionGenerator::Create(DWORD code, DWORD contextId,
                                                                                            HINSTANCE module) {
    try {
        return {new QorException(code, contextId, module), Release()};
    } catch (const std::bad_alloc&) {
        return {QorException::GetMemException(), Release()};
    }
}
