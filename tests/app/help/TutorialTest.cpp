#include "app/help/tutorial.h"

#include <gtest/gtest.h>

#include "core/AppPreference.h"
#include "support/TempHome.h"

TEST(tutorial, playsAtEveryStartUntilItWasSeenToItsEnd) {
    for (const bool isUpdate : {false, true}) {
        const char* const list = isUpdate ? "whatsnew-playlist" : "tutorial-playlist";
        AppPreference::removeValueOf("TutorialVersion");
        if (!isUpdate) AppPreference::removeValueOf("Main.Version");
        EXPECT_EQ(dueTutorial(), list);
        AppPreference::setStringValue("1.0", "Main.Version");
        EXPECT_EQ(dueTutorial(), list);
        noteTutorialFinished();
        EXPECT_EQ(dueTutorial(), "");
    }
}
