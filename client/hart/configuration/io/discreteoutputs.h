// For groups with discrete outputs. Their commands differ by model, and each output needs a read command of its own.
#pragma once
#include "client/device/group/hartcommand.h"
#include "shared/qortools/itemnames.h"

template <class Base>
class WithDiscreteOutputs : public Base {
protected:
    void BindDiscreteOutput(int index, ControlId assignment, ControlId polarity, ControlId faultAction) {
        std::unique_ptr<HartCommand> read;
        if (CreateHartCommand(QorUtility::GetHartCommandName(Base::GetOpcItemId(Opc::DiscreteOutput)), read)) return;
        read->DefineItems(*this);
        const WriteRoad write = this->through(Opc::DiscreteOutputWrite);
        this->bind(read->GetField("byDiscreteOutputFunction"), {assignment}, write);
        this->bind(read->GetField("byDiscreteOutputPolarity"), {polarity}, write);
        this->bind(read->GetField("byDiscreteOutputFaultIndication"), {faultAction}, write);
        this->refresh(*read, {index});
        m_reads.push_back(std::move(read));
    }

private:
    std::vector<std::unique_ptr<HartCommand>> m_reads;
};
