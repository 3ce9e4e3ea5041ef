#pragma once

namespace DiscreteIODialog {
enum Id : int {
    OutputsBox = 1467,
    Box1 = 2026,
    Assignment1 = 1587,
    Polarity1 = 1594,
    Fault1 = 2421,
    Box2 = 2029,
    Assignment2 = 1589,
    Polarity2 = 1596,
    Fault2 = 2423,
    Box3 = 2032,
    Assignment3 = 1598,
    Polarity3 = 1602,
    Fault3 = 2425,
    InputBox = 1590,
    InputAssignment = 1592,
};
}
