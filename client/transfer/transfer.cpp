/*
 * Saves a transmitter's settings to a text file or sends them from one. Prepare opens the file and
 * asks the user, Run passes the settings one by one through the Road for the protocol in use, and
 * ReportEnd turns the flags that Run left into messages. GoesOn stands between two settings, so
 * that a stop, a failed write or a changed transmitter takes effect there. In a send, m_taken has
 * the confirmed values and m_kept those that the transmitter keeps: the first decides which lines
 * may go yet, and both are compared at the end.
 */
#include "client/transfer/transfer.h"
#include "catalogue/settingunits.h"
#include "catalogue/units.h"
#include "catalogue/variables.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/connection/identity.h"
#include "client/device/connection/proxyserver.h"
#include "client/device/connection/transmitter.h"
#include "client/device/delivery/messages.h"
#include "client/device/displays/displays.h"
#include "client/device/kinds/options.h"
#include "client/device/kinds/portcodes.h"
#include "client/transfer/texts.h"
#include "client/transfer/values.h"
#include "platform/base/encodings.h"
#include "platform/ui/window.h"
#include "shared/qortools/messagebox.h"
#include "shared/qortools/numbers.h"
#include <algorithm>
#include <numeric>
#include <set>

static constexpr Register kApiSwitch = "b00072_EnableAPI2540", kTag = "str40068_Tag_Str8";
static constexpr Register kProtocol = "wnc41132_RS485ProtocolSetting";

/// Of the meter, and not of its task: a file from another one has others.
static constexpr Register kOfMeter[] = {kTag,
                                        "str40072_FlowCalFactor_Str10",
                                        "sfp40159_DensityCalConstant1",
                                        "sfp40161_DensityCalConstant2",
                                        "sfp40163_DensityTemperatureCoefficient",
                                        "sfp40155_Density1",
                                        "sfp40157_Density2",
                                        "sfp40303_DensityFDCalibration",
                                        "str40080_TemperatureCalSlopeAndOffset_Str16"};

/// It changes the line for all others, or locks some of them.
static bool ComesLast(const ItemLine& line) {
    constexpr Register kAddresses[] = {"w40047_HARTSlaveAddressNickname", "w40313_ModbusSlaveAddress"};
    constexpr Register kCurveLock = "b00085_EnableLockedEDCurves";
    const std::string setting = ToUtf8(line.name);
    // A curve lock of 0 needn't wait: it opens the curves and holds up no line behind it.
    return setting.find("_RS485") != setting.npos || std::ranges::count(kAddresses, setting, &Register::name) ||
           (setting == kCurveLock.name && line.value != L"0");
}
/// The setting says how the connected transmitter is reached. Early Ostras have one address for both protocols.
static std::optional<ConnectParameters> WayBy(const std::string& setting, int value, const ItemFilter& f) {
    constexpr int kFirstWithOwnAddress = 37;
    const bool hasOneAddress = f.model.line == Family::Ostra && f.revision < kFirstWithOwnAddress;
    const auto is = [&](Register r) { return setting == r.name; };
    // The condition before the question mark is the whole disjunction. An Ostra of revision 36 is
    // therefore followed by its HART address even over Modbus, one of revision 37 by its Modbus
    // address.
    if (f.isHart || hasOneAddress ? is("w40047_HARTSlaveAddressNickname") : is("w40313_ModbusSlaveAddress"))
        return ConnectParameters{.hart = f.isHart, .address = value};
    if (f.isHart) return {};
    if (is(kProtocol) && PortProtocol::IsModbus(value)) return ConnectParameters{.mode = value == PortProtocol::Rtu};
    // The codes double the rate: 0 is 1200, 3 is 9600 and 5 is 38400. Higher ones are not
    // followed.
    if (is("wnc41133_RS485BaudRateSetting") && value <= 5) return ConnectParameters{.baudRate = 1200 << value};
    if (is("wnc41134_RS485ParitySetting")) return ConnectParameters{.parity = value};
    if (is("wnc41135_RS485StopBitsSetting")) return ConnectParameters{.stopBits = value == 2 ? 2 : 0};
    return {};
}
static ItemFilter FilterFor(const QorTransmitter& t, Direction direction, TransferOptions options) {
    // Needs a device type that modelOf knows, since the result is dereferenced at once.
    return {.model = *modelOf(t.GetDeviceTypeCode()),
            .revision = t.GetSoftwareRevision(),
            .direction = direction,
            .options = options,
            .isHart = IsHartProtocol(),
            .hasApi = t.Has(Option::API),
            .coreType = t.GetAttachedCoreDeviceType(),
            .coreRevision = t.GetAttachedCoreSoftwareRevision(),
            .optionBoard = t.GetOutputOptionBoard()};
}
/// Beside the configuration file.
static CString ProposedLogPath(const CString& path, const QorTransmitter& t, Direction direction) {
    // For /data/a.cfg the folder part is /data/. Without a slash rfind gives npos, which plus one
    // is 0, and the name stands alone.
    return path.substr(0, path.rfind(L'/') + 1) + t.GetConfigFileKey() +
           LoadString(direction == Direction::Load ? IDS_DOWNLOAD_SUFFIX : IDS_UPLOAD_SUFFIX) +
           LoadString(IDS_ERROR_LOG_SUFFIX);
}

// Members are initialized in the order of their declaration, not of this list. The filter needs
// m_transmitter, and the log needs m_path and m_transmitter, so the class has to declare those
// before them. The parameter path is empty after the move; hence m_path below.
Transfer::Transfer(Direction direction, TransferOptions options, CString path, HWND window)
    : m_path(std::move(path)),
      m_window(window),
      m_transmitter(Session().GetTransmitter()),
      m_filter(FilterFor(*m_transmitter, direction, options)),
      m_records(ReadTransferRecords(direction)),
      m_log(window, ProposedLogPath(m_path, *m_transmitter, direction)) {}

void Transfer::Tell(const CString& text) const { QorUtility::QorMessageBox(m_window, text, {}, MB_ICONEXCLAMATION); }

// ---- Before

bool Transfer::Prepare() { return m_filter.direction == Direction::Load ? PrepareLoad() : PrepareSend(); }
bool Transfer::PrepareLoad() {
    // Records without a HART field can't be read this way. Removing them now keeps them out of
    // GetTotal, and so out of the progress.
    if (m_filter.isHart) std::erase_if(m_records, [](auto& record) { return record.hartFieldId.empty(); });
    if (m_target.Open(m_path)) {
        if (m_target.WriteLine(BuildDeviceHeader(*m_transmitter))) return true;
        // Without its header the draft is of no use; it is removed, and the user gets the same
        // message as for a failed Open.
        m_target.Discard();
    }
    return Tell(FillText(LoadString(IDS_CANNOT_WRITE_FILE), {m_path})), false;
}
bool Transfer::PrepareSend() {
    if (!m_source.Read(m_path)) return Tell(FillText(LoadString(IDS_CANNOT_OPEN_FILE), {m_path})), false;
    m_filter.TakeScalingFrom(m_source);
    // The first line is the header that the next step looks at, so there must be one.
    if (m_source.GetLines().empty()) return Tell(m_path + LoadString(IDS_NO_RELEVANT_DATA)), false;
    // The question comes up only if the header doesn't fit.
    const bool suits = IsHeaderOf(*m_transmitter, m_source.GetLines()[0]) ||
                       QorUtility::QorMessageBox(m_window, IDS_USE_FILE_ANYWAY, {}, MB_YESNO) == IDYES;
    if (!suits) return false;
    CString tag = Session().GetTag(), transmitter = m_transmitter->GetModelName();
    QorUtility::TrimRight(tag);
    if (!tag.empty()) transmitter += L" \"" + tag + L"\"";
    const CString question = TellMissing() + FillText(LoadString(IDS_CONFIRM_SEND), {m_path, transmitter});
    return QorUtility::QorMessageBox(m_window, question, {}, MB_YESNO | MB_ICONEXCLAMATION) == IDYES;
}
/// A file may be cut off, or from an earlier revision, or come over HART. Empty when it has all that a new one would.
CString Transfer::TellMissing() const {
    // A copy turned to loading answers what a save would contain, while the filter for the send
    // stays as it is.
    ItemFilter load = m_filter;
    load.direction = Direction::Load;
    int all = 0, missing = 0;
    for (const TransferRecord& record : ReadTransferRecords(Direction::Load)) {
        const std::string name = ToUtf8(record.name);
        if ((m_filter.isHart && record.hartFieldId.empty()) || !load.IsItemIncluded(name)) continue;
        ++all;
        missing += !m_source.GetFileValue(name);
    }
    if (!missing) return {};
    return FillText(LoadString(IDS_FILE_LACKS), {std::to_wstring(missing), std::to_wstring(all)}) + L"\n\n";
}
int Transfer::GetTotal() const {
    // The header is no setting. PrepareSend has refused a file without lines, so the subtraction
    // can't wrap around.
    return int(m_filter.direction == Direction::Load ? m_records.size() : m_source.GetLines().size() - 1);
}

// ---- The run

bool Transfer::GoesOn() {
    if (IsAnotherTransmitter()) Stop();
    // The assignment keeps what the run itself saw of the stop. A stop that arrives after the last
    // look doesn't make a finished run count as stopped.
    return m_isWritten && !(m_wasStopped = m_stop) && !m_isDone;
}
void Transfer::Run(QorGroup& group) {
    const RoadContext context{group, *m_transmitter, m_filter, m_source, m_log};
    const auto road = m_filter.isHart ? MakeHartRoad(context) : MakeModbusRoad(context);
    if (m_filter.direction == Direction::Send) {
        m_wentThrough = SendLines(*road);
        // A send that was stopped, or that took the port out of reach, isn't compared. The note
        // about overwritten values is still due, as the lines sent before the end have done their
        // work.
        if (GoesOn()) Compare(*road);
        return LogOverwritten();
    }
    for (int i = 0; i < GetTotal() && GoesOn(); ++i) {
        m_isWritten = LoadRecord(*road, i);
        PostMessage(m_window, WM_TRANSFER_STEP);
    }
    // GoesOn looked before the last record was read, so the transmitter is checked once more
    // behind it.
    const bool isWhole = !m_wasStopped && !FindsAnotherTransmitter();
    m_isComplete = isWhole && m_log.IsEmpty();
    // A whole run goes to Finish even with errors in the log, and is then named as the target if
    // it replaces nothing. A stopped one stays under the draft's name.
    m_isWritten = isWhole ? m_target.Finish(m_isComplete) : m_target.Leave();
}

/// False when the file takes no more.
bool Transfer::LoadRecord(Road& road, int index) {
    const TransferRecord& record = m_records[std::size_t(index)];
    if (!m_filter.IsItemIncluded(ToUtf8(record.name))) return true;
    m_log.SetPlace(IDS_LOG_ITEM, index + 1);
    const auto value = road.Load(record);
    // The setting is left out of the file, but the run goes on to the next one.
    if (!value) return true;
    const CString line = ItemLine{record.name, *value}.Text();
    // The line is split again as a trial: what a later send couldn't read back goes into the log
    // and not into the file.
    if (SplitItemLine(line) && value->find_first_of(L"\r\n") == CString::npos) return m_target.WriteLine(line);
    m_log.Failed(IDS_TRANSLATION, {record.name, Escape(*value)});
    return true;
}

/// Wherever in the file they stand, a number waits for its unit, and what comes last for all others.
bool Transfer::SendLines(Road& road) {
    auto lines = std::vector<int>(std::size_t(GetTotal()));
    std::iota(lines.begin(), lines.end(), 1);
    // Take a number, its unit and a new address, in this order. Round one sends the unit, round
    // two the number. Round three sends nothing, so mayWait becomes false and round four sends the
    // address. Without waiting SendLine settles whatever it gets, so the loop ends.
    for (bool mayWait = true; !lines.empty();) {
        std::vector<int> waiting;
        std::set<CString> settings;  // of a setting's lines the last one counts, so it waits for the others
        for (const int line : lines) {
            if (!GoesOn()) return false;
            const auto item = SplitItemLine(m_source.GetLines()[std::size_t(line)]);
            // If an earlier line of the same setting waits, this one waits behind it. Otherwise
            // the earlier line would go later and its value would win.
            if (!(item && settings.contains(item->name)) && SendLine(road, line, mayWait)) {
                PostMessage(m_window, WM_TRANSFER_STEP);
                continue;
            }
            waiting.push_back(line);
            // A line that can't be split doesn't come this far: SendLine logs it and answers true.
            settings.insert(item->name);
        }
        mayWait = waiting.size() < lines.size();
        lines = std::move(waiting);
    }
    // The last line may be the one that met the write protection, and no GoesOn follows it in the
    // loop.
    return !m_isLocked;
}
void Transfer::Compare(Road& road) {
    m_log.SetPlace(IDS_LOG_COMPARISON);
    Settings ofFile = m_taken;
    // The merge works on a copy of m_kept and doesn't replace entries, so a confirmed value goes
    // before a kept one of the same name.
    ofFile.merge(Settings(m_kept));
    const auto tell = [&](int done) { PostMessage(m_window, WM_COMPARE_STEP, WPARAM(done), LPARAM(ofFile.size())); };
    tell(0);
    // Compare also answers false when it was stopped; GoesOn tells that from a transmitter that
    // fell silent.
    if (!road.Compare(ofFile, m_stop, tell) && GoesOn()) m_log.Add(LoadString(IDS_NOT_COMPARED));
}
/// Whoever reads the log looks for what isn't as it was.
void Transfer::LogOverwritten() {
    CString lines;
    for (const Register r : kOfMeter)
        if (const CString name = FromUtf8(r.name); m_taken.contains(name))
            lines += ItemLine{name, m_source.GetFileValue(r.name).value_or(L"")}.Text();
    // An empty log stays empty, so a send without trouble doesn't lead to a log just for this.
    if (!lines.empty() && !m_log.IsEmpty()) m_log.Note(FillText(LoadString(IDS_OVERWRITTEN), {lines}));
}
/// False: it has to wait.
bool Transfer::SendLine(Road& road, int index, bool mayWait) {
    // The index counts from 0 with the header, an editor's lines from 1.
    m_log.SetPlace(IDS_LOG_LINE, index + 1);
    auto line = SplitItemLine(m_source.GetLines()[std::size_t(index)]);
    if (!line) return m_log.Add(LoadString(IDS_BAD_LINE)), true;
    if (IsTextRegister(line->name)) line->value = ToLineText(line->value);
    const Outcome outcome = m_filter.Decide(ToUtf8(line->name));
    if (outcome == Outcome::LeftOut) return true;
    const auto record = std::ranges::find(m_records, line->name, &TransferRecord::name);
    if (record == m_records.end() || outcome == Outcome::Foreign || (m_filter.isHart && record->hartFieldId.empty()))
        return road.Refuse(*line), true;
    // Not sent, but remembered, so that the comparison can tell where the transmitter differs.
    if (outcome == Outcome::Kept) {
        m_kept[line->name] = line->value;
        return true;
    }
    if (mayWait && ComesLast(*line)) return false;
    // If an earlier line of this setting was confirmed and this one fails, the old value must not
    // vouch for the setting any more: numbers that wait for a unit rely on this map.
    m_taken.erase(line->name);
    if (const auto unit = FindMissingUnit(*line)) {
        // In the last round the unit won't come any more. The number is logged instead of sent,
        // and counts as settled.
        if (!mayWait) m_log.Add(FillText(LoadString(IDS_UNIT_LACKING), {*unit, line->Text()}));
        return !mayWait;
    }
    if (!road.Send(*record, *line)) {
        // Write protection would meet the following lines too, so the whole run ends here.
        if ((m_isLocked = road.isLocked)) Stop();
        return true;
    }
    m_taken[line->name] = line->value;
    ++m_sent;
    // Comes after the confirmation, since the session must not move to an address that the
    // transmitter hasn't taken.
    FollowChange(*line);
    return true;
}
/// In the transmitter's old unit the number would mean something else.
std::optional<CString> Transfer::FindMissingUnit(const ItemLine& line) const {
    const auto isMissing = [&](std::string_view name) {
        // A register counts as missing if this send could still bring it. One that the filter
        // leaves out or that has no record isn't waited for.
        return !m_taken.contains(FromUtf8(name)) && m_filter.IsItemIncluded(name) &&
               std::ranges::find(m_records, FromUtf8(name), &TransferRecord::name) != m_records.end();
    };
    // The range has one value, so this holds just for the special unit, whose parts have to be
    // there first.
    if (ParseWhole(line.value, kSpecialUnit, kSpecialUnit))
        for (const std::string_view part : SpecialUnitOf(ToUtf8(line.name)))
            if (isMissing(part)) return FromUtf8(part);
    const SettingWithUnit* setting = FindSettingWithUnit(ToUtf8(line.name));
    if (!setting) return {};
    int variable = setting->unit.variable;
    if (const std::string_view chosenBy = setting->unit.chosenBy; !chosenBy.empty()) {
        // Which unit applies depends on another setting, so that one goes first. Its value is then
        // read from the file to find the unit's register.
        if (isMissing(chosenBy)) return FromUtf8(chosenBy);
        variable =
            int(ParseWhole(m_source.GetFileValue(chosenBy).value_or(L""), 0, UINT8_MAX).value_or(Variable::None));
    }
    const std::string_view unit = FindUnitRegister(variable);
    return isMissing(unit) ? std::optional(FromUtf8(unit)) : std::nullopt;
}

void Transfer::FollowChange(const ItemLine& sent) {
    const std::string name = ToUtf8(sent.name);
    if (name == kTag.name) Session().SetTag(sent.value);
    // Addresses and port codes are whole numbers of one byte; other values change nothing about
    // the connection. On a service port nothing is followed.
    if (const auto value = ParseWhole(sent.value, 0, UINT8_MAX); value && !m_transmitter->isServicePort)
        LeavesProtocol(name) ? StopIfOutOfReach() : FollowToNewPlace(name, int(*value));
    // Switched on, the option is taken as given. Otherwise the feature key is read again, and if
    // the refresh before it fails, the earlier answer stays.
    if (name != kApiSwitch.name) return;
    // For the lines that follow. No failed read may drop them once it is switched on: they would be in no log.
    if (ParseWhole(sent.value, 1, 1))
        m_filter.hasApi = true;
    else if (!m_transmitter->RefreshMonitorGroup())
        m_filter.hasApi = m_transmitter->ReadFeatureKeyCode() & KeyBitOf(Option::API);
}

/// The port speaks another protocol from now on. Over HART one command has all of its settings.
bool Transfer::LeavesProtocol(const std::string& setting) const {
    const auto protocol = ParseWhole(m_source.GetFileValue(kProtocol.name).value_or(L""), 0, UINT8_MAX);
    if (!protocol) return false;
    // Over HART the first setting with _RS485 in its name already counts, whichever it is, because
    // the protocol goes out with it. Over Modbus it is the protocol setting itself.
    return m_filter.isHart ? setting.find("_RS485") != setting.npos && protocol != PortProtocol::Hart
                           : setting == kProtocol.name && !PortProtocol::IsModbus(int(*protocol));
}
/// The connection may have come by another port, which still answers.
void Transfer::StopIfOutOfReach() {
    constexpr int kTries = 2;  // a lost answer is no farewell
    for (int i = 0; i < kTries; ++i)
        if (!GetProxyServer().ConnectDevice({.hart = m_filter.isHart})) return;
    m_hasMoved = true;
    // m_isDone ends the run without marking it as stopped, so no abort is reported. Stop makes
    // ReportEnd tell how many lines went, if some are left.
    if (m_filter.isHart)
        m_isDone = true;
    else
        Stop();  // the user learns what is missing
}
void Transfer::FollowToNewPlace(const std::string& setting, int value) {
    const auto way = WayBy(setting, value, m_filter);
    if (!way) return;
    // At a former address another transmitter may answer; with the former port settings only this one.
    const bool isSame =
        way->address >= 0 ? way->address == Session().pollingAddress : !GetProxyServer().ConnectDevice({});
    if (isSame) return;
    m_hasMoved = true;
    // Stored whether or not the attempt below succeeds, as the transmitter has confirmed the
    // address. The baud rate is stored after an answer at the new rate.
    if (way->address >= 0) Session().pollingAddress = way->address;
    if (!GetProxyServer().ConnectDevice(*way) && way->baudRate > 0) Session().baudRate = way->baudRate;
}

// ---- After

void Transfer::ReportEnd() {
    const bool isLoad = m_filter.direction == Direction::Load;
    if (!isLoad) PostMessage(Session().mainFrame, WM_DEVICE_STATUS_CHANGED);  // the tag and the options
    const CString sent = FillText(LoadString(IDS_PARTLY_SENT), {std::to_wstring(m_sent), std::to_wstring(GetTotal())});
    const CString reason = m_isLocked ? LoadString(IDS_WRITE_PROTECTED) + L"\n" : L"";
    // A stop during the comparison doesn't make the send partial, since SendLines had come to its
    // end.
    const bool isPart = m_wasStopped && !m_wentThrough;
    // The guard gets the count to pass on, and no abort message appears here. If nothing was sent,
    // the usual message does.
    if (isPart && m_sent && IsAnotherTransmitter())
        CurrentGuard()->NoteLeft(sent);  // that news is told instead of all others
    else if (m_wasStopped && m_wentThrough && !IsAnotherTransmitter())
        Tell(LoadString(m_log.HasErrors() ? IDS_COMPARE_STOPPED_AFTER_ERRORS : IDS_COMPARE_STOPPED));
    else if (isPart)
        Tell(isLoad ? LoadString(IDS_DOWNLOAD_ABORTED) : LoadString(IDS_UPLOAD_ABORTED) + L"\n" + reason + sent);
    if (m_hasMoved) Tell(LoadString(IDS_HAS_MOVED));
    m_log.OfferNotes();
    constexpr std::size_t kFitsTheScreen = 1000;
    // Entries that didn't reach the log file are shown instead, cut to what a message box can
    // hold.
    if (const CString& lost = m_log.GetUnwritten(); !lost.empty())
        Tell(FillText(LoadString(IDS_CANNOT_WRITE_FILE), {m_log.GetPath()}) + L"\n" + lost.substr(0, kFitsTheScreen));
    // A send has no target file, and a complete load needs no message.
    if (!isLoad || (m_isWritten && m_isComplete)) return;
    CString text = m_isWritten ? L"" : FillText(LoadString(IDS_CANNOT_WRITE_FILE), {m_path}) + L"\n";
    // GetPath gives the target's name after a successful rename and the draft's otherwise, so the
    // user is led to the file that exists.
    text += FillText(LoadString(IDS_FILE_INCOMPLETE), {m_target.GetPath()});
    // Said only if the draft was closed properly, lies beside the target and a file has the
    // target's name. Where there was none before, the sentence would be wrong.
    if (std::error_code ignored;
        m_isWritten && !m_target.IsInPlace() && std::filesystem::exists(ToUtf8(m_path), ignored))
        text += L"\n" + FillText(LoadString(IDS_EARLIER_FILE_KEPT), {m_path});
    Tell(text);
}
