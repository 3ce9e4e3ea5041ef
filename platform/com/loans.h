// Beside the standard's interfaces: what a client takes from a transmitter for a while, such as an output that it
// fixes. The server gives it back should the client vanish.
#pragma once
#include "platform/base/variant.h"
#include "platform/com/com.h"
#include <filesystem>
#include <span>

/// What an item holds, or is to hold.
struct LoanField {
    CString item;
    VARIANT value = {};     ///< a float is a number, in whatever order its bytes travel
    DWORD mask = 0;         ///< only these bits; 0: all
    CString unitItem = {};  ///< tells the unit of the moment; the value is in `unit`
    LONG unit = 0;
    CString source = {};      ///< in place of a value: what this item holds at the moment, since it isn't ours
    bool isMeasured = false;  ///< about the value, and perhaps so by itself: it can't show that something is back
    auto fields() { return std::tie(item, value, mask, unitItem, unit, source, isMeasured); }
};
using LoanNumber = std::uint64_t;  ///< no two have the same; a later one has a higher number
struct Loan {
    using Fields = std::vector<LoanField>;
    Fields owner = {};           ///< tells the transmitter from all others
    Fields questions = {};       ///< are written before `taken` can be read: the request of a HART command
    Fields taken = {};           ///< as the client leaves it
    Fields former = {};          ///< written together, they give it back
    CString byteOrderItem = {};  ///< where the transmitter tells the order of a float's bytes
    LoanNumber number = 0;
    auto fields() { return std::tie(owner, questions, taken, former, byteOrderItem, number); }
};
// The client's notes of them, each a file. Whoever has given a loan back deletes its note.
std::filesystem::path LoanFolder();
std::filesystem::path NoteOf(LoanNumber);
void DeleteNote(LoanNumber);

struct ILoans : virtual IUnknown {
    static constexpr IID iid{"5B0E6A0E-5D0C-4B7B-9C1D-0F4C7E0A9A53"};
    /// All that the client has at the moment. Given back when it has gone.
    virtual HRESULT Keep(std::span<const Loan> all) { return Call<&ILoans::Keep>(all); }
    /// S_FALSE when it isn't as the client has left it. Fails without an answer, and at another transmitter.
    virtual HRESULT IsTaken(const Loan& loan) { return Call<&ILoans::IsTaken>(loan); }
    virtual HRESULT GiveBack(const Loan& loan) { return Call<&ILoans::GiveBack>(loan); }  ///< likewise
};
