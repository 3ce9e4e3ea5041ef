/*
 * ShowHelp accepts a topic number and returns without doing anything.
 */
#include "client/shell/help.h"
#include "platform/base/resource.h"
#include "platform/ui/app.h"

void ShowHelp(DWORD) {}
