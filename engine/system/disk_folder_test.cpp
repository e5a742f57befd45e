/*
 * Tests how paths are cleaned and how a file is written whole, on a real disk. The write tests
 * work on one file in the fixture's write folder and first give it a known content. Where a write
 * is to be killed or starved of space, it runs in a forked child, and the parent judges by what is
 * left on disk once the child has ended.
 */
#include "engine/system/disk_folder.h"

#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "engine/system/data.h"
#include "engine/system/test_folder.h"

namespace qn {
namespace {

std::size_t entriesIn(const std::string& folder) {
  return static_cast<std::size_t>(std::distance(std::filesystem::directory_iterator(folder), {}));
}

TEST(CleanPath, NeverLeadsOutside) {
  const std::pair<const char*, const char*> cases[] = {{"", "/"},           {"a/B", "/a/B"},
                                                       {"//a//b/", "/a/b"}, {"/a/./c/../b", "/a/b"},
                                                       {"a\\b", "/a/b"},    {"/..a/b..", "/..a/b.."}};
  for (auto [path, clean] : cases) EXPECT_EQ(cleanPath(path), clean) << path;
  for (const char* path : {"..", "/a/../..", "a\\..\\..\\b", "C:/a"}) EXPECT_FALSE(cleanPath(path)) << path;
  // The length is given because a plain literal would end at the zero byte and test only "a".
  EXPECT_FALSE(cleanPath(std::string_view("a\0b", 3)));
}

class WriteWhole : public WithFiles {
 protected:
  /// Runs it in a process of its own.
  template <class F>
  pid_t start(F code) {
    const pid_t child = ::fork();
    // _exit skips destructors and exit handlers, so the child does not tear down the fixture that
    // it shares with the parent.
    if (child == 0) ::_exit(code());
    return child;
  }
  // Gives the raw wait status: 0 only for a child that ended by itself with code 0, so a signal
  // counts as a failure too.
  int resultOf(pid_t child) {
    int status = 0;
    ::waitpid(child, &status, 0);
    return status;
  }
  const std::string place = files.writeFolder() + "file";
};

TEST_F(WriteWhole, AKilledProgramLeavesTheOldOrTheNewFile) {
  const std::string versions[] = {std::string(300'000, 'a'), std::string(500'000, 'b')};
  ASSERT_TRUE(writeWhole(place, versions[0]));
  for (int round = 0; round < 40; ++round) {
    const pid_t child = start([&] {
      for (int i = 0;; ++i) writeWhole(place, versions[i % 2], i % 3 ? Durability::Unsynced : Durability::Synced);
      return 0;
    });
    std::this_thread::sleep_for(std::chrono::microseconds(randomNumber(0, 15'000)));
    ::kill(child, SIGKILL);
    // The kill only sends the signal; waiting makes sure that the child no longer writes when the
    // file is read.
    resultOf(child);
    const auto content = readWhole(place);
    ASSERT_TRUE(content == versions[0] || content == versions[1]) << "round " << round;
  }
}

TEST_F(WriteWhole, AFullDiskLeavesTheOldFileAndNoLitter) {
  expectLog("Cannot write");
  ASSERT_TRUE(writeWhole(place, "old"));
  const pid_t child = start([&] {
    ::signal(SIGXFSZ, SIG_IGN);
    // The limit lies below the 300,000 bytes to be written, and with SIGXFSZ ignored the write
    // fails instead of ending the child.
    const rlimit limit{100'000, 100'000};
    ::setrlimit(RLIMIT_FSIZE, &limit);
    return writeWhole(place, std::string(300'000, 'x')) ? 1 : 0;
  });
  EXPECT_EQ(resultOf(child), 0);
  EXPECT_EQ(readWhole(place), "old");
  EXPECT_FALSE(writeWhole(files.writeFolder(), "a folder"));
  EXPECT_FALSE(writeWhole(place + "/below a file", ""));
  // Only "file" itself may remain; a temporary file left by one of the three failures would raise
  // the count.
  EXPECT_EQ(entriesIn(files.writeFolder()), 1u);
}

TEST_F(WriteWhole, KeepsLinksAndRights) {
  ASSERT_TRUE(writeWhole(place, "old"));
  std::filesystem::permissions(place, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
  // The link's target is relative, so it means the file beside the link.
  std::filesystem::create_symlink("file", files.writeFolder() + "link");
  ASSERT_TRUE(writeWhole(files.writeFolder() + "link", "new"));
  EXPECT_EQ(readWhole(place), "new");
  EXPECT_EQ(static_cast<int>(std::filesystem::status(place).permissions()), 0600);
}

}  // namespace
}  // namespace qn
