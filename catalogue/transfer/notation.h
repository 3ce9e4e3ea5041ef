// The words in which translators.cpp is written. A register or a field that the catalogue lacks doesn't compile.
#pragma once
#include "catalogue/transfer/translator.h"

struct Field : RequestField {
    consteval Field OrKept() { return keptIfAbsent = true, *this; }
    consteval Field Apart() { return isApart = true, *this; }
    consteval Field Bits(int lowest) { return shift = lowest, *this; }
    consteval Field ReadAs(std::string_view other) { return readAs = other, *this; }
    consteval Field On(Where only) { return where = only, *this; }
};
using Fields = std::initializer_list<Field>;

consteval Field Line(std::string_view name, Register r) {
    return {{.name = name, .source = Field::Own, .from = r.name, .readAs = name}};
}
consteval Field From(std::string_view name, Register r) {
    return {{.name = name, .source = Field::Sister, .from = r.name}};
}
consteval Field UnitOf(std::string_view name, Register variable, UnitRule rule) {
    return {{.name = name, .source = Field::Unit, .from = variable.name, .rule = rule}};
}
consteval Field Select(std::string_view name, int which) {
    return {{.name = name, .source = Field::Selector, .number = which}};
}
consteval Field Fixed(std::string_view name, std::string_view text) { return {{.name = name, .text = text}}; }
consteval Field Kept(std::string_view name) { return {{.name = name, .keptIfAbsent = true}}; }

consteval Where Only(ModelNames models, int from = 0) { return {models, from}; }
inline constexpr Where kAll, kLater{.onlyLater = true};

consteval Translator Via(Where where, HartSet write, HartSet read, Fields fields) {
    Translator t{where, write, read};
    for (const Field& field : fields) {
        if (!hasField(write, field.name)) throw "the write command has no such field";
        if (field.source == Field::Own && !hasField(read, field.readAs)) throw "the read command lacks the field";
        t.room[t.count++] = field;
    }
    return t;
}
consteval Translator Via(HartSet write, HartSet read, Fields fields) { return Via(kAll, write, read, fields); }
