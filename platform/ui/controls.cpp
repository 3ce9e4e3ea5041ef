/*
 * Carries out the controls' methods on the Qt widgets behind them. A method names the widget class
 * it works on and, if it returns something, the value to give when there is no such widget. Combo
 * and list boxes share one path: CTextList calls List, which finds out the widget's type, and
 * small overloads such as Insert, Select and Delete cover the differences. Changes made by the
 * program must not look like the user's, so signals are blocked or the peer's `moved` flag is put
 * back.
 */
#include "platform/ui/controls.h"
#include <QAbstractButton>
#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QDateTimeEdit>
#include <QLineEdit>
#include <QListWidget>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QSignalBlocker>
#include <QTabBar>
#include <QTreeWidget>
#include <QValidator>
#include "platform/ui/peer.h"

// An edit can be a line or a multi-line widget, so both are tried, and the one that doesn't fit is
// passed over.
void CEdit::SetReadOnly(bool on) {
    As<QLineEdit>(*this, [&](auto& e) { e.setReadOnly(on); });
    As<QPlainTextEdit>(*this, [&](auto& e) { e.setReadOnly(on); });
}
void CEdit::SetMasked(bool on) {
    As<QLineEdit>(*this, [&](auto& e) { e.setEchoMode(on ? QLineEdit::Password : QLineEdit::Normal); });
}
bool CEdit::IsMasked() const {
    return As<QLineEdit>(*this, false, [](auto& e) { return e.echoMode() == QLineEdit::Password; });
}
bool CEdit::IsReadOnly() const {
    return As<QLineEdit>(*this, false, [](auto& e) { return e.isReadOnly(); }) ||
           As<QPlainTextEdit>(*this, false, [](auto& e) { return e.isReadOnly(); });
}
namespace {
/// Holds up typing beyond a length. A longer text that the program shows stays whole, and can be shortened.
struct Limit : QValidator {
    // Belongs to the edit as its child. The length starts with the text already there, which may
    // be longer than the limit.
    Limit(QLineEdit& e, int max) : QValidator(&e), max(max), length(int(e.text().size())) {
        // Follows texts set by the program as well as typed ones, so validate() can compare a new
        // text with the one it would replace.
        connect(&e, &QLineEdit::textChanged, this, [this](const QString& s) { length = int(s.size()); });
    }
    State validate(QString& s, int&) const override {
        // With a limit of 5 and a shown text of 8 characters, deleting one gives 7 and is
        // accepted, while typing one gives 9 and is refused.
        return s.size() > max && s.size() >= length ? Invalid : Acceptable;
    }
    int max, length;
};
}  // namespace
void CEdit::SetLimitText(int max) {
    As<QLineEdit>(*this, [&](auto& e) {
        // The edit doesn't delete its former validator when it gets a new one, so they would pile
        // up as its children. On the first call this deletes null, which does nothing.
        delete e.validator();
        e.setValidator(new Limit(e, max));
    });
}
void CEdit::SetSel(int first, int last) {
    As<QLineEdit>(*this, [&](auto& e) {
        // Qt wants a start and a length: (2, 5) selects 3 characters, and a negative end stands
        // for the end of the text.
        const int end = last < 0 ? int(e.text().size()) : last;
        e.setSelection(first, end - first);
    });
}

int CButton::GetCheck() const {
    return As<QAbstractButton>(*this, 0, [](auto& b) { return int(b.isChecked()); });
}
void CButton::SetCheck(int on) {
    As<QAbstractButton>(*this, [&](auto& b) {
        auto* group = b.group();  // the last radio button of a group that is on can't be put out otherwise
        const bool exclusive = group && group->exclusive();
        // Only putting out needs this. When a button is put on, the exclusive group puts out the
        // others itself, and must be exclusive for that.
        if (exclusive && !on) group->setExclusive(false);
        b.setChecked(on);
        if (exclusive) group->setExclusive(true);
    });
}

// Combo and list boxes differ in their widgets only.
template <class R, class F>
static R List(const CWnd& w, R otherwise, F f) {
    return With(w, otherwise, [&](Peer& p) {
        // Selecting in a combo box isn't covered by a signal blocker below, so what its signals do
        // to this flag is undone here, once f has run.
        const bool moved = p.moved;
        R r = otherwise;
        if (auto* c = qobject_cast<QComboBox*>(p.widget))
            r = f(*c);
        else if (auto* l = qobject_cast<QListWidget*>(p.widget))
            r = f(*l);
        p.moved = moved;  // what the program selects is no news
        return r;
    });
}
template <class F>
static void List(const CWnd& w, F f) {
    // The comma turns a call without a result into an int, so that the version above serves both
    // kinds.
    List(w, 0, [&](auto& l) { return f(l), 0; });
}
static QString TextOf(const QComboBox& c, int i) { return c.itemText(i); }
static QString TextOf(const QListWidget& l, int i) { return l.item(i) ? l.item(i)->text() : QString(); }
static QVariant DataOf(const QComboBox& c, int i) { return c.itemData(i); }
// The role under which QComboBox keeps an entry's data by default, so both widgets behave alike.
// An index beyond the list gives an invalid QVariant, which GetItemData turns into -1.
static QVariant DataOf(const QListWidget& l, int i) { return l.item(i) ? l.item(i)->data(Qt::UserRole) : QVariant(); }
static void SetData(QComboBox& c, int i, qlonglong d) { c.setItemData(i, d); }
static void SetData(QListWidget& l, int i, qlonglong d) {
    if (l.item(i)) l.item(i)->setData(Qt::UserRole, d);
}
static void Insert(QComboBox& c, int at, const QString& s) {
    // Qt moves the selection along when an entry comes in before it, so only the state without a
    // selection has to be restored.
    const int selected = c.currentIndex();
    c.insertItem(at, s);
    if (selected < 0) c.setCurrentIndex(-1);  // the first entry selects itself
}
static void Insert(QListWidget& l, int at, const QString& s) { l.insertItem(at, s); }
static int Current(const QComboBox& c) { return c.currentIndex(); }
// Goes by the selection and not by the current row, because a list can have a current row that
// isn't selected.
static int Current(const QListWidget& l) { return l.selectedItems().isEmpty() ? -1 : l.row(l.selectedItems().first()); }
static void Select(QComboBox& c, int i) { c.setCurrentIndex(i); }
static void Select(QListWidget& l, int i) {
    const QSignalBlocker quiet(l);
    l.setCurrentRow(i);
    if (i < 0) l.clearSelection();
}
// Qt would select a neighbour in place of a removed current entry; here nothing stays selected
// instead.
static void Delete(QComboBox& c, int i) {
    const bool current = i == c.currentIndex();
    c.removeItem(i);
    if (current) c.setCurrentIndex(-1);
}
static void Delete(QListWidget& l, int i) {
    const QSignalBlocker quiet(l);
    // takeItem() hands the item over to the caller, so it has to be deleted here. Beyond the list
    // it returns null, and nothing happens.
    delete l.takeItem(i);
}
static void Clear(QComboBox& c) { c.clear(); }
static void Clear(QListWidget& l) {
    const QSignalBlocker quiet(l);
    l.clear();
}

int CTextList::GetCount() const {
    return List(*this, 0, [](auto& l) { return int(l.count()); });
}
int CTextList::AddString(const CString& s, LPARAM data) { return InsertString(GetCount(), s, data); }
// `at` must lie between 0 and the count, because the number is stored under the same index once
// the text is in. AddString passes the count itself and so appends.
int CTextList::InsertString(int at, const CString& s, LPARAM data) {
    return List(*this, -1, [&](auto& l) {
        Insert(l, at, Q(s));
        SetData(l, at, qlonglong(data));
        return at;
    });
}
void CTextList::DeleteString(int i) {
    List(*this, [&](auto& l) { Delete(l, i); });
}
void CTextList::ResetContent() {
    List(*this, [](auto& l) { Clear(l); });
}
int CTextList::GetCurSel() const {
    return List(*this, -1, [](auto& l) { return Current(l); });
}
// An index past the end clears the selection, as a negative one does.
void CTextList::SetCurSel(int i) {
    List(*this, [&](auto& l) { Select(l, i < int(l.count()) ? i : -1); });
}
CString CTextList::GetText(int i) const {
    return List(*this, CString(), [&](auto& l) { return FromQ(TextOf(l, i)); });
}
LPARAM CTextList::GetItemData(int i) const {
    return List(*this, LPARAM(-1), [&](auto& l) {
        const QVariant d = DataOf(l, i);
        return d.isValid() ? LPARAM(d.toLongLong()) : -1;
    });
}
// Goes through the entries from the top, so the first of several matches wins; -1 means none.
int CTextList::FindString(const CString& beginning) const {
    return List(*this, -1, [&](auto& l) {
        for (int i = 0; i < int(l.count()); ++i)
            if (TextOf(l, i).startsWith(Q(beginning), Qt::CaseInsensitive)) return i;
        return -1;
    });
}
int CTextList::FindStringExact(const CString& text) const {
    return List(*this, -1, [&](auto& l) {
        for (int i = 0; i < int(l.count()); ++i)
            if (TextOf(l, i).compare(Q(text), Qt::CaseInsensitive) == 0) return i;
        return -1;
    });
}

bool CComboBox::GetDroppedState() const {
    // Before the list has been opened there may be no view to find, which counts as closed.
    return As<QComboBox>(*this, false, [](auto& c) {
        auto* list = c.template findChild<QAbstractItemView*>();  // made when the list is first opened
        return list && list->isVisible();
    });
}
std::vector<int> CListBox::GetSelItems() const {
    return As<QListWidget>(*this, std::vector<int>(), [](auto& l) {
        std::vector<int> all;
        for (int i = 0; i < l.count(); ++i)
            if (l.item(i)->isSelected()) all.push_back(i);
        return all;
    });
}
void CListBox::SetSel(int i, bool on) {
    As<QListWidget>(*this, [&](auto& l) {
        const QSignalBlocker quiet(l);
        if (l.item(i)) l.item(i)->setSelected(on);
    });
}

// Widens the tree as needed: a heading at 2 in a tree with one column makes three. A column that
// is already there gets the new heading in place, and so the one column a new tree has is used for
// the first.
void CListCtrl::InsertColumn(int at, const CString& heading) {
    As<QTreeWidget>(*this, [&](auto& t) {
        if (at >= t.columnCount()) t.setColumnCount(at + 1);
        t.headerItem()->setText(at, Q(heading));
    });
}
int CListCtrl::InsertItem(int at, const CString& text, LPARAM data) {
    return As<QTreeWidget>(*this, -1, [&](auto& t) {
        auto* row = new QTreeWidgetItem({Q(text)});
        row->setData(0, Qt::UserRole, qlonglong(data));
        // Places outside the tree go to the nearest end: 99 in a tree of 3 rows gives 3. The
        // result tells the caller the row for SetItemText.
        const int place = std::clamp(at, 0, t.topLevelItemCount());
        t.insertTopLevelItem(place, row);
        return place;
    });
}
// Runs f on a row, or returns `otherwise` if the row or the tree doesn't exist, so the callers
// needn't check the index.
template <class R, class F>
static R RowOf(const CWnd& w, int row, R otherwise, F f) {
    return As<QTreeWidget>(w, otherwise, [&](auto& t) {
        auto* item = t.topLevelItem(row);
        return item ? f(*item) : otherwise;
    });
}
void CListCtrl::SetItemText(int row, int column, const CString& s) {
    RowOf(*this, row, 0, [&](QTreeWidgetItem& i) { return i.setText(column, Q(s)), 0; });
}
CString CListCtrl::GetItemText(int row, int column) const {
    return RowOf(*this, row, CString(), [&](QTreeWidgetItem& i) { return FromQ(i.text(column)); });
}
LPARAM CListCtrl::GetItemData(int row) const {
    return RowOf(*this, row, LPARAM(-1),
                 [](QTreeWidgetItem& i) { return LPARAM(i.data(0, Qt::UserRole).toLongLong()); });
}
void CListCtrl::DeleteItem(int row) {
    As<QTreeWidget>(*this, [&](auto& t) {
        // Removing a row can shift the selection, and that would be reported as if the user had
        // done it.
        const QSignalBlocker quiet(t);
        // The tree gives up the row on taking it out, so it is deleted here; null for a row that
        // doesn't exist is harmless.
        delete t.takeTopLevelItem(row);
    });
}
void CListCtrl::DeleteAllItems() {
    As<QTreeWidget>(*this, [](auto& t) {
        const QSignalBlocker quiet(t);
        t.clear();
    });
}
int CListCtrl::GetItemCount() const {
    return As<QTreeWidget>(*this, 0, [](auto& t) { return t.topLevelItemCount(); });
}
// Row numbers come in rising order. A caller that deletes these rows should go from the last to
// the first, since the later ones move up.
std::vector<int> CListCtrl::GetSelItems() const {
    return As<QTreeWidget>(*this, std::vector<int>(), [](auto& t) {
        std::vector<int> all;
        for (int i = 0; i < t.topLevelItemCount(); ++i)
            if (t.topLevelItem(i)->isSelected()) all.push_back(i);
        return all;
    });
}
void CListCtrl::SetSel(int row, bool on) {
    As<QTreeWidget>(*this, [&](auto& t) {
        const QSignalBlocker quiet(t);
        if (auto* i = t.topLevelItem(row)) i->setSelected(on);
    });
}

void CProgressCtrl::SetRange(int lower, int upper) {
    // Keeps the range at least 1 wide: Qt shows a bar from 0 to 0 as a busy indicator, so (0, 0)
    // becomes 0 to 1.
    As<QProgressBar>(*this, [&](auto& b) { b.setRange(lower, std::max(upper, lower + 1)); });
}
int CProgressCtrl::SetPos(int pos) {
    return As<QProgressBar>(*this, 0, [&](auto& b) {
        const int before = b.value();
        // QProgressBar ignores a value outside its range, so 120 of 100 is brought down to 100
        // instead of leaving the bar where it was.
        b.setValue(std::clamp(pos, b.minimum(), b.maximum()));
        return before;
    });
}
int CProgressCtrl::GetPos() const {
    return As<QProgressBar>(*this, 0, [](auto& b) { return b.value(); });
}

// Whole seconds only; a fraction in the widget is dropped. Without the widget `time` stays as it
// was.
bool CDateTimeCtrl::GetTime(COleDateTime& time) const {
    return As<QDateTimeEdit>(*this, false, [&](auto& e) {
        const QDate d = e.date();
        const QTime t = e.time();
        time = COleDateTime(d.year(), d.month(), d.day(), t.hour(), t.minute(), t.second());
        return true;
    });
}
bool CDateTimeCtrl::SetTime(const COleDateTime& time) {
    // Checked first, so that a date that isn't valid leaves the widget unchanged.
    if (time.GetStatus() != COleDateTime::valid) return false;
    const SYSTEMTIME t = time.GetAsSystemTime();
    return As<QDateTimeEdit>(*this, false, [&](auto& e) {
        const QSignalBlocker quiet(e);
        e.setDateTime(QDateTime(QDate(t.wYear, t.wMonth, t.wDay), QTime(t.wHour, t.wMinute, t.wSecond)));
        return true;
    });
}

void CTabCtrl::SetItemText(int i, const CString& s) {
    As<QTabBar>(*this, [&](auto& t) { t.setTabText(i, Q(s)); });
}
CString CTabCtrl::GetItemText(int i) const {
    return As<QTabBar>(*this, CString(), [&](auto& t) { return FromQ(t.tabText(i)); });
}
// The index doesn't matter, because the whole bar is repainted.
void CTabCtrl::RedrawTab(int) {
    As<QTabBar>(*this, [](auto& t) { t.update(); });
}
