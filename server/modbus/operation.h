// Reading and writing items: their registers travel in joined requests.
#pragma once
#include "server/modbus/rangemap.h"
#include <type_traits>

/// What the tags of both operations see of them.
HRESULT GetTagResult(COPCTag&, const CBusgateRangeMap&);

template <class Base>
class CBusgateOperation final : public Base {
public:
    explicit CBusgateOperation(CBusgateSerialScanner& scanner)
        : Base(scanner), m_ranges(std::is_same_v<Base, COPCWriteOperation>), m_ports(scanner) {}

    HRESULT SetUp(std::span<const COPCItem> items) override {
        m_ranges.Clear();
        const HRESULT h = Base::SetUp(items);
        return FAILED(h) ? h : m_ranges.Join();
    }
    CBusgateRangeMap& GetRanges() { return m_ranges; }

protected:
    HRESULT Execute() override { return m_ranges.Execute(m_ports); }
    HRESULT GetTagResult(COPCTag& tag) override { return ::GetTagResult(tag, m_ranges); }

private:
    CBusgateRangeMap m_ranges;
    const CBusgateSerialScanner& m_ports;
};
using CBusgateReadOperation = CBusgateOperation<COPCReadOperation>;
using CBusgateWriteOperation = CBusgateOperation<COPCWriteOperation>;

class CBusgateScanner : public CBusgateSerialScanner {
public:
    std::unique_ptr<COPCReadOperation> CreateReadOperation() override {
        return std::make_unique<CBusgateReadOperation>(*this);
    }
    std::unique_ptr<COPCWriteOperation> CreateWriteOperation() override {
        return std::make_unique<CBusgateWriteOperation>(*this);
    }
};
