/*
 * Keeps one number in the settings for how far the player got: a first start stores 0 and gets the
 * tutorial, a missing number reads as -1 and gets the news, 1 gets nothing.
 */
#include "app/help/tutorial.h"

#include "core/AppPreference.h"

namespace {
constexpr char kTutorialVersion[] = "TutorialVersion";
constexpr int kNeverShown = -1, kBegun = 0, kFinished = 1;
}  // namespace

std::string dueTutorial() {
    if (AppPreference::stringValueOf("Main.Version", "").empty()) {
        AppPreference::setIntValue(kBegun, kTutorialVersion);
    }
    const int state = AppPreference::intValueOf(kTutorialVersion, kNeverShown);
    return state == kBegun ? "tutorial-playlist" : state < kBegun ? "whatsnew-playlist" : "";
}

void noteTutorialFinished() { AppPreference::setIntValue(kFinished, kTutorialVersion); }
