// One screen for both protocols: it asks its group through an interface, and the protocol decides which class answers.
// The screen's header names the kind of group, beside the ids of its controls:
//
//     inline constexpr KindFacts kDiagnosticInfoKind{L"DIAGNOSTIC_INFO", Modbus | Hart};
//     using DiagnosticInfoGroup =
//         GroupOf<kDiagnosticInfoKind, INothing, class QorGroupDiagnosticInfo, class HartQorGroupDiagnosticInfo>;
//
// Each class lives in a file of its own, which nobody includes. It derives from DiagnosticInfoGroup, and ends with
//
//     static const OfferGroups<QorGroupDiagnosticInfo> offered;
#pragma once
#include "client/device/access/groupconnection.h"
#include "client/device/group/group.h"
#include "client/device/group/screengroup.h"
#include "shared/qorfault/resultcodes.h"
#include <span>

/// How a group's class is made; its own file fills this in.
template <class Group>
struct GroupClass {
    static inline QorGroup* (*make)() = nullptr;
};
template <class... Groups>
struct OfferGroups {
    OfferGroups() {
        ((GroupClass<Groups>::make = [] { return static_cast<QorGroup*>(new Groups); }), ...);
        static_assert((Groups::template IsMadeOf<Groups>() && ...), "not a class of its kind");
    }
};

enum ActiveOver : int { Modbus = 1, Hart = 2 };

/// What all groups of a kind have in common.
struct KindFacts {
    const wchar_t* name;  ///< of the server group: groups of one name share one
    int active = 0;       ///< over these protocols they get values by subscription from the start
    int hartRate = -1;    ///< milliseconds; -1 follows the line's speed
    const wchar_t* hartName = nullptr;
    constexpr GroupKind Over(bool hart) const {
        return {hart && hartName ? hartName : name, (active & (hart ? Hart : Modbus)) != 0, hart ? hartRate : -1};
    }
};

/// What a screen can ask of its group. An operation that a group doesn't override answers as if it weren't offered; it
/// never touches the device or an out-parameter. Codes are 0 for success.
struct GroupInterface {
    virtual ~GroupInterface() = default;
    static constexpr DWORD kNotOffered = QOR_E_NOT_SUPPORTED;
};
struct INothing : GroupInterface {};

/// In the place of a class, for a protocol over which the kind offers nothing: its group is empty there.
class NoGroup;

/// One name: the same class over both protocols.
template <const KindFacts& Facts, class I, class ModbusImpl, class HartImpl = ModbusImpl>
class GroupOf : public QorGroup, public I {
public:
    /// Of the connected protocol's class.
    static std::unique_ptr<GroupOf> CreateGroup() {
        const auto make = IsHartProtocol() ? GroupClass<HartImpl>::make : GroupClass<ModbusImpl>::make;
        return std::unique_ptr<GroupOf>(make ? static_cast<GroupOf*>(make()) : new GroupOf);
    }
    template <class Impl>
    static constexpr bool IsMadeOf() {
        return std::is_same_v<Impl, ModbusImpl> || std::is_same_v<Impl, HartImpl>;
    }

protected:
    GroupOf() : QorGroup(Facts.Over(IsHartProtocol())) {}
};
