// The program's colours and measures; for platform/ui/*.cpp only.
#pragma once
#include <QColor>
#include "platform/base/types.h"

class QFontMetrics;
class QLabel;
class QPainter;
class QPalette;
class QRect;
class QStyle;
class QWidget;

struct LookColors {
    QColor desk, window, card, field;  ///< from the back to the front
    QColor quiet, live;                ///< behind what can't be changed; behind a live value
    QColor line, edge;                 ///< around a box; around a control
    QColor text, muted;
    QColor accent, onAccent, good, warning, bad;
};
const LookColors& Colors();
void InstallLook();  ///< dark when the desktop is
void UseDarkColors(bool);

QColor Mix(const QColor& from, const QColor& to, double share);
/// Gives a control the background that the program asks for, as pale or as deep as keeps its text legible.
void Tint(QPalette&, COLORREF);
bool IsTinted(const QPalette&);

int ControlHeight(const QFontMetrics&);             ///< of everything that stands in a row
inline constexpr const char* kMenuInset = "inset";  ///< a menu's property: what it leaves free at the display's edges
inline constexpr const char* kUnknown = "unknown";  ///< a check box's property: it shows a dash
void DrawPlate(QPainter&, const QRect&, const QColor& fill, const QColor& edge = {}, double radius = 4);

QStyle* NewFlatStyle();                                // style.cpp
void AddLights();                                      // lights.cpp
QWidget* NewReadout(QWidget* parent, unsigned style);  // readout.cpp
QLabel* NewBanner(QWidget* parent, bool isTrouble);
