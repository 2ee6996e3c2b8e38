#include "app/desktop/LostDisplay.h"

#include <unistd.h>

#include <atomic>
#include <cstdlib>

namespace {

std::atomic<std::function<void()>*> g_onLoss = nullptr;

/// exit() destroys the objects of its thread before all statics.
struct MainThreadExit {
    ~MainThreadExit() {
        if (!g_onLoss) return;
        (*g_onLoss)();
        std::_Exit(EXIT_SUCCESS);
    }
};

/// The thread that draws may notice first. It gives the main thread the time to notice too.
void onOtherExit() {
    if (!g_onLoss) return;
    sleep(3);
    std::_Exit(EXIT_FAILURE);
}

}  // namespace

LostDisplay::LostDisplay(std::function<void()> onLoss) {
    g_onLoss = new std::function(std::move(onLoss));
    static thread_local const MainThreadExit sentinel;
    std::atexit(onOtherExit);
}

LostDisplay::~LostDisplay() { delete g_onLoss.exchange(nullptr); }
