/*
 * Checks that stored credentials can be read back only with both the machine's id and the key file
 * beside the write folder, and that web addresses and folders reach the desktop's opener as one
 * argument. The credentials test works on service objects of its own, the others on the shared
 * one. For those, a shell script named xdg-open comes first in PATH and leaves its answer in the
 * write folder, where the test waits for it, reads it and removes it.
 */
#include "engine/system/system.h"

#include <sys/stat.h>

#include "engine/base/clock.h"
#include "engine/base/test_log.h"
#include "engine/system/test_folder.h"

namespace qn {
namespace {

using Credentials = WithFiles;

TEST_F(Credentials, CanBeReadOnlyWithTheSecretOnTheMachine) {
  // Not the shared services, which would keep the id that this test sets.
  Ref<SystemServices> system = make<SystemServices>();
  const std::string own = system->machineId();
  EXPECT_EQ(make<SystemServices>()->machineId(), own);
  EXPECT_TRUE(system->setMachineId(own));
  // The last one has the right length of 32, but "g" is no hexadecimal digit.
  for (const char* id : {"", "x", "0123456789abcdef0123456789abcdeg"}) EXPECT_FALSE(system->setMachineId(id)) << id;

  for (const std::string text : {"", "p\xE4ss: \"word\""}) {
    const std::string hidden = system->encryptCredential(text);
    EXPECT_NE(hidden, system->encryptCredential(text));
    EXPECT_EQ(system->decryptCredential(hidden), text);
    std::string changed = hidden;
    // Differs from whatever stood there, so exactly one character changes and the length stays.
    changed[5] = changed[5] == 'A' ? 'B' : 'A';
    EXPECT_FALSE(system->decryptCredential(changed));
  }
  for (const char* text : {"", "AAAA", "no Base64"}) EXPECT_FALSE(system->decryptCredential(text)) << text;

  const std::string hidden = system->encryptCredential("x");
  // The 36 characters pass because the id is checked without its four "-".
  ASSERT_TRUE(system->setMachineId("01234567-89ab-cdef-0123-456789abcdef"));
  EXPECT_FALSE(system->decryptCredential(hidden));
  // With the old id back, only the missing key file can make the later decryption fail.
  ASSERT_TRUE(system->setMachineId(own));

  // The write folder's path ends in a separator: ".../written/" becomes ".../written.key", beside
  // the folder and not in it.
  const std::string secret = files.writeFolder().substr(0, files.writeFolder().size() - 1) + ".key";
  struct stat state {};
  ASSERT_EQ(::stat(secret.c_str(), &state), 0);
  EXPECT_EQ(state.st_mode & 0777, 0600u);
  std::filesystem::remove(secret);
  EXPECT_FALSE(system->decryptCredential(hidden));

  expectLog("it is no secret");
  // Throws when there is no such file, so the failed decryption above must already have made a new
  // secret.
  std::filesystem::resize_file(secret, 5);
  EXPECT_EQ(system->decryptCredential(system->encryptCredential("again")), "again");
}

/// Stands in for the desktop: notes what it is asked to open.
class Opening : public WithFiles {
 protected:
  Opening() {
    // The count comes first, then each argument: a single "a" gives "1|a|", and an address split
    // in two would begin with "2|".
    answer("printf '%s|' \"$#\" \"$@\"");
    ::setenv("PATH", (files.writeFolder() + "bin:" + oldPath).c_str(), 1);
  }
  ~Opening() override { ::setenv("PATH", oldPath.c_str(), 1); }

  void answer(const std::string& command) {
    files.write("/bin/xdg-open",
                "#!/bin/sh\n" + command + " > \"${0%/*}/asked.new\"; mv \"${0%/*}/asked.new\" \"${0%/*}/asked\"\n");
    std::filesystem::permissions(files.writeFolder() + "bin/xdg-open", std::filesystem::perms::owner_all);
  }
  // Opening returns once the program has started, not when it has ended, hence the wait of up to
  // five seconds. Empty when no answer came. The file is removed so that the next call waits for a
  // new one.
  std::string asked() {
    const std::int64_t end = freshMillis() + 5000;
    while (!files.exists("/bin/asked") && freshMillis() < end) ::usleep(1000);
    const std::string text = files.read("/bin/asked").value_or("");
    files.removeFile("/bin/asked");
    return text;
  }
  // Initialized before the constructor's body changes PATH, so the destructor can restore it.
  const std::string oldPath = ::getenv("PATH");
  SystemServices& system = SystemServices::the();
};

TEST_F(Opening, HandsWebAddressesOverAsData) {
  // The outer spaces go and the scheme keeps its capitals. The byte E9 becomes two in UTF-8, hence
  // "%C3%A9", while ";", "&" and "$(id)" arrive as they are, since no shell reads them.
  EXPECT_TRUE(system.openWebAddress(" HTTPS://a.example/?q=x;id&$(id)`id`\"' \xE9 "));
  EXPECT_EQ(asked(), "1|HTTPS://a.example/?q=x;id&$(id)%60id%60%22'%20%C3%A9|");
  for (const char* address : {"", "http://", "file:///etc/passwd", "javascript:alert(1)", "--help", "a.example"})
    EXPECT_FALSE(system.openWebAddress(address)) << address;
}

TEST_F(Opening, LeavesNoFileOfTheProgramOpen) {
  constexpr int kLock = 77;
  // A descriptor made by dup2 is inherited by started programs, so it stays open there unless it
  // is closed explicitly.
  ASSERT_EQ(::dup2(STDIN_FILENO, kLock), kLock);
  answer("[ -e /proc/$$/fd/77 ] && echo kept || echo closed");
  EXPECT_TRUE(system.openWebAddress("http://a.example"));
  EXPECT_EQ(asked(), "closed\n");
  ::close(kLock);
}

TEST_F(Opening, ShowsOnlyFoldersOfTheWriteFolder) {
  ASSERT_TRUE(files.makeFolder("/shots"));
  const std::string shots = "1|" + files.writeFolder() + "shots|";
  // Three spellings of one folder: a path of the tree, one with a backslash at its end, and the
  // place on disk.
  for (const std::string& path : {std::string("/shots"), std::string("shots\\"), files.writeFolder() + "shots"}) {
    EXPECT_TRUE(system.openFolder(path)) << path;
    EXPECT_EQ(asked(), shots);
  }
  // The last one exists, but is a file and not a folder.
  for (const char* path : {"/../", "/etc", "/bin/xdg-open"}) EXPECT_FALSE(system.openFolder(path)) << path;
}

}  // namespace
}  // namespace qn
