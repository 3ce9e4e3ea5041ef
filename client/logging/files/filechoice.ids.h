#pragma once

namespace FileChoiceRows {
enum Id : int {
    FileName = 1006,
    Browse = 1007,
    TxtButton = 1019,  // settings keep a file type as its button's number
    CsvButton = 1020,
    DifButton = 1021,
    DelimiterLabel = 1027,
    Delimiter = 1028,
    TypeDescription = 1468,
};
}
namespace OverwriteDialog {
enum Id : int { Prompt = 2152, OverwriteButton = 2156, AppendButton = 2157 };
}
