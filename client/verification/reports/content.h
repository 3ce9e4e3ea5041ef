// What a report says, for the grid and for the HTML file alike.
#pragma once
#include "client/verification/evaluation/densityerrors.h"
#include "client/verification/evaluation/meterkind.h"
#include <string>

enum class Medium { Grid, Html };  ///< they differ in blanks, decimals, and in what the oldest models leave out

struct TestReport {
    /// `key` is its placeholder in the HTML template.
    struct Text {
        std::string key;
        CString text;
    };
    /// The value's placeholder is the label's and "Val". Without a key: an empty row.
    struct Entry {
        Text label;
        CString value;
        bool isVerdict = false;
    };
    struct Section {
        Text heading;
        std::vector<Entry> entries;
    };
    /// Two sections side by side; the first band has no headings.
    struct Band {
        int gridRow;  ///< of its headings
        Section left, right;
        bool refersToFootnote = false;
    };
    struct Note {
        Text title;
        std::vector<Text> paragraphs, steps = {};
    };
    /// What depends on the method alone.
    struct Form {
        DWORD title, printJob, folder;
        int htmlTemplate;
        const char* graphFile;
    };

    Form form;
    TIMESTAMP testDate;
    CString tag, serialNumber;  ///< the transmitter's
    std::vector<Band> bands = {};
    std::vector<Text> signatures = {};
    Text footnote = {};
    std::vector<Note> notes = {};

    CString Date() const;
    CString Time() const;
};

TestReport MakeReport(const KnownDensityTest&, const DensityErrors&, MeterKind, Medium);
TestReport MakeReport(const StructuralIntegrityTest&, MeterKind, Medium);
