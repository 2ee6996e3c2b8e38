/*
 * Checks the XML document through its public calls: it is built, written out and parsed again,
 * edited after parsing, and handed text it must refuse. Parsing gives either a document or an
 * error text.
 */
#include "core/formats/xml.h"

#include <gtest/gtest.h>

TEST(Xml, readsBackWhateverItWrites) {
    const std::string hostile = "<\"Grün\" & 'co'>\n\t🎸";
    XmlDocument document("Root");
    document.root().set("name", "old").set("empty", "");
    // XML 1.0 cannot carry the control character 07, so it is dropped, and FF is never valid
    // UTF-8, so it comes back as U+FFFD.
    document.root().add("Child").set("text", "bell\x07\xFF");
    document.root().set("name", hostile);

    const auto again = XmlDocument::parse(document.text());
    ASSERT_TRUE(again) << again.error();
    EXPECT_EQ(again->root().attribute("name"), hostile);
    EXPECT_EQ(again->root().attribute("empty"), "");
    EXPECT_EQ(again->root().attribute("missing"), std::nullopt);
    EXPECT_EQ(again->root().child("Child").attribute("text"), "bell\uFFFD");
    // A child that does not exist can still be asked for its own children, so lookups chain
    // without a check at each step.
    EXPECT_FALSE(again->root().child("Child").child("None").child("Deeper"));
}

TEST(Xml, rewritingKeepsWhatNobodyTouched) {
    auto document = XmlDocument::parse("<a x='1'><!-- note --><b>text</b><c/></a>");
    document->root().set("x", "2");
    EXPECT_NE(document->text().find("<!-- note -->"), std::string::npos);
    EXPECT_EQ(document->root().child("b").text(), "text");
}

TEST(Xml, hostileTextsAreAnErrorAndNothingElse) {
    std::string deep;
    // 200,000 open elements would exhaust the stack of a parser that recurses without a depth
    // limit.
    for (int i = 0; i < 200'000; ++i) deep += "<a>";
    const std::string outside = "<!DOCTYPE a [<!ENTITY y SYSTEM 'file:///etc/passwd'>]><a>&y;</a>";
    for (const std::string& text : {std::string(), std::string("<a><b></a>"), deep}) {
        const auto document = XmlDocument::parse(text);
        EXPECT_FALSE(document);
        EXPECT_FALSE(document.error().empty());
    }
    const auto document = XmlDocument::parse(outside);
    // Refusing the text and leaving the entity empty both pass; only expanded content fails.
    EXPECT_EQ(document ? document->root().text() : "", "");
}
