#pragma once
#include "client/shell/screen/progresswnd.h"
#include "client/views/configuration/curves/curveregisters.h"
#include <functional>

/// Reads and writes values of the selected curve, with a progress window. The group rests meanwhile, and the indexes
/// are put back in the end. Open no message box while it lives.
class CurveWalk {
public:
    enum Direction { Reading, Writing };
    CurveWalk(CWnd& page, QorGroup&, Direction, std::size_t steps);
    CurveWalk(const CurveWalk&) = delete;
    ~CurveWalk();

    // Each is one step, and serves messages. Once the page's window has gone, they fail.
    DWORD Read(const Curve::Place&);                                       ///< into the group's item
    DWORD Read(const Curve::Place&, std::span<const Register> shownWith);  ///< at once, and fails as a whole
    /// `request` gives the item its value to write, or answers why not.
    DWORD Write(const Curve::Place&, const std::function<DWORD(ClientSideItem&)>& request);
    bool IsUndisturbed();  ///< nobody else has moved an index. Each write asks first; ask in the end, too

private:
    struct Index {
        Register name;
        int before = -1, wanted = Curve::Place::Any;
        DWORD result = 0;  ///< of writing `wanted`: it isn't tried again for each cell
    };
    DWORD Step(const Curve::Place&, const std::function<DWORD(ClientSideItem&)>& access);
    DWORD Move(Index&, int to);
    DWORD CheckIndexes();
    DWORD Paused(DWORD written) const;

    CWnd& m_page;
    QorGroup& m_group;
    CProgressWnd m_progress;
    Index m_curve{Curve::kIndex}, m_row{Curve::kRowIndex}, m_column{Curve::kColumnIndex};
};
