/*
 * Turns one line of a file into typed values for the fields of a HART command. BuildHartRequest
 * finds a text for each field, in the line, the file or the translation itself, and FieldValue
 * fits it to the field's width. A unit is looked up by its variable in UnitOf. The first field
 * that fails ends the work with an empty list, so a caller gets a reason and never half a request.
 */
#include "client/transfer/hartrequest.h"
#include "catalogue/units.h"
#include "client/transfer/converters.h"
#include "client/transfer/values.h"
#include <algorithm>

namespace {
using Text = std::optional<CString>;
constexpr Register kModbusAddress = "w40313_ModbusSlaveAddress";

std::optional<VARIANT> FieldValue(const RequestField& field, const CString& text) {
    HartField wire;
    typeOf(field.name, wire);
    if (wire.type == Wire::Float) return ParseFloat(text);
    if (wire.type == Wire::Text || wire.type == Wire::Packed) {
        // Packed text takes 6 bits a character, so 6 bytes hold 8 characters.
        const int characters = wire.type == Wire::Packed ? wire.length * 8 / 6 : wire.length;
        return std::ssize(text) <= characters ? std::optional(VARIANT(text)) : std::nullopt;
    }
    const std::int64_t highest = (std::int64_t(1) << 8 * wire.length) - 1;
    // A field with a shift holds part of a longer number: of 4660, one byte gets 18 at shift 8 and
    // 52 at shift 0. Without a shift the whole number must fit, up to 255 in one byte.
    const auto number = ParseWhole(text, 0, field.shift < 0 ? highest : UINT32_MAX);
    return number ? std::optional(VARIANT(LONG(*number >> std::max(0, field.shift) & highest))) : std::nullopt;
}

Text UnitOf(std::int64_t variable, UnitRule rule, const ConfigFile& file) {
    const auto unit = std::ranges::find(rule, variable, &UnitOfVariable::variable);
    if (unit == rule.end()) return {};
    if (!unit->fixed.empty()) return FromUtf8(unit->fixed);
    const Text code = file.GetFileValue(unit->unitRegister);
    // For a total the register holds the flow's unit, and the matching total's is sent. A code
    // that FindFlowUnit doesn't know goes out unchanged.
    const auto rate = code && unit->isTotal ? ParseWhole(*code, 0, UINT8_MAX) : std::nullopt;
    const auto flow = rate ? FindFlowUnit(int(*rate)) : std::nullopt;
    return flow ? std::to_wstring(flow->total) : code;
}
}  // namespace

HartRequest BuildHartRequest(const Translation& translation, const ItemLine& line, const ConfigFile& file,
                             const Model& model, bool withAddress) {
    HartRequest request;
    for (const RequestField* field : translation.fields) {
        if (field->from == kModbusAddress.name && !withAddress) continue;
        const CString from = FromUtf8(field->from);
        // Such a field goes out only with its own line, not with others that share the command.
        if (field->isApart && from != line.name) continue;
        Text text = from == line.name ? line.value : from.empty() ? Text() : file.GetFileValue(field->from);
        if (text) {
            if (!RegisterValue(from, *text)) return {HartRequest::BadValue};
            text = field->source == RequestField::Unit ? UnitOf(std::stoi(*text), field->rule, file)
                                                       : ToHartForm(field->from, *text, model, file);
            if (!text) return {field->source == RequestField::Unit ? HartRequest::Incomplete : HartRequest::BadValue};
        } else if (field->NeedsRegister())
            return {HartRequest::Incomplete};
        else if (field->keptIfAbsent)
            continue;
        else
            text = field->source == RequestField::Selector ? std::to_wstring(field->number) : FromUtf8(field->text);
        const auto value = FieldValue(*field, *text);
        if (!value) return {HartRequest::BadValue};
        request.values.push_back({std::string(field->name), *value});
    }
    return request;
}
