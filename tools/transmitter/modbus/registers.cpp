/*
 * Carries out Modbus requests on the transmitter's memory. A request is turned into a range of
 * register numbers, and function, count and addresses are checked before memory is changed. One
 * walk over the registers then serves both reading and writing, with floats put into the chosen
 * byte order on the way. A refusal is the function code with its high bit set, followed by an
 * exception code.
 */
#include "tools/transmitter/modbus/registers.h"

namespace simulated {
namespace {
enum Exception : std::uint8_t { IllegalFunction = 1, IllegalAddress = 2, IllegalValue = 3 };
constexpr int kTableSize = 10000;

Bytes Refuse(std::uint8_t function, Exception code) { return {std::uint8_t(function | 0x80), code}; }

/// Between the memory's order of a float's bytes and the line's; each order undoes itself.
Bytes Reorder(const RegisterEntry& entry, const Bytes& bytes, int code) {
    // Order 1 swaps the words: 100.0, in memory 42 C8 00 00, is sent as 00 00 42 C8. The mask at
    // the use keeps the index within the four rows.
    constexpr std::size_t kOrders[][4] = {{0, 1, 2, 3}, {2, 3, 0, 1}, {1, 0, 3, 2}, {3, 2, 1, 0}};
    if (FormOf(entry.name) != Form::Float) return bytes;
    Bytes out(4);
    for (std::size_t i = 0; i < 4; ++i) out[i] = bytes[kOrders[code & 3][i]];
    return out;
}

/// Calls visit(entry, its first word in the range, place in the range, words) for each register; false ends it.
template <class Visit>
bool EachRegister(Memory& memory, const ModbusRange& range, Visit visit) {
    for (int i = 0; i < range.count;) {
        // The offset isn't 0 when a range starts inside a register: from the second word of a
        // float it is 1, and one word is left. The entry is used without a test, so callers must
        // have checked that each address has one.
        const auto [entry, offset] = memory.registers().At(range.first + i);
        const int words = std::min(entry->words() - offset, range.count - i);
        if (!visit(*entry, offset, i, words)) return false;
        i += words;
    }
    return true;
}
Bytes Read(Memory& memory, const ModbusRange& range, int order, std::size_t size) {
    Bytes data(size);
    EachRegister(memory, range, [&](const RegisterEntry& entry, int offset, int at, int words) {
        const Bytes bytes = Reorder(entry, memory.Load(entry.name), order);
        // The first bit goes into the lowest place: the tenth coil, at 9, lands in byte 1, bit 1.
        if (range.bits)
            data[std::size_t(at / 8)] |= std::uint8_t(WholeOf(bytes) << at % 8);
        else
            std::copy_n(bytes.begin() + 2 * offset, 2 * words, data.begin() + 2 * at);
        return true;
    });
    return data;
}
bool Write(Memory& memory, const ModbusRange& range, int order, ByteView data) {
    return EachRegister(memory, range, [&](const RegisterEntry& entry, int offset, int at, int words) {
        if (range.bits) return memory.Write(entry.name, BytesOf(data[std::size_t(at / 8)] >> at % 8 & 1u, 1));
        // A request may cover only one word of a float, so the present value is loaded in the
        // line's order, overlaid, and turned back as a whole. The other word keeps its content.
        Bytes bytes = Reorder(entry, memory.Load(entry.name), order);
        std::copy_n(data.begin() + 2 * at, 2 * words, bytes.begin() + 2 * offset);
        return memory.Write(entry.name, Reorder(entry, bytes, order));
    });
}
}  // namespace

ModbusRange RangeOf(ByteView request) {
    if (request.size() < 5) return {};
    // The table is the leading digit of the register's number: request 03 00 C2 00 02 gives 40000
    // + 194 + 1 = 40195 and two words. Functions 5 and 6 carry a value where others have a count,
    // so they count as one.
    const int f = request[0], table = f == 2 ? 1 : f == 4 ? 3 : f == 3 || f == 6 || f == 16 ? 4 : 0;
    return {.first = table * kTableSize + int(WholeOf(request.subspan(1, 2))) + 1,
            .count = f == 5 || f == 6 ? 1 : int(WholeOf(request.subspan(3, 2))),
            .bits = table <= 1,
            .writes = f == 5 || f == 6 || f == 15 || f == 16};
}

Bytes ExecuteModbus(Memory& memory, ByteView request) {
    constexpr int kMostBitsRead = 2000, kMostBitsWritten = 1968, kMostWordsRead = 125, kMostWordsWritten = 123;
    const std::uint8_t function = request[0];
    const bool known = (function >= 1 && function <= 6) || function == 15 || function == 16;
    if (!known || request.size() < 5) return Refuse(function, known ? IllegalValue : IllegalFunction);
    const ModbusRange range = RangeOf(request);
    const int most = range.bits     ? range.writes ? kMostBitsWritten : kMostBitsRead
                     : range.writes ? kMostWordsWritten
                                    : kMostWordsRead;
    if (range.count < 1 || range.count > most) return Refuse(function, IllegalValue);
    // The last number in a table is 9999, at address 9998. Going further would run into the next
    // table's numbers.
    if (int(WholeOf(request.subspan(1, 2))) + range.count >= kTableSize) return Refuse(function, IllegalAddress);
    // Every address is checked before the first access, so a gap in the range can't leave a write
    // half done.
    for (int i = 0; i < range.count; ++i)
        if (!memory.registers().At(range.first + i).entry) return Refuse(function, IllegalAddress);

    const std::size_t size = std::size_t(range.bits ? (range.count + 7) / 8 : 2 * range.count);
    // Read once before any write, so a request that changes this register is still handled in the
    // old order throughout.
    const int order = memory.Whole("wnc40521_FloatingPointByteOrderCode");
    if (!range.writes) {
        Bytes reply{function, std::uint8_t(size)};
        Append(reply, Read(memory, range, order, size));
        return reply;
    }
    const std::uint32_t value = WholeOf(request.subspan(3, 2));
    // The first data byte, FF or 00, has the wanted state in its lowest bit, so Write can treat it
    // like packed coils.
    if (function == 5 && value != 0xFF00 && value != 0) return Refuse(function, IllegalValue);
    // The length is compared before byte 5 is read, and it ensures that Write finds all its data
    // from byte 6 on.
    if (function >= 15 && (request.size() != 6 + size || request[5] != size)) return Refuse(function, IllegalValue);
    if (!Write(memory, range, order, request.subspan(function >= 15 ? 6 : 3))) return Refuse(function, IllegalValue);
    // For one coil or register this repeats address and value, for several the address and count
    // without the data.
    return Bytes(request.begin(), request.begin() + 5);
}
}  // namespace simulated
