/*
 * Counts calls to the heap in a thread-local number, which the functions below raise while a
 * HeapWatch has switched counting on for their thread. As the number belongs to the thread, a
 * second watch on it starts the count again at 0.
 */
#include "measure/HeapWatch.h"

#include <cstddef>

namespace {
thread_local bool t_watched = false;
thread_local int t_uses = 0;
}  // namespace

HeapWatch::HeapWatch() noexcept {
    t_uses = 0;
    t_watched = true;
}
HeapWatch::~HeapWatch() { t_watched = false; }
int HeapWatch::uses() const noexcept { return t_uses; }

#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
// These stand before the C library's own, for the whole program.
extern "C" {
void* __libc_malloc(std::size_t);
void* __libc_calloc(std::size_t, std::size_t);
void* __libc_realloc(void*, std::size_t);
void* __libc_memalign(std::size_t, std::size_t);
void __libc_free(void*);

void* malloc(std::size_t size) {
    // Adds 1 while watched, else 0.
    t_uses += t_watched;
    return __libc_malloc(size);
}
void* calloc(std::size_t count, std::size_t size) {
    t_uses += t_watched;
    return __libc_calloc(count, size);
}
void* realloc(void* memory, std::size_t size) {
    t_uses += t_watched;
    return __libc_realloc(memory, size);
}
void* aligned_alloc(std::size_t alignment, std::size_t size) {
    t_uses += t_watched;
    return __libc_memalign(alignment, size);
}
void free(void* memory) {
    // Freeing null does nothing, so it doesn't count.
    t_uses += t_watched && memory;
    __libc_free(memory);
}
}
#endif
