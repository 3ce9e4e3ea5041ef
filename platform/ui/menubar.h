// The menus of a frame; for platform/ui/*.cpp only.
#pragma once
class CMDIFrameWnd;
class QMenuBar;

void FillMenuBar(QMenuBar&, CMDIFrameWnd&, int menu);
