// A dialog made with Qt directly, for a benchmark to compare ours with.
#pragma once
#include <memory>

class PlainDialog {
public:
    /// In each row a label, a value and its unit: of five values three are edits, one a choice and one a check box.
    explicit PlainDialog(int rows);
    PlainDialog(const PlainDialog&) = delete;
    ~PlainDialog();
    void Show();
    void AddChoices();
    void Take(int turn);  ///< other texts and values in all of it

private:
    struct Widgets;
    const std::unique_ptr<Widgets> m_widgets;
};
