// The program's picture in the middle of the screen, for two seconds or until the user does something.
#pragma once
#include "platform/ui/dialog.h"

class CSplashWnd : public CDialog {
public:
    static void EnableSplashScreen(bool on);
    static void ShowSplashScreen();                  ///< nothing while it is off, stands already, or has no picture
    static bool PreTranslateAppMessage(const MSG&);  ///< true: it went with this key or click, which does nothing else
    static void HideSplashScreen();

private:
    CSplashWnd();
    bool OnMessage(MSG&) override;
    void OnTimer() { HideSplashScreen(); }
};

/// Another program that starts this one as its tool doesn't want it.
bool ShowsSplash(const std::vector<std::string>& arguments);
