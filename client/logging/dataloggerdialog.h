// The rows of the data logger's view.
#pragma once
#include "client/logging/datalogger.h"
#include "client/logging/files/filechoice.h"
#include "client/logging/listtab.h"
#include "platform/ui/animation.h"
#include "platform/ui/pickers.h"
#include "platform/ui/readout.h"
#include "platform/ui/tabpages.h"

namespace DataLoggerDialog {
// The five variable lists share one set of flags through this helper. Multiple matters: OnAdd and
// OnFavorites work on every name selected in the current list, not on a single row.
constexpr Control List(int id) { return Ctl<CListTab>(id, L"", Lines | Multiple | Fill); }

// FillLists numbers the titles in IDS_COLUMNS from 0 upwards, so their order has to match this
// one. AddVariables fills LastValueColumn to MaxColumn as one range, so a new column for values
// belongs between these two.
enum LogColumn { NameColumn, UnitsColumn, LastValueColumn, AverageColumn, MinColumn, MaxColumn };
// Put into the four value columns, last value, average, min and max, when a variable gets its row.
inline constexpr wchar_t kNoValue[] = L"- -";

// The five lists are the pages of the Tabs control, so the first has a Row and the other four
// follow with Same. FillLists ties each list to its tab by its id, so a list added here also needs
// an entry in kPages. Trouble, InProgress and Animation start out hidden; the last two keep their
// room, so that the layout doesn't depend on whether they show.
inline constexpr Line kLines[] = {
    Row(Ctl<CNotice>(Trouble, L"", Hidden)),
    Box(-1, L"Variables"),
    Row(Ctl<CDlgTabCtrl>(Tabs)),
    Row(List(ProcessVarsList)),
    Same(List(DiagnosticsList)),
    Same(List(OutputVarsList)),
    Same(List(FavoritesList)),
    Same(List(AllVarsList)),
    Row(Ctl<CButton>(Add, L"Add"), Ctl<CButton>(Favorites, L"Add to Favorites")),
    EndBox(),
    Column(),
    Box(-1, L"Log File"),
    Use(kFileChoiceLines),
    EndBox(),
    Box(-1, L"Log On"),
    Row(Ctl<CRadioButton>(OnDataChange, L"Device Data Change"), Ctl<CRadioButton>(OnInterval, L"Time Interval")),
    Below(),
    Row({2913, L"Update Rate"}, Ctl<CEdit>(UpdateRate, L"", Narrow), Ctl<CComboBox>(UpdateUnits)),
    Row(Ctl<CCheckBox>(LogStatus, L"Include Status Error Logging")),
    EndBox(),
    Below(),
    Box(-1, L"Current Log"),
    Row(Ctl<CListCtrl>(LogList, L"", Lines | Multiple | Fill | Wide)),
    Row(Ctl<CButton>(Remove, L"Remove"), Ctl<CButton>(ClearAll, L"Clear All"), Ctl<CButton>(AddNote, L"Add Note"),
        Ctl<CEdit>(NoteText, L"", Wide | Note)),
    EndBox(),
    Below(),
    Row({-1, L"Current time:"}, Ctl<CEdit>(CurrentDate, L"", ReadOnly), Ctl<CEdit>(CurrentTime, L"", ReadOnly)),
    Row({-1, L"Start time (optional):"}, Ctl<CFutureDateCtrl>(StartDate), Ctl<CTimeOfDayCtrl>(StartTime),
        Ctl<CCheckBox>(StartEnable, L"Enable")),
    Row({-1, L"Stop time (optional):"}, Ctl<CFutureDateCtrl>(StopDate), Ctl<CTimeOfDayCtrl>(StopTime),
        Ctl<CCheckBox>(StopEnable, L"Enable")),
    Column(),
    Row({-1, L"Records logged:"}, {RecordCount, L"0"}),
    Row({-1, L"Elapsed time:"}, {ElapsedTime, L"0"}, {-1, L"sec."}),
    Row({-1, L"Log file size:"}, {FileSize, L"0"}, {-1, L"kb."}),
    Row({InProgress, L"LOGGING IN PROGRESS", Hidden | KeepsRoom}),
    Column(),
    Row(Ctl<CAnimateCtrl>(Animation, L"", Hidden | KeepsRoom)),
    Buttons(Ctl<CButton>(Start, L"START"), Ctl<CButton>(Stop, L"STOP"), Ctl<CButton>(SaveSettings, L"Save Settings"),
            Ctl<CButton>(LoadSettings, L"Load Settings"),
            Ctl<CButton>(SaveConfiguration, L"Save Transmitter Configuration"),
            Ctl<CButton>(CloseWindow, L"Close Window", Closing)),
};
inline constexpr DialogTemplate kDialog{193, L"Data Logger", kLines};
}  // namespace DataLoggerDialog
