// Where the clients of one server program find it: a socket in a folder that only its user can enter.
#pragma once
#include "platform/base/guid.h"
#include <string>

namespace com {
/// While one exists, no other process starts or ends the same server.
class Place {
public:
    explicit Place(const GUID& application);
    Place(const Place&) = delete;
    ~Place();
    explicit operator bool() const { return m_guard >= 0; }  ///< false when the folder isn't private
    int Connect() const;                                     ///< a socket, or -1
    int Listen() const;
    void Remove() const;  ///< for good

private:
    std::string m_name;
    int m_folder = -1, m_guard = -1;
};
std::string ToText(const GUID&);  ///< 32 digits
}  // namespace com
