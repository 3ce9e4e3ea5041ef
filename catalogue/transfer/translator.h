// How a setting that a configuration file names by its register travels over HART. The transfer builds its requests
// from this, and the client database its tables "HartDownload" and "HartUpload".
#pragma once
#include "catalogue/hartcatalogue.h"
#include "catalogue/modbuscatalogue.h"
#include <array>
#include <optional>
#include <vector>

struct ModelAt {
    const Model& model;
    int revision;  ///< tenths
};

/// The transmitters that a row is for.
struct Where {
    std::optional<ModelNames> models = {};  ///< none: all
    int from = 0;                           ///< software revision
    bool onlyLater = false;
    bool Holds(ModelAt) const;
};

/// A variable's unit: the value of a register, or a code that is always the same. Of a total, the register tells the
/// unit of its flow.
struct UnitOfVariable {
    int variable;
    std::string_view unitRegister, fixed = {};
    bool isTotal = false;
};
using UnitRule = std::span<const UnitOfVariable>;

/// One field of a write command, and where its value comes from.
struct RequestField {
    enum Source : unsigned char {
        Own,       ///< a register whose line is sent through this command
        Sister,    ///< another register of the same file
        Unit,      ///< of the variable that a register of the file assigns
        Selector,  ///< `number`: which of several; the read command is asked for the same
        Fixed
    };
    std::string_view name = {};
    Source source = Fixed;
    std::string_view from = {};  ///< the register
    std::string_view text = {};  ///< the fixed value
    bool keptIfAbsent = false;   ///< a file that lacks the register leaves it as the transmitter has it
    bool isApart = false;        ///< no field beside it tells its unit: other lines leave it as the transmitter has it
    int number = 0;
    int shift = -1;  ///< not negative: the field holds only the register's bits from here up
    UnitRule rule = {};
    std::string_view readAs = {};  ///< its name in the read command
    Where where = {};

    bool NeedsRegister() const { return !from.empty() && !keptIfAbsent; }
};

/// A write command with its read command, each standing for all its variants. Fields that a transmitter's variant lacks
/// are passed over. Of fields with one name the line's own counts, else the last.
struct Translator {
    Where where;
    HartSet write, read;
    std::array<RequestField, 36> room = {};
    std::size_t count = 0;
    std::span<const RequestField> fields() const { return {room.data(), count}; }
};
std::span<const Translator> AllTranslators();

/// How one register travels for one transmitter.
struct Translation {
    const HartRow *write, *read;
    std::vector<const RequestField*> fields;  ///< in the order in which they are set
    std::vector<const RequestField*> own;     ///< those that hold the register: one, or its parts
};
/// By the first translator that has the register as its own; nothing when the transmitter has no command for it.
std::optional<Translation> FindTranslation(std::string_view registerName, ModelAt);
