// One screen for both protocols: it asks its group through an interface, and the protocol decides which class answers.
#pragma once
#include "client/device/group/group.h"

bool IsHartProtocol();  ///< of the connection; proxyserver.h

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

/// Also for groups that no screen asks anything of: QorGroupConfigED() : QorGroup(FindGroupKind(64)) { bind(...); ... }
GroupKind FindGroupKind(int number, bool oneClass = true);

template <int Number, class I, class ModbusImpl, class HartImpl = ModbusImpl>
class GroupBase : public QorGroup, public I {
public:
    /// Of the connected protocol's class. A kind that offers nothing over a protocol has none there: its group is
    /// empty.
    static std::unique_ptr<GroupBase> CreateGroup() {
        const auto make = IsHartProtocol() ? GroupClass<HartImpl>::make : GroupClass<ModbusImpl>::make;
        return std::unique_ptr<GroupBase>(make ? static_cast<GroupBase*>(make()) : new GroupBase);
    }
    template <class Impl>
    static constexpr bool IsMadeOf() {
        return std::is_same_v<Impl, ModbusImpl> || std::is_same_v<Impl, HartImpl>;
    }

protected:
    GroupBase() : QorGroup(FindGroupKind(Number, std::is_same_v<ModbusImpl, HartImpl>)) {}
};

/// What a screen's base sees of its group.
class GROUP_POINTER_WRAPPER {
public:
    virtual QorGroup* GetGroup() const = 0;
    QorGroup* GetHartGroup() const { return GetGroup() && GetGroup()->IsHart() ? GetGroup() : nullptr; }
    QorGroup* GetModbusGroup() const { return GetGroup() && !GetGroup()->IsHart() ? GetGroup() : nullptr; }

protected:
    ~GROUP_POINTER_WRAPPER() = default;
};
/// Makes the group that fits the protocol of the moment, and owns it:
/// TEMPLATE_GROUP_POINTER_WRAPPER<FixMa1OutGroup> m_wrapper;  ...  m_wrapper.group->FixOutput(12);
template <class G>
class TEMPLATE_GROUP_POINTER_WRAPPER final : public GROUP_POINTER_WRAPPER {
public:
    const std::unique_ptr<G> group = G::CreateGroup();
    QorGroup* GetGroup() const override { return group.get(); }
};
class DUMMY_GROUP_POINTER_WRAPPER final : public GROUP_POINTER_WRAPPER {
public:
    QorGroup* GetGroup() const override { return nullptr; }
};
