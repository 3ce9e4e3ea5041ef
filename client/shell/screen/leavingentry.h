#pragma once

class QorCodeCombo;

/// A box chooses which of several like things a screen shows, and the user has just chosen another one. If he has
/// edited the one on show, it asks before that is lost. The box goes back for the question, and stays so at No.
bool MayLeaveEntry(QorCodeCombo& box, bool isEdited);
/// A silence empties the box, but not what the user has edited: the box goes on naming the entry that it belongs to.
void NameEntryOfEdits(QorCodeCombo& box, int entry, bool isEdited);
