// A technician who calibrates and tests: the transmitter's clock stands still until a test pushes it.
#pragma once
#include "client/shell/app/commands.h"
#include "tests/client/views/technician.h"

struct Connection {
    int type, revision;
    Technician::Line line;
};
inline constexpr Technician::Line kHart = Technician::HartRs485, kModbus = Technician::ModbusRtu;
inline std::string NameOf(const Connection& c) {
    return std::string(modelOf(c.type)->name) + std::to_string(c.revision) + (c.line == kHart ? "Hart" : "Modbus");
}
inline constexpr auto kByConnection = [](const auto& info) { return NameOf(info.param); };

class Calibrating : public Technician {
protected:
    using Names = std::vector<std::string>;
    void Connect(const Connection& c) {
        ConnectTo({.type = c.type, .revision = c.revision, .clockRuns = false}, c.line);
        app.GetTransmitter()->RefreshMonitorGroup();  // the menu depends on the channels
    }
    /// Runs the script in the dialog of that command, and closes it unless the script has.
    void InDialog(int command, const std::function<void(Screen)>& script) {
        ExpectDialog([&](CWnd& dialog) {
            script({dialog});
            Screen{dialog}.close();
        });
        Choose(command);
    }
    /// Clicks a button that asks first, and says yes.
    static void Confirmed(Screen s, int button) {
        s.click(button);
        const std::vector<CString> messages = TakeMessages();
        EXPECT_EQ(messages.size(), 1u) << (messages.empty() ? "" : ToUtf8(messages.back()));
    }
    static void Declined(Screen s, int button) {
        AnswerMessages({IDCANCEL});
        Confirmed(s, button);
    }
    static bool Has(const CString& text, const wchar_t* part) { return text.find(part) != text.npos; }
    static bool Shows(Screen s, int id, const wchar_t* part) {
        return Wait([&] { return Has(s.text(id), part); });
    }
    static bool IsFilled(Screen s, int id) {
        return Wait([&] { return !s.text(id).empty(); });
    }
};

class OnEach : public Calibrating, public testing::WithParamInterface<Connection> {
protected:
    void SetUp() override { Connect(GetParam()); }
    static bool IsHart() { return GetParam().line == kHart; }
};
