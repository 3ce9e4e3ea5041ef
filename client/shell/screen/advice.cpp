#include "client/shell/screen/advice.h"

TemplateWithAdvice::TemplateWithAdvice(const DialogTemplate& t)
    : lines{{Line::use, {}, t.lines.data(), int(t.lines.size())}, Below(), Row({Advice, L"", Note | Hidden})},
      whole(DialogTemplate::Of(t.id, t.caption, lines)) {}
