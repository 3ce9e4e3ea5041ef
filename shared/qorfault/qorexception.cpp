/*
 * Makes exceptions on the heap and frees them; when memory runs out, one shared static exception
 * is lent instead, which Delete() must not free.
 */
#include "shared/qorfault/qorexception.h"
#include <new>

void QorException::Delete() {
    if (this != GetMemException()) delete this;
}

std::unique_ptr<QorException, QorExceptionGenerator::Release> QorExceptionGenerator::Create(DWORD code, DWORD contextId,
                                                                                            HINSTANCE module) {
    try {
        return {new QorException(code, contextId, module), Release()};
    } catch (const std::bad_alloc&) {
        return {QorException::GetMemException(), Release()};
    }
}
