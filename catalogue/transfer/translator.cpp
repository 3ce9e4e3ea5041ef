#include "catalogue/transfer/translator.h"
#include <algorithm>
#include <map>

namespace {
std::vector<std::string> NamesIn(std::string_view fields, const Model& model) {
    std::vector<std::string> names;
    eachField(fields, model.type, [&](const HartField& f) { names.push_back(f.name()); });
    return names;
}

std::optional<Translation> Translate(const Translator& translator, std::string_view registerName, ModelAt at) {
    if (!translator.where.Holds(at)) return {};
    const ModelFacts facts = factsOf(at.model.type, at.revision);
    Translation t{formOf(translator.write, facts), formOf(translator.read, facts), {}, {}};
    if (!t.write || !t.read) return {};
    const auto isOwn = [&](const RequestField* f) { return f->source == RequestField::Own && f->from == registerName; };
    const std::vector<std::string> request = NamesIn(t.write->request, at.model);
    for (const RequestField& field : translator.fields()) {
        if (!field.where.Holds(at) || std::ranges::find(request, field.name) == request.end()) continue;
        const auto same = std::ranges::find(t.fields, field.name, &RequestField::name);
        if (same == t.fields.end())
            t.fields.push_back(&field);
        else if (!isOwn(*same))
            *same = &field;
    }
    std::ranges::copy_if(t.fields, std::back_inserter(t.own), isOwn);
    return t.own.empty() ? std::nullopt : std::optional(t);
}
}  // namespace

bool Where::Holds(ModelAt at) const {
    return (!models || models->Contain(at.model)) && at.revision >= from &&
           (!onlyLater || isLater(at.model, at.revision));
}

std::optional<Translation> FindTranslation(std::string_view registerName, ModelAt at) {
    static const auto kByRegister = [] {
        std::multimap<std::string_view, const Translator*> all;
        for (const Translator& translator : AllTranslators())
            for (const RequestField& field : translator.fields())
                if (field.source == RequestField::Own) all.emplace(field.from, &translator);
        return all;
    }();
    for (auto [row, end] = kByRegister.equal_range(registerName); row != end; ++row)
        if (auto found = Translate(*row->second, registerName, at)) return found;
    return {};
}
