// Early transmitters need a while until their registers show the density curve that was selected.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
class LateCurves : public Behaviour {
public:
    explicit LateCurves(State& s) : Behaviour(s) {
        OnOrder("curves", "MS: a newly selected density curve shows only after so many milliseconds",
                [this](std::istream& rest) { return bool(rest >> m_delayMs) && m_delayMs >= 0; });
        memory.OnWrite(kIndex, [this](double, int) {
            m_former = Shown(memory.Whole(kIndex));
            m_selectedAt = state.seconds;
            return true;
        });
        memory.ShowThrough(kIndex, [this](int selected) { return Shown(selected); });
    }

private:
    int Shown(int selected) const { return (state.seconds - m_selectedAt) * 1000 < m_delayMs ? m_former : selected; }

    static constexpr std::string_view kIndex = "wnc40527_CurveConfigurationIndex";
    int m_delayMs = 0, m_former = 0;
    double m_selectedAt = 0;
};
const Offer<LateCurves> offered;
}  // namespace
}  // namespace simulated
