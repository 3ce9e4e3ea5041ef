/*
 * Checks how threads send, post and wait for messages. Peer is a second thread whose window
 * answers through the same Answer function as the test's own, so either side can ask the other.
 * Token makes the life of a message's cargo visible: while it lives, the semaphore is taken.
 */
#include "platform/base/queue.h"
#include "platform/base/rules.h"
#include "platform/base/sync.h"
#include "platform/base/thread.h"
#include <gtest/gtest.h>

namespace {
enum : UINT { WM_DOUBLE = WM_USER + 1, WM_ASK_BACK, WM_TOKEN = WM_USER + 101 };

/// Gives the semaphore back when it dies, wherever that is.
struct Token {
    CSemaphore* held = nullptr;
    Token() = default;
    explicit Token(CSemaphore& s) : held(&s) { s.Lock(); }
    // The source is left with null, so a token that moves through several hands unlocks once.
    Token(Token&& o) noexcept : held(std::exchange(o.held, nullptr)) {}
    ~Token() {
        if (held) held->Unlock();
    }
};
void Answer(MSG& m) {
    if (m.message == WM_DOUBLE) m.result = LRESULT(m.wParam * 2);
    if (m.message == WM_ASK_BACK) m.result = SendMessage(HWND{std::uint64_t(m.lParam)}, WM_DOUBLE, m.wParam + 1);
}
class Peer : public CWinThread {
public:
    Peer() { Start(); }
    // Stopped here, while the members that the thread uses still exist.
    ~Peer() override { Stop(); }
    HWND window;

private:
    void InitInstance() override {
        window = RegisterWindow();
        MyQueue().dispatch = Answer;
    }
};
class Messages : public testing::Test {
protected:
    void SetUp() override {
        MyQueue().dispatch = Answer;
        mine = RegisterWindow();
    }
    void TearDown() override { UnregisterWindow(mine); }
    Peer peer;
    HWND mine;
    CSemaphore token;
};
}  // namespace

TEST_F(Messages, WaitingThreadAnswersTheOneItWaitsFor) {
    // The peer gets 20 and sends 21 back to this thread, which is itself waiting in SendMessage.
    // Unless that wait answers, both hang; the answer is 42.
    EXPECT_EQ(SendMessage(peer.window, WM_ASK_BACK, 20, LPARAM(mine.id)), 42);

    CEvent asked;
    struct Worker : CWinThread {
        HWND ask;
        CEvent* done;
        LRESULT got = 0;
        // The result must be stored before the event is set, since the test reads it as soon as
        // its wait ends.
        void InitInstance() override { got = SendMessage(ask, WM_DOUBLE, 4), done->SetEvent(); }
    } worker;
    worker.ask = mine;
    worker.done = &asked;
    worker.Start();
    // No message loop runs here, so the wait itself has to answer the worker.
    EXPECT_TRUE(asked.Lock(5000));
    EXPECT_EQ(worker.got, 8);
    worker.Stop();
}

TEST_F(Messages, CargoIsGivenBackHoweverTheMessageEnds) {
    // Tries without waiting and gives the semaphore straight back, so asking changes nothing.
    const auto isFree = [&] { return token.Lock(0) && token.Unlock(); };
    const HWND gone = RegisterWindow();
    PostMessage(gone, WM_TOKEN, 0, 0, MakeCargo(Token(token)));
    EXPECT_FALSE(isFree());
    UnregisterWindow(gone);
    EXPECT_TRUE(isFree()) << "the window went with the message unread";

    EXPECT_FALSE(PostMessage(gone, WM_TOKEN, 0, 0, MakeCargo(Token(token))));
    EXPECT_TRUE(isFree()) << "there was no such window";

    PostMessage(mine, WM_TOKEN, 0, 0, MakeCargo(Token(token)));
    MSG m;
    ASSERT_TRUE(PeekMessage(&m, {}, WM_TOKEN, WM_TOKEN, true));
    EXPECT_FALSE(isFree());
    { const Token taken = m.Take<Token>(); }
    EXPECT_TRUE(isFree()) << "taken out by a peek";
}

TEST_F(Messages, WaitEndsForAMessageAndLeavesIt) {
    // With the semaphore held, just the message can end the first wait.
    const Token held(token);
    PostMessage(mine, WM_TOKEN);
    EXPECT_EQ(token.LockOrMessage(5000, WM_TOKEN, WM_TOKEN), CSyncObject::Message);
    // Finds and removes the message, which shows that the wait had left it in the queue.
    EXPECT_TRUE(PeekMessage(nullptr, mine, WM_TOKEN, WM_TOKEN, true));
    EXPECT_EQ(token.LockOrMessage(10, WM_TOKEN, WM_TOKEN), CSyncObject::TimedOut);
}
