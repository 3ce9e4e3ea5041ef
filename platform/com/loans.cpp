/*
 * Maps a loan's number to its note file: 7 is loans/7 in the user's data folder.
 */
#include "platform/com/loans.h"
#include "platform/base/folder.h"

std::filesystem::path LoanFolder() { return UserDataFolder() / "loans"; }
std::filesystem::path NoteOf(LoanNumber number) { return LoanFolder() / std::to_string(number); }
void DeleteNote(LoanNumber number) {
    std::error_code hasGone;
    remove(NoteOf(number), hasGone);
}
