/*
 * Checks the ZIP reader and writer against Python's zipfile module, so that an error shared by
 * both of our own sides cannot hide. A Python script builds an archive, may alter its bytes, and
 * sends it back through standard output; the reader then opens it under limits on entries and
 * bytes. The tests with Python share one path and overwrite what lies there. The last test writes
 * to a small mounted disk and looks at what is left after the failure.
 */
#include "core/formats/zip.h"

#include <gtest/gtest.h>

#include <random>

#include "core/files/files.h"
#include "support/SmallDisk.h"
#include "support/TempHome.h"
#include "support/python.h"

namespace {

const std::filesystem::path kFile = tempHome.path / "test.zip";

/// `entries` fills the archive z; `damage` changes its bytes b, whose directory begins at d.
void writeByPython(const std::string& entries, const std::string& damage = "") {
    // The script sets d to the first central directory header, found by its signature, while the
    // local header of the first entry starts at byte 0. Damage can therefore reach both copies of
    // a field.
    const std::string script =
        "import io, sys, zipfile\nf = io.BytesIO()\n"
        "z = zipfile.ZipFile(f, \"w\", zipfile.ZIP_DEFLATED)\n" +
        entries + "\nz.close()\nb = bytearray(f.getvalue())\nd = b.find(b\"PK\\1\\2\")\n" + damage +
        "\nsys.stdout.buffer.write(b)";
    // ASSERT_TRUE returns without a value, so this helper has to be void.
    ASSERT_TRUE(writeWhole(kFile, python(script)));
}

// Reads every entry and stops at the first failure. The tests below rely on the three limits: 3
// entries, 1500 bytes for the archive and 1000 for one entry.
Result<void> readAll() {
    auto reader = ZipReader::open(kFile, {.entries = 3, .bytes = 1500});
    if (!reader) return Failure{reader.error()};
    for (std::size_t i = 0; i < reader->entries().size(); ++i) {
        if (const auto read = reader->read(i, 1000); !read) return Failure{read.error()};
    }
    return {};
}

}  // namespace

TEST(zip, pythonReadsOursAndWeReadPythons) {
    ZipWriter writer(kFile);
    // Python gets this name right only if the archive marks it as UTF-8.
    ASSERT_TRUE(writer.add("Übung/a", std::string(200000, 'x')));
    ASSERT_TRUE(writer.add("empty", ""));
    ASSERT_TRUE(writer.finish());
    EXPECT_EQ(python("import zipfile\nz = zipfile.ZipFile(\"" + kFile.string() +
                     "\")\n"
                     "print(ascii({n: z.read(n).count(b\"x\") for n in z.namelist()}))"),
              "{'\\xdcbung/a': 200000, 'empty': 0}\n");

    // The upper 16 bits of the external attributes hold the Unix mode, and 0o120000 in it means a
    // symbolic link.
    writeByPython(R"(z.writestr("b/", ""); z.writestr("b/c", b"\0\1")
i = zipfile.ZipInfo("link"); i.external_attr = 0o120777 << 16; z.writestr(i, "/etc"))");
    auto reader = ZipReader::open(kFile, {3, 100});
    ASSERT_TRUE(reader);
    const auto& entries = reader->entries();
    ASSERT_EQ(entries.size(), 3u);
    EXPECT_TRUE(entries[0].isFolder() && !entries[1].isLink && entries[2].isLink);
    EXPECT_EQ(entries[1].name, "b/c");
    // The length is given because the first byte is zero and would end a plain C string.
    EXPECT_EQ(*reader->read(1, 2), std::string("\0\1", 2));
}

TEST(zip, refusesWhatIsDamagedOrBeyondTheLimits) {
    // 900 bytes stay within both byte limits, so this archive fails only when it is damaged.
    const char* const one = R"(z.writestr("a", "x" * 900))";
    // Offsets 14 and 6 in the local header match 16 and 8 in the directory: the checksum and the
    // flags, whose bit 0 means encrypted. Of the sizes, 1001 passes the limit for one entry, and
    // two entries of 900 pass only the 1500 for the archive.
    const struct {
        const char *entries, *damage, *reason;
    } kCases[] = {
        {one, "", ""},
        {one, "b = b[:-10]", "damaged"},
        {one, "b[14] ^= 1; b[d + 16] ^= 1", "damaged"},  // the checksum
        {one, "b[6] |= 1; b[d + 8] |= 1", "encrypted"},
        {R"(z.writestr("a", "x" * 1001))", "", "too much"},
        {R"(for n in "ab": z.writestr(n, "x" * 900))", "", "too much"},
        {R"(for n in "abcd": z.writestr(n, ""))", "", "too much"},
        // It claims 5 bytes.
        {R"(z.writestr("a", "x" * 99999))", "b[22:26] = b[d + 24:d + 28] = bytes([5, 0, 0, 0])",
         "damaged"},
    };
    for (const auto& [entries, damage, reason] : kCases) {
        SCOPED_TRACE(std::string(entries) + " " + damage);
        writeByPython(entries, damage);
        const Result<void> read = readAll();
        EXPECT_EQ(static_cast<bool>(read), *reason == 0);
        // An empty reason is found in any text, so this line only tests the refusals.
        EXPECT_NE(read.error().find(reason), std::string::npos) << read.error();
    }
}

TEST(zip, aFullDiskKeepsTheOldArchive) {
    const SmallDisk disk;
    if (!disk) GTEST_SKIP() << "no disk can be mounted";
    ASSERT_TRUE(writeWhole(disk.path / "a.zip", "old"));
    // Random bytes hardly compress, so the archive stays near 200,000 bytes.
    std::string noise(200000, ' ');
    std::minstd_rand random;
    for (char& c : noise) c = static_cast<char>(random() >> 8);
    {
        ZipWriter writer(disk.path / "a.zip");
        EXPECT_FALSE(writer.add("noise", noise));
        EXPECT_FALSE(writer.finish());
    }
    EXPECT_EQ(*readWhole(disk.path / "a.zip", 10), "old");
    // A single directory entry means that no temporary file stayed behind.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(disk.path), {}), 1);
}
