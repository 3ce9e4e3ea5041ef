/*
 * Puts two rows, hidden at first, above the lines of a given template and keeps its id and
 * caption.
 */
#include "client/shell/screen/advice.h"
#include "platform/ui/readout.h"

// `whole` is built from `lines`, so `lines` has to stay declared before it.
TemplateWithAdvice::TemplateWithAdvice(const DialogTemplate& t)
    : lines{Row(Ctl<CBanner>(Advice, L"", Hidden)),
            Row(Ctl<CNotice>(NumberAdvice, L"", Hidden)),
            {Line::use, {}, t.lines.data(), int(t.lines.size())}},
      whole(DialogTemplate::Of(t.id, t.caption, lines)) {}
