#include "shared/qorfault/qorexception.h"
#include "shared/qorfault/messages.h"
#include <new>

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
