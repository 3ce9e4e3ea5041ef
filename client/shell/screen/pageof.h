// How a screen gets its group: class DiagnosticInfo : public PageOf<DiagnosticInfoGroup, WinFormView>
#pragma once
#include <utility>

class ConfigPage;

/// A page, view or dialog with a group of that kind, which its base owns and takes as the last argument.
template <class Group, class Base = ConfigPage>
class PageOf : public Base {
public:
    template <class... Arguments>
    explicit PageOf(Arguments&&... arguments) : Base(std::forward<Arguments>(arguments)..., Group::CreateGroup()) {}

protected:
    Group& group() const { return static_cast<Group&>(*this->GetGroup()); }
};
