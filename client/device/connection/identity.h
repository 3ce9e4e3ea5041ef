// For screens: the line may lead to another transmitter than the one that the user connected to. The program then
// writes nothing more, closes the screens and says so. See transmitterguard.h.
#pragma once
#include "platform/base/text.h"
#include <memory>

class TransmitterGuard;

bool IsAnotherTransmitter();  ///< as far as is known; a screen that closes then asks no questions
/// Asks now, for values that must all be one transmitter's: over Modbus a reply doesn't say whose it is.
bool FindsAnotherTransmitter();

/// Before what the user asks for: the server may still leave a transmitter alone that has come back.
void EndSuspension();

/// Before a screen releases or restores something. False: it is another transmitter, and the program's message lists
/// `leftAsItWas`, a sentence like "mA output 1 is still fixed."; the screen says nothing itself.
bool MayRestore(const CString& leftAsItWas);

CString GetExchangeText(const TransmitterGuard&);  ///< that message

/// Around an action after which the transmitter may have another tag or number, such as a factory restore. Writes to
/// the tag and the numbers themselves need none. Meanwhile only the type and the device ID are compared.
class OwnIdentityChange {
public:
    OwnIdentityChange();
    OwnIdentityChange(const OwnIdentityChange&) = delete;
    ~OwnIdentityChange();

private:
    std::shared_ptr<TransmitterGuard> m_guard;
};
