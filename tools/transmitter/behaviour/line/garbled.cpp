// A line on which a frame is garbled now and then, whoever sends it.
#include "tools/transmitter/behaviour/behaviour.h"
#include <random>

namespace simulated {
namespace {
class Garbled : public Behaviour, Neighbour {
public:
    explicit Garbled(State& s) : Behaviour(s) {
        state.neighbours.push_back(this);
        OnOrder("garbled", "N: one frame in N is, by chance; 0: none",
                [this](std::istream& words) { return bool(words >> m_oneIn); });
    }
    bool IsOn(int) const override { return m_oneIn > 0; }
    void Disturb(Bytes& frame) override {
        if (m_oneIn <= 0 || m_random() % unsigned(m_oneIn)) return;
        const auto begin = std::ranges::find_if(frame, [](std::uint8_t b) { return b != 0xFF; });  // behind preambles
        if (begin != frame.end()) begin[m_random() % (frame.end() - begin)] ^= std::uint8_t(1 + m_random() % 255);
    }

private:
    int m_oneIn = 0;
    std::mt19937 m_random;
};
const Offer<Garbled> offered;
}  // namespace
}  // namespace simulated
