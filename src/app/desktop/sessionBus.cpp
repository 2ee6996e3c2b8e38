/*
 * Disables the session bus for this process through its environment, unless an address is set or a
 * "bus" entry exists in the runtime folder.
 */
#include "app/desktop/sessionBus.h"

#include <cstdlib>
#include <filesystem>
#include <string>

void admitMissingBus() {
    const auto value = [](const char* name) {
        const char* const text = std::getenv(name);
        return std::string(text ? text : "");
    };
    std::error_code none;
    if (!value("DBUS_SESSION_BUS_ADDRESS").empty() ||
        std::filesystem::exists(value("XDG_RUNTIME_DIR") + "/bus", none)) {
        return;
    }
    setenv("DBUS_SESSION_BUS_ADDRESS", "disabled:", true);
}
