#!/bin/sh
# How long a screen's source file compiles with the window layer's headers, and how long with Qt's.
cd "$(dirname "$0")/.." || exit 1
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
cat >"$work/ours.cpp" <<'C'
#include "shared/qorwidgets/qorbutton.h"
#include "shared/qorwidgets/qorcombo.h"
#include "shared/qorwidgets/qoredit.h"
#include "shared/qorwidgets/qorpropertysheet.h"
C
printf '#include <QCheckBox>\n#include <QComboBox>\n#include <QDialog>\n#include <QGridLayout>\n#include <QLabel>\n#include <QLineEdit>\n' >"$work/qt.cpp"
includes=$(pkg-config --cflags Qt6Widgets)
seconds() {
    best=999999
    for _ in 1 2 3 4 5; do
        start=$(date +%s%N)
        g++ -std=c++20 -O2 -I. $includes -fPIC -c "$1" -o "$work/out.o" || exit 1
        took=$((($(date +%s%N) - start) / 1000000))
        [ $took -lt $best ] && best=$took
    done
    echo "$best"
}
echo "window layer: $(seconds "$work/ours.cpp") ms, Qt: $(seconds "$work/qt.cpp") ms"
echo "Qt headers among the window layer's: $(g++ -std=c++20 -I. $includes -fPIC -M "$work/ours.cpp" | grep -c qt6)"
