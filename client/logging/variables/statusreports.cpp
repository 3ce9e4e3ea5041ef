/*
 * Collects the transmitter's status bits as item, mask and name, and later turns the raised ones
 * into a single line of text. SetUp has to run first: it fills the list from the HART or the
 * Modbus tables and gives the group the items that GetText then looks up by id. GetText asks the
 * device for nothing; it uses what the last read of the group has brought.
 */
#include "client/logging/variables/statusreports.h"
#include "client/device/connection/session.h"
#include "client/logging/texts.h"

void StatusReports::SetUp(CDataLoggerDB& database) {
    // A HART path stands for up to 16 bits, tried from 0x8000 down to 1; a mask without a name in
    // the database is left out.
    if (m_group.IsHart()) {
        for (const CString& path : database.ListValues(L"HartStatusParams", L"ParamPath"))
            for (int mask = 0x8000; mask; mask >>= 1)
                if (const CString name = database.GetBitValueName(mask, LastPart(path)); !name.empty())
                    m_bits.push_back({Session().TranslateItemId(path), mask, name});
    } else
        for (const CString& name : database.ListValues(L"StatusVars", L"Name"))
            m_bits.push_back({database.GetModbusRegName(name), database.GetMask(name), name});

    std::set<CString> ids;
    std::vector<std::unique_ptr<ClientSideItem>> items;
    // Bits of the same word share an item: the first one creates it, the others only refer to its
    // id.
    for (const Bit& bit : m_bits)
        if (ids.insert(bit.itemId).second)
            if (auto item = m_group.CreateItem(bit.itemId)) items.push_back(std::move(item));
    // Both calls give 0 for success. After a failure no item is removed, since the read can't tell
    // which ones the transmitter lacks.
    if (m_group.AddItems(std::move(items)) || m_group.ReadActiveItems()) return;

    std::vector<ClientSideItem*> lacking;  // each would cost a request a record
    for (const auto& item : m_group.GetItems())
        if (item->IsReadFailed()) lacking.push_back(item.get());
    m_group.RemoveItems(lacking);
}

CString StatusReports::GetText() const {
    CString text;
    const auto add = [&](const CString& report) { text += (text.empty() ? L"" : L" -- ") + report; };
    bool isWhole = true;
    for (const Bit& bit : m_bits)
        if (const ClientSideItem* item = m_group.FindItem(bit.itemId)) {
            // Empty when the bit could not be read: it is then not named as raised, but the text
            // says that reports are missing. A bit whose item SetUp removed doesn't count as
            // missing.
            const auto isRaised = SampleOf(item, bit.mask);
            if (isRaised == 1.f) add(bit.name);
            isWhole = isWhole && isRaised;
        }
    if (!isWhole) add(LoadString(IDS_ALARMS_MISSING));
    return text;
}
