/*
 * Topic 0 goes straight to the contents, and a topic that HtmlHelp turns down ends there too.
 */
#include "client/shell/app/help.h"
#include "client/shell/app/texts.h"
#include "platform/base/folder.h"
#include "platform/ui/htmlhelp.h"

void ShowHelp(DWORD topic) {
    const auto file = ProgramFolder() / ToUtf8(LoadString(IDS_HELP_FILE));
    if (!topic || !HtmlHelp(file, topic)) HtmlHelp(file, 0);
}
