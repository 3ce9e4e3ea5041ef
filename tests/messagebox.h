// Records message boxes in place of showing them, and answers as the test says.
#pragma once
#include "shared/qortools/messagebox.h"
#include <mutex>
#include <vector>

class MessageBoxRecorder {
public:
    struct Box {
        CString text;
        DWORD type;
        int answer;
    };
    explicit MessageBoxRecorder(int answer = 1) : answer(answer) {
        // Record is static and gets no pointer to its recorder, so it finds the newest one here.
        s_current = this;
        m_before = QorUtility::SetMessageBoxFunction(Record);
    }
    MessageBoxRecorder(const MessageBoxRecorder&) = delete;
    // Puts back what the constructor replaced, so nested recorders must end in reverse order.
    ~MessageBoxRecorder() { QorUtility::SetMessageBoxFunction(m_before); }
    std::vector<Box> Take() {
        const std::lock_guard lock(m_mutex);
        // Leaves an empty list behind: each call returns just the boxes since the last one.
        return std::exchange(m_boxes, {});
    }
    int answer;  ///< of the next boxes; 1 is OK

private:
    static int Record(HWND, const CString& text, const CString&, DWORD type) {
        const std::lock_guard lock(s_current->m_mutex);
        // The answer is kept with its box, since a test may change it in between.
        s_current->m_boxes.push_back({text, type, s_current->answer});
        return s_current->answer;
    }
    inline static MessageBoxRecorder* s_current = nullptr;
    std::mutex m_mutex;
    std::vector<Box> m_boxes;
    QorUtility::MessageBoxFunction m_before;
};
