/*
 * Prints formatted text straight to stdout or, while a BackgroundOutput lives, through a queue
 * that a detached thread empties. printOut appends to the waiting text under the lock and wakes
 * writeAll, which takes all of it out and writes it with the lock released, so a slow write holds
 * up no caller. isUsed chooses between the two ways and also ends the thread.
 */
#include "core/standardOutput.h"

#include <unistd.h>

#include <cerrno>
#include <condition_variable>
#include <csignal>
#include <cstdarg>
#include <cstdio>
#include <mutex>
#include <string>
#include <thread>
#include <utility>

namespace {

// Compared before a text is added, so the queue can pass it by one text: 65,535 waiting bytes
// still take 4,095 more.
constexpr std::size_t kMostWaiting = 64 << 10;

struct Queue {
    std::mutex lock;
    std::condition_variable news;
    std::string waiting;
    bool isUsed = false;
    // True while text has left the queue but is not yet written; an empty queue alone doesn't mean
    // that all is out.
    bool isWriting = false;
};

Queue& queue() {
    static auto* const one = new Queue;  // its thread may hang in a write until the very end
    return *one;
}

/// Past the C library, whose lock a write that hangs would keep from the program's end.
void writeOrDrop(std::string_view text) {
    while (!text.empty()) {
        const ssize_t written = write(STDOUT_FILENO, text.data(), text.size());
        // A signal that interrupts the write costs nothing; other errors drop the rest of the
        // text.
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return;
        text.remove_prefix(static_cast<std::size_t>(written));
    }
}

void writeAll() {
    sigset_t stops;  // a terminal may stop a program that writes to it from the background
    sigemptyset(&stops);
    sigaddset(&stops, SIGTTOU);
    // With the signal blocked in this thread, the terminal lets the write through instead of
    // stopping the process.
    pthread_sigmask(SIG_BLOCK, &stops, nullptr);
    Queue& q = queue();
    std::unique_lock held(q.lock);
    while (true) {
        q.news.wait(held, [&q] { return !q.isUsed || !q.waiting.empty(); });
        // Ends even when text is still waiting: the destructor has given it its time by then.
        if (!q.isUsed) return;
        const std::string text = std::exchange(q.waiting, {});
        q.isWriting = true;
        held.unlock();
        writeOrDrop(text);
        held.lock();
        q.isWriting = false;
        q.news.notify_all();
    }
}

}  // namespace

void printOut(const char* format, ...) {
    char text[4096] = {};
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    Queue& q = queue();
    const std::lock_guard held(q.lock);
    if (!q.isUsed) return void(std::fputs(text, stdout));
    // A text that comes when the queue is full is dropped whole, not cut.
    if (q.waiting.size() < kMostWaiting) q.waiting += text;
    q.news.notify_all();
}

BackgroundOutput::BackgroundOutput() {
    // A write to a closed pipe now fails with an error instead of ending the process. This holds
    // for the whole process and outlasts the object.
    std::signal(SIGPIPE, SIG_IGN);
    const std::lock_guard held(queue().lock);
    // Set before the thread starts, which would otherwise find it false and return at once.
    queue().isUsed = true;
    std::thread(writeAll).detach();
}

BackgroundOutput::~BackgroundOutput() {
    Queue& q = queue();
    std::unique_lock held(q.lock);
    q.news.wait_for(held, std::chrono::milliseconds(100),
                    [&q] { return q.waiting.empty() && !q.isWriting; });
    q.isUsed = false;
    q.news.notify_all();
}
