// Registers and bits that the user reaches by their numbers, past the pages that know what they mean.
#pragma once
#include "catalogue/modbuscatalogue.h"
#include "client/views/configuration/tools/rawvalue.h"
#include <functional>

class QorEdit;

enum RegisterTable : int { kCoils = 0, kDiscreteInputs = 1, kInputRegisters = 3, kHoldingRegisters = 4 };

struct RegisterRange {
    int table, first, count;

    static RegisterRange Of(std::string_view name);
    static RegisterRange Of(int table, const CString& number, int bytes);  ///< empty for a text that is no number

    /// Of its first one, in the client database; where its table has none, in the other table of bits or of words.
    CString FindName() const;
    bool Touches(Register) const;
    bool HoldsPassword() const;
    bool operator==(const RegisterRange&) const = default;
};

/// Runs `write`, after which the program follows a new tag or byte order. No other write may excuse another identity:
/// it is another transmitter.
DWORD WriteByHand(const RegisterRange&, const std::function<DWORD()>& write);

/// An edit that loses its mask loses its text too.
void MaskIf(bool, QorEdit&);
