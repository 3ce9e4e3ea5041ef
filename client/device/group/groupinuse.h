// Worker threads know a group by its number, since it may have gone meanwhile.
#pragma once
#include <memory>

class QorGroup;
struct GroupEntry;

/// A worker's hold on a group: empty when the group has gone, else that lives until the end of this object. Take the
/// processing token first.
class GroupInUse {
public:
    explicit GroupInUse(int number);
    GroupInUse(const GroupInUse&) = delete;
    ~GroupInUse();
    explicit operator bool() const { return m_entry != nullptr; }
    QorGroup* operator->() const { return get(); }
    QorGroup* get() const;

private:
    void Release();
    std::shared_ptr<GroupEntry> m_entry;
};

QorGroup* FindGroup(int number);   ///< without a hold: for the thread that would delete it
int RegisterGroup(QorGroup&);      ///< answers its number
void UnregisterGroup(int number);  ///< waits for the worker that uses it
