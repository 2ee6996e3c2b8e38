/*
 * Compares the reading and writing of property lists with Python's plistlib, in XML and binary,
 * and checks that harmful or cut input is refused. Python writes the bytes that are parsed here,
 * and reads back what is formatted here.
 */
#include "core/formats/plist.h"

#include <gtest/gtest.h>

#include "core/files/files.h"
#include "support/TempHome.h"
#include "support/python.h"

namespace {

/// `script` sets v.
std::string writtenByPython(const std::string& script, const std::string& form) {
    return python("import plistlib, sys\n" + script +
                  "\nsys.stdout.buffer.write(plistlib.dumps(v, fmt=plistlib." + form + "))");
}

std::string readByPython(const std::string& bytes) {
    const auto file = tempHome.path / "test.plist";
    EXPECT_TRUE(writeWhole(file, bytes));
    // `ascii` escapes other letters, so the comparison doesn't depend on the output's encoding.
    return python("import plistlib\nprint(ascii(plistlib.load(open(\"" + file.string() +
                  "\", \"rb\"))))");
}

}  // namespace

TEST(plist, everyTypeGoesFromPythonAndBack) {
    const std::string script =
        R"(v = {"a": [-3, 0.662, True, "\xfc<", b"\0\xff"], "b": {}, "c": 2**40})";
    for (const auto& [form, name] :
         {std::pair{PlistForm::Xml, "FMT_XML"}, {PlistForm::Binary, "FMT_BINARY"}}) {
        SCOPED_TRACE(name);
        const auto read = parsePlist(writtenByPython(script, name));
        ASSERT_TRUE(read);
        EXPECT_EQ((*read)["a"][0], -3);
        EXPECT_EQ(dataIn((*read)["a"][4]), std::string("\0\xff", 2));
        EXPECT_EQ(readByPython(formatPlist(*read, form)),
                  R"({'a': [-3, 0.662, True, '\xfc<', b'\x00\xff'], 'b': {}, 'c': 1099511627776})"
                  "\n");
    }
    // Checked in binary only, as a UID is a type of its own there.
    const auto uid = parsePlist(writtenByPython("v = [plistlib.UID(300)]", "FMT_BINARY"));
    EXPECT_EQ(uidIn((*uid)[0]), 300u);
    EXPECT_EQ(readByPython(formatPlist(*uid, PlistForm::Binary)), "[UID(300)]\n");
}

TEST(plist, refusesWhatWouldNeverEnd) {
    const std::pair<const char*, const char*> kCases[] = {
        {"v = [1]\nfor i in range(20): v = [v] * 8", "FMT_BINARY"},  // multiplies itself
        {"v = []; v.append(v)", "FMT_BINARY"},
        {"v = [bytes(30000)] * 5000", "FMT_BINARY"},
        {"v = 1\nfor i in range(40): v = [v]", "FMT_BINARY"},
        {"v = 1\nfor i in range(40): v = [v]", "FMT_XML"},
        {"v = bytes(70000)", "FMT_BINARY"},
    };
    for (const auto& [script, form] : kCases) {
        EXPECT_FALSE(parsePlist(writtenByPython(script, form))) << script;
    }
    EXPECT_FALSE(parsePlist("[1, 2]"));  // libplist knows JSON, too, and nothing bounds that
    std::string deep = "<plist>";
    // Arrays 200000 deep would exhaust the stack of a parser that recurses without limit.
    for (int i = 0; i < 200000; ++i) deep += "<array>";
    EXPECT_FALSE(parsePlist(deep, deep.size()));

    const std::string whole = writtenByPython(R"(v = {"a": [1, "two"]})", "FMT_BINARY");
    // A binary list ends with the trailer that leads to its objects, so every shorter beginning,
    // even the empty one, must be refused.
    for (std::size_t size = 0; size < whole.size(); ++size) {
        EXPECT_FALSE(parsePlist(whole.substr(0, size))) << size;
    }
}
