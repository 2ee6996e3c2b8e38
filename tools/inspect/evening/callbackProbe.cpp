// Watches the JACK callbacks of any program that it is preloaded into: their time, the cycles they
// miss, their calls to the heap and their waits for a lock. The counts lie in the file that
// CALLBACK_PROBE names, where another program can read them at any time. The first offences are
// printed with their call stacks.

#include <dlfcn.h>
#include <execinfo.h>
#include <fcntl.h>
#include <jack/jack.h>
#include <pthread.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <span>

namespace {

struct Counts {
    int64_t gaps;  // callbacks that came a cycle late, or more
    int64_t heapCalls;
    int64_t soundTouchHeapCalls;
    int64_t heldLocks;  // found so at the first try
    int64_t lockWaits;  // in the kernel
    int64_t longestWaitUs;
    int64_t callbacksOfUs[4096];  // a histogram; the last holds all that took longer
};
Counts* g_counts = nullptr;

struct Watched {
    jack_client_t* client;
    JackProcessCallback process;
    void* argument;
    jack_nframes_t nextFrame = 0;
};

[[gnu::tls_model("initial-exec")]] thread_local bool t_inCallback = false;
[[gnu::tls_model("initial-exec")]] thread_local bool t_isRetrying = false;  // a lock

template <class Function>
Function* original(const char* name) {
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

int64_t nowUs() {
    return std::chrono::steady_clock::now().time_since_epoch() / std::chrono::microseconds(1);
}

bool isInSoundTouch(void* address) {
    Dl_info place;
    return dladdr(address, &place) && std::strstr(place.dli_fname, "SoundTouch");
}

/// Counts what the callback is doing right now.
void note(int64_t& count, int64_t* countForSoundTouch = nullptr) {
    t_inCallback = false;
    void* stack[24];
    const int depth = backtrace(stack, std::size(stack));
    if (countForSoundTouch && std::ranges::any_of(std::span(stack, depth), isInSoundTouch)) {
        ++*countForSoundTouch;
    } else if (++count <= 5) {
        backtrace_symbols_fd(stack, depth, STDERR_FILENO);
    }
    t_inCallback = true;
}

void noteHeap() {
    if (t_inCallback) note(g_counts->heapCalls, &g_counts->soundTouchHeapCalls);
}

int process(jack_nframes_t frames, void* argument) {
    auto& watched = *static_cast<Watched*>(argument);
    const jack_nframes_t frame = jack_last_frame_time(watched.client);
    g_counts->gaps += watched.nextFrame != 0 && frame != watched.nextFrame;
    watched.nextFrame = frame + frames;

    const int64_t start = nowUs();
    t_inCallback = true;
    const int result = watched.process(frames, watched.argument);
    t_inCallback = false;
    const int64_t last = std::ssize(g_counts->callbacksOfUs) - 1;
    ++g_counts->callbacksOfUs[std::min(nowUs() - start, last)];
    return result;
}

Counts* openCounts() {
    const char* path = std::getenv("CALLBACK_PROBE");
    const int file = path ? open(path, O_RDWR | O_CREAT | O_CLOEXEC, 0600) : -1;
    if (file < 0 || ftruncate(file, sizeof(Counts)) != 0) std::abort();
    void* counts = mmap(nullptr, sizeof(Counts), PROT_READ | PROT_WRITE, MAP_SHARED, file, 0);
    if (counts == MAP_FAILED) std::abort();
    void* unused;
    backtrace(&unused, 1);  // loads a library the first time
    return static_cast<Counts*>(counts);
}

}  // namespace

extern "C" {

/// A client for MIDI has a callback, too, but makes no sound.
int jack_set_process_callback(jack_client_t* client, JackProcessCallback callback, void* argument) {
    const auto set = original<decltype(jack_set_process_callback)>(__func__);
    if (std::strstr(jack_get_client_name(client), "MIDI")) return set(client, callback, argument);
    if (!g_counts) g_counts = openCounts();
    return set(client, process, new Watched{client, callback, argument});
}

int pthread_mutex_trylock(pthread_mutex_t* mutex) noexcept {
    static const auto tryLock = original<int(pthread_mutex_t*)>(__func__);
    const int result = tryLock(mutex);
    if (!t_inCallback) return result;
    g_counts->heldLocks += result != 0 && !t_isRetrying;
    t_isRetrying = result != 0;
    return result;
}

int pthread_mutex_lock(pthread_mutex_t* mutex) noexcept {
    static const auto lock = original<int(pthread_mutex_t*)>(__func__);
    if (!t_inCallback) return lock(mutex);
    if (pthread_mutex_trylock(mutex) == 0) return 0;
    const int64_t start = nowUs();
    const int result = lock(mutex);
    g_counts->longestWaitUs = std::max(g_counts->longestWaitUs, nowUs() - start);
    t_isRetrying = false;
    note(g_counts->lockWaits);
    return result;
}

void* __libc_malloc(std::size_t);
void* __libc_calloc(std::size_t, std::size_t);
void* __libc_realloc(void*, std::size_t);
void* __libc_memalign(std::size_t, std::size_t);
void __libc_free(void*);

void* malloc(std::size_t size) noexcept { return noteHeap(), __libc_malloc(size); }
void* calloc(std::size_t count, std::size_t size) noexcept {
    return noteHeap(), __libc_calloc(count, size);
}
void* realloc(void* memory, std::size_t size) noexcept {
    return noteHeap(), __libc_realloc(memory, size);
}
void* aligned_alloc(std::size_t alignment, std::size_t size) noexcept {
    return noteHeap(), __libc_memalign(alignment, size);
}
void free(void* memory) noexcept {
    if (memory) noteHeap();
    __libc_free(memory);
}

}  // extern "C"
