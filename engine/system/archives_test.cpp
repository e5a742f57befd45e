/*
 * Tests archives by way of files on disk: a test writes one into /downloads, passes its path or
 * its name below that folder, and compares the entries or files that come out. The zip files are
 * built with packZip, so the later zip tests rest on the first, which shows that unpackZip gives
 * back what was packed.
 */
#include "engine/system/archives.h"

#include "engine/system/data.h"
#include "engine/system/test_folder.h"

namespace qn {
namespace {

using ArchivesTest = WithFiles;

TEST_F(ArchivesTest, PacksAndUnpacks) {
  // The length 2 keeps the zero byte in the content; without it the text would end there.
  const ArchiveEntries entries{
      {"a.txt", ""}, {"cavebot/\xE9 b.lua", std::string("\0x", 2)}, {"c", std::string(200'000, 'c')}};
  const std::string bytes = packZip(entries);
  ASSERT_TRUE(files.write("/downloads/set.zip", bytes));
  EXPECT_EQ(unpackZip("/downloads/set.zip"), entries);
  // A zip file has its directory at the end, so this cut leaves the entries without one.
  ASSERT_TRUE(files.write("/downloads/cut.zip", std::string_view(bytes).substr(0, bytes.size() - 30)));
  EXPECT_FALSE(unpackZip("/downloads/cut.zip"));
  EXPECT_FALSE(unpackZip("/downloads/none.zip"));
  ASSERT_TRUE(files.write("/downloads/bomb.zip", packZip({{"a", std::string(std::size_t{65} << 20, 'a')}})));
  EXPECT_FALSE(unpackZip("/downloads/bomb.zip"));
}

TEST_F(ArchivesTest, NoEntryLandsOutsideItsFolder) {
  // The third name enters one folder and leaves two, so it ends above its start.
  ASSERT_TRUE(
      files.write("/downloads/bad.zip",
                  packZip({{"../out", "1"}, {"/out", "1"}, {"a\\..\\..\\out", "1"}, {"C:/out", "1"}, {"in", "1"}})));
  EXPECT_EQ(unpackZip("/downloads/bad.zip"), (ArchiveEntries{{"in", "1"}}));
  ASSERT_TRUE(extractDownload("bad.zip", files.written(), "x/y"));
  EXPECT_EQ(files.listFiles("/"), (std::vector<std::string>{"/downloads/bad.zip", "/x/y/in"}));
  // A target that leads outside fails the whole call, although "in" could be extracted.
  EXPECT_FALSE(extractDownload("bad.zip", files.written(), "../x"));
}

TEST_F(ArchivesTest, ExtractsWhatThePrefixNames) {
  ASSERT_TRUE(
      files.write("/downloads/v/a.zip", packZip({{"t/assets/1", "1"}, {"t/assets/s/2", "2"}, {"t/assets.json", "3"}})));
  // Stripping turns "t/assets/s/2" into "s/2", but a prefix that names one file keeps the file's
  // own name. "t/assets" does not take in "t/assets.json".
  struct Case {
    const char* prefix;
    bool strip;
    std::vector<std::string> expected;
  } cases[] = {{"t/assets", true, {"/to/1", "/to/s/2"}},
               {"t/assets/", false, {"/to/t/assets/1", "/to/t/assets/s/2"}},
               {"t/assets.json", true, {"/to/assets.json"}},
               {"", false, {"/to/t/assets.json", "/to/t/assets/1", "/to/t/assets/s/2"}},
               {"sounds", false, {}}};
  for (const Case& c : cases) {
    // The listing is compared as a whole, so files of the previous case must go.
    files.removeFolder("/to");
    EXPECT_EQ(extractDownload("v/a.zip", files.written(), "to", c.prefix, c.strip), !c.expected.empty()) << c.prefix;
    EXPECT_EQ(files.listFiles("/to"), c.expected) << c.prefix;
  }
}

TEST_F(ArchivesTest, WritesDownloadsPlainAndDecompressed) {
  // "hello" as an LZMA file
  const auto packed = base64Decode("XQAAgAD//////////wA0GUnujmgh////ueAAAA==");
  ASSERT_TRUE(packed);
  ASSERT_TRUE(files.write("/downloads/a.lzma", *packed));
  ASSERT_TRUE(writeDownload("a.lzma", files.work(), "data/things/a", true));
  EXPECT_EQ(files.read("/things/a"), "hello");
  ASSERT_TRUE(writeDownload("a.lzma", files.written(), "/plain"));
  EXPECT_EQ(files.read("/plain"), *packed);
  ASSERT_TRUE(files.write("/downloads/b.lzma", "no LZMA"));
  EXPECT_FALSE(writeDownload("b.lzma", files.written(), "/plain", true));
  EXPECT_EQ(files.read("/plain"), *packed);
}

}  // namespace
}  // namespace qn
