// A technician before a live screen.
#pragma once
#include "client/shell/app/commands.h"
#include "client/shell/screen/advice.h"
#include "client/shell/screen/winformview.h"
#include "shared/qorwidgets/qoronoffpic.h"
#include "tests/client/views/configuration/configtest.h"

class Watching : public ConfigTest {
protected:
    // The order is that of the states a lamp reports, as ColorOf casts the number: 0 is Red, 1
    // Green and 2 Grey.
    enum Color { Red, Green, Grey };
    static Color ColorOf(const CWnd& screen, int light) { return Color(screen.Item<QorOnOffPic>(light)->GetState()); }
    void Start(int type, int revision, Line line, Presets presets = {}) {
        Connect({.type = type, .revision = revision, .clockRuns = false}, line, std::move(presets));
    }
    /// Spares the test the seconds between two scans.
    static void Hurry(QorGroup& group) { group.SetUpdateRate(100); }
    // The active view must be a WinFormView, or the cast throws std::bad_cast. Call it again after
    // opening another screen, which has its own group.
    void HurryView() { Hurry(*dynamic_cast<WinFormView&>(*View()).GetGroup()); }
};
