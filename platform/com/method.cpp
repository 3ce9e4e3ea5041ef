/*
 * Keeps the process's table of callable methods: constructors enter them under a hash of their
 * name, Find looks one up by id, and Fingerprint condenses the names into one number.
 */
#include "platform/com/method.h"
#include <cstdlib>
#include <map>

static auto& Methods() {
    // Made on first use, because methods register themselves during static initialization.
    static auto* all = new std::map<std::uint64_t, const Method*>;
    return *all;
}
static std::uint64_t Hash(const char* text, std::uint64_t h) {  // FNV-1a
    for (; *text; ++text) h = (h ^ BYTE(*text)) * 1099511628211u;
    return h;
}
Method::Method(const char* n, decltype(send) s, decltype(back) b, decltype(serve) v)
    : name(n), id(Hash(n, 14695981039346656037u)), send(s), back(b), serve(v) {
    if (!Methods().emplace(id, this).second) std::abort();
}
const Method* Method::Find(std::uint64_t id) {
    const auto at = Methods().find(id);
    return at == Methods().end() ? nullptr : at->second;
}
std::uint64_t Method::Fingerprint() {
    std::uint64_t h = 1;
    // The map is walked in ascending id order, so the order of construction doesn't change the
    // result.
    for (const auto& [id, method] : Methods()) h = Hash(method->name, h);
    return h;
}
