/*
 * Drains a queue of messages into a log file on a thread per writer, and sees the unfinished ones
 * through at the end. Run repeats each write until the file takes it or the user gives up. End
 * closes the queue and puts the writer on a shared list, which keeps it alive while its thread
 * works on. FinishAll later waits for those on the list.
 */
#include "client/logging/run/logwriter.h"
#include "client/logging/files/filechoice.h"
#include "client/logging/texts.h"
#include "client/shell/app/lastwork.h"
#include "client/shell/screen/modelessmessage.h"
#include "platform/ui/ending.h"
#include "shared/qortools/messagebox.h"
#include <optional>

static const LastWork kAtExit(LogWriter::FinishAll);

/// Whose runs are over. Never deleted: a drive may hang until the program has gone.
static std::vector<std::shared_ptr<LogWriter>>& TheLast() {
    static auto* all = new std::vector<std::shared_ptr<LogWriter>>;
    return *all;
}

std::shared_ptr<LogWriter> LogWriter::Start(std::unique_ptr<CLogFile> file, CString path) {
    std::shared_ptr<LogWriter> writer(new LogWriter(std::move(file), std::move(path)));
    return writer->m_thread.Start([w = writer.get()] { w->Run(); }) ? writer : nullptr;
}

void LogWriter::Run() {
    while (const std::optional<CLogMessage> message = m_queue.Pop()) {
        Insist([&] { return m_file->Write(*message); });
        m_bytes = m_file->GetBytesWritten();
    }
    Insist([&] { return m_file->WriteTrailer(); });
    // Set before the thread ends, so it is valid once Wait has returned true.
    m_hasFailed = !m_file->Close();
}
/// A log has no holes: nothing passes what waits.
void LogWriter::Insist(const std::function<bool()>& write) {
    constexpr DWORD kPauseMs = 300;
    // Once given up, the remaining messages are popped without a write, and the thread soon comes
    // to its end.
    if (m_isGivenUp.Lock(0)) return;
    m_triesSince = Clock::now();
    while (!write() && !m_isGivenUp.Lock(kPauseMs)) {
    }
    // Lies in the future of every now, so IsHeldUp is false between writes.
    m_triesSince = Clock::time_point::max();
}
bool LogWriter::IsHeldUp() const {
    constexpr std::chrono::seconds kUnnoticed{1};
    return Clock::now() - m_triesSince.load() > kUnnoticed;
}

void LogWriter::End(const std::shared_ptr<LogWriter>& writer) {
    // Finished writers leave the list here, but one with a failure stays until it has been told.
    std::erase_if(TheLast(), [](auto& other) { return other->Wait(0) && !other->m_hasFailed; });
    TheLast().push_back(writer);
    writer->m_queue.Close();
}
void LogWriter::TellFailure() {
    if (m_hasFailed.exchange(false)) Complain(FillText(LoadString(IDS_LOG_NOT_WRITTEN), {m_path}));
}
void LogWriter::FinishAll() {
    constexpr DWORD kUnnoticedMs = 300, kUnaskedMs = 5000, kPatienceMs = 10'000, kLastTryMs = 1000;
    // Walks a copy, so the list itself may change while a question is open.
    for (const auto& writer : std::vector(TheLast())) {
        std::optional<CWinModelessMessage> notice;
        DWORD patience = IsProgramEnding() ? kUnaskedMs : kUnnoticedMs;
        while (!writer->Wait(patience)) {
            notice.reset();
            const CString question = FillText(LoadString(IDS_LOG_UNFINISHED), {writer->m_path});
            if (QorUtility::QorMessageBox({}, question, {}, MB_YESNO) != IDYES) {
                writer->m_isGivenUp.SetEvent();
                writer->Wait(kLastTryMs);
                break;
            }
            notice.emplace(LoadString(IDS_LOG_FINISHING));
            patience = kPatienceMs;
        }
        // A loss that the user has agreed to isn't reported again.
        if (!writer->m_isGivenUp.Lock(0)) writer->TellFailure();
    }
    std::erase_if(TheLast(), [](auto& writer) { return writer->Wait(0); });
}
