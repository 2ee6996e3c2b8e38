// All tests run as on a machine in Turkish, which has what other machines lack: there the C library
// writes 0.5 as "0,5", and std::tolower leaves "I" as it is.

#include <clocale>
#include <cstdlib>

#include "buildPaths.h"

namespace {

constexpr char kLeakOptions[] =
    "print_suppressions=0:suppressions=\"" VOXARI_SOURCE_DIR "/tests/support/leaks.txt\"";

const char* const kLocale = [] {
    setenv("LSAN_OPTIONS", kLeakOptions, 1);  // for programs that are started
    setenv("LOCPATH", VOXARI_LOCALES, 1);
    setenv("LC_ALL", "tr_TR.UTF-8", 1);  // for programs that are started, and for Qt
    setenv("LANGUAGE", "en", 1);         // the C library's messages stay as the tests know them
    const char* const chosen = std::setlocale(LC_ALL, "");
    return chosen ? chosen : (std::abort(), nullptr);
}();

}  // namespace

/// Called by the address sanitizer: each setlocale() loses a copy of LOCPATH.
extern "C" const char* __lsan_default_options() { return kLeakOptions; }

/// Now and then the search for leaks crashes over what ended threads had in libraries.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
