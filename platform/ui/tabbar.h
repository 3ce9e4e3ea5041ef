// The tabs of a sheet; for platform/ui/*.cpp only.
#pragma once

class QTabBar;
class QWidget;

/// Its tabs stand in as many rows as they need, and keep their places: none is ever out of sight.
QTabBar* NewTabBar(QWidget* parent);
