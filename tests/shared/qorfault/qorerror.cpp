/*
 * Checks how error objects choose and lay out their text: the message for a code, the date and
 * time, the context line, and errors added later. The message may come from the library's texts,
 * the system, a connected OPC server or a replacement module. The error server and the resource
 * module are set for the whole process, so a test that sets them has to clear them again.
 */
#include "platform/base/time.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qorfault/qorexception.h"
#include "shared/qorfault/textroom.h"
#include "tests/messagebox.h"
#include <gtest/gtest.h>
#include <thread>

namespace {
// The "%s" in the second text is deliberate: a context has to come out as it stands and never be
// used as a format.
constexpr ResourceText kTexts[] = {{10007, L"Process Initialization (InitInstance)"}, {10008, L"100%s done"}};
const Module kProgram(L"testprogram", kTexts);

// Stands in for a connected OPC server. The connected flag decides whether its answer counts, and
// the blank and line end after its text let the test see that they are trimmed.
struct Server : OPCServer {
    bool connected = true;
    bool GetErrorString(HRESULT code, CString& text) const override {
        text = Format(L"server says %08X \r\n", code);
        return connected;
    }
};
// Without a line break, find gives npos and the whole text is returned. In LastLine, npos + 1
// wraps round to 0, with the same effect.
CString FirstLine(const CString& text) { return text.substr(0, text.find(L'\n')); }
CString LastLine(const CString& text) { return text.substr(text.rfind(L'\n') + 1); }
}  // namespace

TEST(QorError, TellsMessageTimeAndContext) {
    const CString text = QorError(QOR_E_ALREADY_RUNNING, 10007).GetErrorString(false);
    EXPECT_TRUE(text.starts_with(L"Corvane: An instance of Corvane is already running.\n" +
                                 GetDateFormat(DATE_LONGDATE) + L"  "));
    EXPECT_TRUE(text.ends_with(L" \nContext: Process Initialization (InitInstance)"));
    EXPECT_EQ(LastLine(QorError(QOR_E_NOT_SUPPORTED, 10008).GetErrorString(false)), L"Context: 100%s done");
    // A module that has no text for the context leaves the bare label, without a blank after it.
    EXPECT_EQ(LastLine(QorError(QOR_E_NOT_SUPPORTED, 10007, &NoTexts).GetErrorString(false)), L"Context:");
}

TEST(QorError, TakesTheMessageFromItsOwner) {
    // Code 5 appears twice: normally the system supplies the message, but with ownTable set the
    // system isn't asked and the message stays empty. TextTooLong packs the field's length into
    // the code, and the message gives it back as 8.
    struct {
        DWORD code;
        bool ownTable;
        const wchar_t* message;
    } cases[] = {
        {QOR_E_NOT_SUPPORTED, false, L"Corvane Internal Error: Unexpected Internal Error."},
        {TextTooLong(8), false,
         L"Corvane: The text is longer than this field of the transmitter, which holds 8 characters."},
        {5, false, L"Access is denied."},
        {5, true, L""},
        {0x80004005, false, L"Unspecified error."},
    };
    for (const auto& c : cases)
        EXPECT_EQ(FirstLine(QorError(c.code, 0, nullptr, c.ownTable).GetErrorString(false)), c.message);
    EXPECT_EQ(FirstLine(QorError().GetErrorString(false)), L"Qor Error Subsystem Internal Error: Unknown Cause");
}

// The error added last is printed first and the object's own error last, so the positions must
// rise from cancelled through records to own.
TEST(QorError, EarlierErrorsComeFirstAndTheLatestOnTop) {
    QorError error(QOR_E_DEVICE_CONNECT_FAILED, 0);
    error.AddTo(QOR_E_NO_RECORDS, 0);
    error.AddTo(QOR_E_USER_CANCELLED, 0);
    const CString text = error.GetErrorString(true);
    const std::size_t cancelled = text.find(L"User cancelled"), records = text.find(L"\n\nCorvane: No Records"),
                      own = text.find(L"\n\nCorvane: Unable to connect");
    EXPECT_LT(cancelled, records);
    EXPECT_LT(records, own);
    // Needed because npos is the largest value: a missing own message would still pass the
    // comparison above.
    EXPECT_NE(own, text.npos);

    wchar_t buffer[20];
    // Room for 10 leaves nine characters and the terminator. The ninth is the blank after
    // "Corvane:", which is dropped.
    EXPECT_NE(error.GetErrorMessage({buffer, 10}), 0);
    EXPECT_STREQ(buffer, L"Corvane:") << "cut, and no blank at the end";
    EXPECT_EQ(error.GetErrorMessage({}), 0);
}

TEST(CreateQorError, AsksTheServerAboutAFailedCall) {
    Server server;
    SetErrorServer(&server);
    // Stores the HRESULT and returns the general code. CreateQorError, given that code, takes the
    // stored E_FAIL as its own, and the later calls in this test still find it there.
    EXPECT_EQ(QorError::SetOpcError(E_FAIL), QOR_E_OPC_CALL_FAILED);
    const QorErrorHolder error = CreateQorError(QOR_E_OPC_CALL_FAILED, 10007);
    EXPECT_EQ(error->GetErrorCode(), DWORD(E_FAIL));
    EXPECT_EQ(FirstLine(error->GetErrorString(true)), L"server says 80004005");
    {
        constexpr ResourceText kGerman[] = {{4, L"%s\n%s%s"}, {DWORD(E_FAIL), L"Fehlgeschlagen."}};
        const Module german(L"german", kGerman);
        // The module's own text for E_FAIL now wins over the server's answer. The module lives
        // only in this block, so it must be reset before the block ends.
        QorError::SetResourceInstance(&german);
        EXPECT_EQ(FirstLine(CreateQorError(QOR_E_OPC_CALL_FAILED)->GetErrorString(true)), L"Fehlgeschlagen.");
        QorError::SetResourceInstance(nullptr);
    }
    server.connected = false;
    EXPECT_EQ(FirstLine(CreateQorError(QOR_E_OPC_CALL_FAILED)->GetErrorString(true)),
              L"Invalid OPC Server connection.  Try reconnecting to the transmitter.");
    // The server is a local object, so the pointer must not outlast this test.
    SetErrorServer(nullptr);
}

TEST(CreateQorError, LendsTheAllocationErrorOfTheThread) {
    // The second pass shows that letting go of the first holder didn't destroy the thread's shared
    // object.
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(CreateQorError(QOR_E_OUT_OF_MEMORY, 10007).get(), QorError::GetAllocationError(0));
    QorError* const mine = QorError::GetAllocationError(10007);
    // The first thread's object still exists, so a different address proves that each thread has
    // its own.
    std::thread([&] { EXPECT_NE(QorError::GetAllocationError(0), mine); }).join();
    EXPECT_EQ(LastLine(mine->GetErrorString(false)), L"Context: Process Initialization (InitInstance)");
}

TEST(ReportError, ShowsOneBoxAndReturnsItsAnswer) {
    // The recorder answers 6, which is IDYES, in place of a user, and ReportError must pass that
    // on.
    MessageBoxRecorder boxes(6);
    EXPECT_EQ(CreateQorError(QOR_E_NO_RECORDS)->ReportError(MB_YESNO), 6);
    const auto shown = boxes.Take();
    ASSERT_EQ(shown.size(), 1u);
    EXPECT_EQ(shown[0].type, MB_YESNO);
}

TEST(QorException, SharedOneSurvivesItsDeletion) {
    QorException* const shared = QorException::GetMemException();
    // Deleting the shared exception must leave it usable, as the reads below rely on it.
    shared->Delete();
    const CString text = shared->GetErrorString(true);
    EXPECT_EQ(FirstLine(text), L"Qor Error Subsystem Internal Error: Memory Allocation Failure");
    EXPECT_EQ(LastLine(text), L"Context: Run time error encountered in the QorException class implementation");

    const auto made = QorExceptionGenerator::Create(QOR_E_NO_RECORDS, 10007);
    // With true, the added error comes first; with false, only the exception's own message is
    // given.
    made->AddTo(QOR_E_USER_CANCELLED, 0);
    EXPECT_TRUE(made->GetErrorString(true).starts_with(L"Corvane: User cancelled"));
    EXPECT_TRUE(made->GetErrorString(false).starts_with(L"Corvane: No Records"));
}
