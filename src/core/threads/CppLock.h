#pragma once

#include <pthread.h>

/// A priority-inheritance mutex: the audio thread is never kept waiting by a thread that the
/// scheduler has put aside. Not recursive.
class CppLock {
public:
    CppLock() {
        pthread_mutexattr_t attributes;
        pthread_mutexattr_init(&attributes);
        pthread_mutexattr_setprotocol(&attributes, PTHREAD_PRIO_INHERIT);
        pthread_mutex_init(&m_mutex, &attributes);
        pthread_mutexattr_destroy(&attributes);
    }
    ~CppLock() { pthread_mutex_destroy(&m_mutex); }
    CppLock(const CppLock&) = delete;
    CppLock& operator=(const CppLock&) = delete;

    /// It spins first: a holder is through sooner than a thread could fall asleep and be woken.
    void lock() noexcept {
        for (int spin = 0; spin < kSpins; ++spin) {
            if (try_lock()) return;
        }
        pthread_mutex_lock(&m_mutex);
    }
    bool try_lock() noexcept { return pthread_mutex_trylock(&m_mutex) == 0; }
    void unlock() noexcept { pthread_mutex_unlock(&m_mutex); }

private:
    static constexpr int kSpins = 3000;  // some 20 microseconds

    pthread_mutex_t m_mutex;
};

/// A scope guard that holds a lock from here to the end of the scope.
class [[nodiscard]] ScopeLock {
public:
    explicit ScopeLock(CppLock& lock) noexcept : m_lock(lock) { m_lock.lock(); }
    ~ScopeLock() { m_lock.unlock(); }
    ScopeLock(const ScopeLock&) = delete;
    ScopeLock& operator=(const ScopeLock&) = delete;

private:
    CppLock& m_lock;
};
