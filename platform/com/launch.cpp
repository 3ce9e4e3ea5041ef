/*
 * Starts a server's program and hands it a listening socket as descriptor 3, with an environment
 * variable as the sign. InheritedSocket is the other half and runs in the started program. Launch
 * splits the command, prepares the child's descriptors and returns the function from Supervise,
 * which can kill the child until a waiting thread has noted its end.
 */
#include "platform/com/launch.h"
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <memory>
#include <mutex>
#include <spawn.h>
#include <sstream>
#include <string>
#include <sys/socket.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

namespace com {
static constexpr int kSocket = 3;
static constexpr char kVariable[] = "CORVANE_SERVER_SOCKET";

// A quoted path with -p 7 behind it gives three words, and spaces inside the quotes stay. Without
// a leading quote, or without a closing one, the whole command is the path. Quotes among the
// arguments have no special meaning.
static std::vector<std::string> Words(const std::string& command) {
    const std::size_t end = command.starts_with('"') ? command.find('"', 1) : std::string::npos;
    if (end == std::string::npos) return {command};
    std::vector<std::string> words{command.substr(1, end - 1)};
    std::istringstream rest(command.substr(end + 1));
    for (std::string word; rest >> word;) words.push_back(word);
    return words;
}
// The result points into texts, which must outlive it unchanged; posix_spawn needs the null at the
// end.
static std::vector<char*> Pointers(std::vector<std::string>& texts) {
    std::vector<char*> all;
    for (auto& t : texts) all.push_back(t.data());
    all.push_back(nullptr);
    return all;
}

/// Its number is given up only under the lock: no other process can have it when it is killed.
static std::function<void()> Supervise(pid_t pid) {
    struct Child {
        std::mutex lock;
        bool hasEnded = false;
    };
    const auto child = std::make_shared<Child>();
    std::thread([=] {
        siginfo_t how;
        // WNOWAIT leaves the ended child as a zombie, so its number stays taken until waitpid
        // below.
        waitid(P_PID, id_t(pid), &how, WEXITED | WNOWAIT);
        std::lock_guard held(child->lock);
        child->hasEnded = true;
        waitpid(pid, nullptr, WNOHANG);
    }).detach();
    return [=] {
        std::lock_guard held(child->lock);
        if (!child->hasEnded) kill(pid, SIGKILL);
    };
}

std::function<void()> Launch(const CString& command, int socket) {
    std::vector<std::string> words = Words(ToUtf8(command)), variables;
    for (char** v = environ; *v; ++v) variables.push_back(*v);
    variables.push_back(std::string(kVariable) + "=" + std::to_string(getuid()));
    const int above = fcntl(socket, F_DUPFD_CLOEXEC, kSocket + 1);  // dup2 onto itself would keep close-on-exec

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    // The child carries these actions out in order. The socket's copy lies at 4 or above, so
    // opening 0 to 2 can't overwrite it, and it reaches 3 before the rest is closed.
    for (int standard = 0; standard < kSocket; ++standard)
        posix_spawn_file_actions_addopen(&files, standard, "/dev/null", O_RDWR, 0);
    posix_spawn_file_actions_adddup2(&files, above, kSocket);
    posix_spawn_file_actions_addclosefrom_np(&files, kSocket + 1);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);  // the client's Ctrl+C isn't the server's

    pid_t pid = 0;
    const bool ok = posix_spawn(&pid, words[0].c_str(), &files, &attributes, Pointers(words).data(),
                                Pointers(variables).data()) == 0;
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    close(above);
    return ok ? Supervise(pid) : nullptr;
}
int InheritedSocket() {
    int listens = 0;
    socklen_t size = sizeof listens;
    if (!std::getenv(kVariable) || getsockopt(kSocket, SOL_SOCKET, SO_ACCEPTCONN, &listens, &size) || !listens)
        return -1;
    // Removed so that programs started from here don't take their own descriptor 3 for this
    // socket. A second call therefore gives -1.
    unsetenv(kVariable);
    fcntl(kSocket, F_SETFD, FD_CLOEXEC);
    return kSocket;
}
}  // namespace com
