// An engine's operation: the tags enter what they need into a plan, which then talks to the devices.
#pragma once
#include "platform/opc/operation.h"
#include <future>
#include <type_traits>
#include <vector>

/// A Plan is made with "is it a write", has Clear and Join (called once all tags have entered what they need),
/// ExecutePorts with the engine's scanner, a read's stop token and the one until which it gives way, GetTagResult and
/// OnTagFailed.
template <class Base, class Plan, class Scanner>
class CPlannedOperation final : public Base {
public:
    explicit CPlannedOperation(Scanner& scanner)
        : Base(scanner), m_plan(std::is_same_v<Base, COPCWriteOperation>), m_ports(scanner) {}

    HRESULT SetUp(std::span<const COPCItem> items) override {
        m_plan.Clear();
        const HRESULT hr = Base::SetUp(items);
        return FAILED(hr) ? hr : m_plan.Join();
    }
    Plan& GetPlan() { return m_plan; }

protected:
    HRESULT Execute() override { return m_plan.ExecutePorts(m_ports, this->m_stop, this->m_givesWay); }
    HRESULT GetTagResult(COPCTag& tag) override { return m_plan.GetTagResult(tag); }
    void OnTagFailed(COPCTag& tag) override { m_plan.OnTagFailed(tag); }  // only writes call it

private:
    Plan m_plan;
    Scanner& m_ports;
};

/// Calls `run` for each of them, all at the same time as far as threads can be had.
template <class Range, class F>
void SideBySide(Range&& range, F run) {
    std::vector<std::future<void>> others;
    for (auto it = std::begin(range); it != std::end(range); ++it)
        if (it != std::begin(range)) others.push_back(std::async([&run, it] { run(*it); }));
    if (std::begin(range) != std::end(range)) run(*std::begin(range));
    for (auto& other : others) other.wait();
}
