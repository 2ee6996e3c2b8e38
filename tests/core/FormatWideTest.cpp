/*
 * Checks wide formatting and UTF-8 conversion, with long and invalid text.
 */
#include "core/text/formatWide.h"

#include <gtest/gtest.h>

TEST(FormatWide, keepsThePointAndEveryLetter) {
    EXPECT_EQ(formatWide(L"%1.1f", 3.5), L"3.5");
    EXPECT_EQ(formatWide(L"%s %ls %d", "Grün", L"Æther", 12), L"Grün Æther 12");
    EXPECT_LE(formatWide(L"%3000d", 1).size(), 2046u);
    EXPECT_EQ(fromUtf8(toUtf8(L"\u00e9 \U0001F3B8")), L"\u00e9 \U0001F3B8");
    // An invalid byte becomes U+FFFD, and its neighbours stay.
    EXPECT_EQ(fromUtf8("a\xFFz"), L"a\uFFFDz");
}
