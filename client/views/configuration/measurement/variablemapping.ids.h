#pragma once

namespace VariableMappingDialog {
enum Id : int {
    Primary = 1232,
    Secondary = 1234,
    Tertiary = 1228,
    Quaternary = 1235,
    PrimaryNote = 2417,
    SecondaryNote = 1309,
    TertiaryNote = 1311,
};
}
