/*
 * Tests a file tree that shows several disk folders as one: those of the program and the folder
 * that the client writes to. The tests plant shipped files with ship(), beneath the tree, and then
 * read, write and list through files, so that it shows which side answered. They cover which
 * folder wins, which paths are refused, links, mounted packages, and names that depend on the
 * running module.
 */
#include "engine/system/files.h"

#include <fstream>

#include "engine/base/signal.h"
#include "engine/system/archives.h"
#include "engine/system/file_tree.h"
#include "engine/system/test_folder.h"
#include "engine/system/write_failure.h"

namespace qn {
namespace {

class FilesTest : public WithFiles {
 protected:
  // Goes through work(), since files.write would put the file into the write folder. A failed
  // ASSERT_TRUE leaves only this function, not the test that called it.
  void ship(const std::string& path, std::string_view content) { ASSERT_TRUE(files.work().write(path, content)); }
};

TEST_F(FilesTest, JoinsAllFoldersAndTheWrittenOneWins) {
  ship("data/styles/a", "shipped");
  ship("modules/m/window", "m");
  ship("made/data/images/b", "made");
  // A leading data folder, a doubled slash and backslashes are all spellings of the same file.
  for (const char* path : {"/styles/a", "/data/styles/a", "styles//a", "\\styles\\a"})
    EXPECT_EQ(files.read(path), "shipped") << path;
  EXPECT_EQ(files.read("/m/window"), "m");
  EXPECT_EQ(files.read("/images/b"), "made");
  ASSERT_TRUE(files.write("/styles/a", "mine"));
  EXPECT_EQ(files.read("/styles/a"), "mine");
  // The written file now hides the shipped one, which keeps its own content, as the last check
  // shows.
  EXPECT_EQ(files.diskFolderOf("/styles/a"), files.writeFolder());
  // Letter case counts, a folder cannot be read as a file, and two dots do not lead out of the
  // tree.
  EXPECT_FALSE(files.read("/styles/A"));
  EXPECT_FALSE(files.read("/styles"));
  EXPECT_FALSE(files.read("/../program/data/styles/a"));
  EXPECT_EQ(files.work().read("data/styles/a"), "shipped");
}

TEST_F(FilesTest, WritesAndRemovesOnlyInTheWriteFolder) {
  ship("data/kept", "x");
  const std::string name = "/bot/\xE9t\xE9 1/a b.txt";
  // The length is given because the text starts with a zero byte, where a plain C string would
  // end.
  const std::string bytes("\0\r\n\xFF", 4);
  ASSERT_TRUE(files.write(name, bytes));
  EXPECT_EQ(files.read(name), bytes);
  // An empty file reads as an empty text, which differs from the none of a missing one.
  ASSERT_TRUE(files.write("/bot/empty", ""));
  EXPECT_EQ(files.read("/bot/empty"), "");
  // list names the direct children, folders included, while listFiles descends and gives full
  // paths of files only.
  EXPECT_EQ(files.list("/bot"), (std::vector<std::string>{"empty", "\xE9t\xE9 1"}));
  EXPECT_EQ(files.listFiles("/bot"), (std::vector<std::string>{"/bot/empty", name}));
  EXPECT_FALSE(files.list("/nothing"));
  // The first and last paths climb above the root, the last only after entering a folder. The root
  // itself exists but can be neither written nor removed.
  for (const char* path : {"/../x", "/", "a/../../x"}) {
    EXPECT_FALSE(files.write(path, "x")) << path;
    EXPECT_FALSE(files.removeFolder(path)) << path;
    EXPECT_EQ(files.exists(path), path == std::string("/")) << path;
  }
  // This file is shipped, so it can be read through the tree but not removed.
  EXPECT_FALSE(files.removeFile("/kept"));
  EXPECT_TRUE(files.removeFolder("/bot"));
  EXPECT_FALSE(files.exists("/bot"));
}

TEST_F(FilesTest, TellsEveryChangeByItsTime) {
  ASSERT_TRUE(files.write("/layout", "1"));
  const std::int64_t before = files.modificationTime("/layout");
  ::usleep(20'000);
  // The pause before this write keeps both from getting the same time stamp.
  ASSERT_TRUE(files.write("/layout", "2"));
  EXPECT_GT(files.modificationTime("/layout"), before);
  EXPECT_EQ(files.modificationTime("/nothing"), 0);
}

TEST_F(FilesTest, FoldersThatAreLinksBelongToTheTree) {
  ASSERT_TRUE(files.write("/elsewhere/set/main.lua", "1"));
  ASSERT_TRUE(files.makeFolder("/sets"));
  // A relative link is resolved from the folder that holds it, so this one leads from sets to
  // elsewhere/set.
  std::filesystem::create_symlink("../elsewhere/set", files.writeFolder() + "sets/mine");
  std::filesystem::create_symlink("..", files.writeFolder() + "elsewhere/set/back");
  EXPECT_TRUE(files.isFolder("/sets/mine"));
  EXPECT_EQ(files.read("/sets/mine/main.lua"), "1");
  // back leads to elsewhere, where set is met again: its file is listed a second time, but back is
  // not followed again, which ends the walk.
  EXPECT_EQ(files.listFiles("/sets"), (std::vector<std::string>{"/sets/mine/back/set/main.lua", "/sets/mine/main.lua"}));
}

TEST_F(FilesTest, FindsTheSameWhileTheFoldersKeepTheirNames) {
  ship("data/styles/known", "1");
  // Lives until the test ends, so the lookups and the write below all happen under it.
  const FileTree::SameNames start;
  EXPECT_EQ(files.read("/styles/known"), "1");
  EXPECT_EQ(files.read("/data/styles/known"), "1");
  EXPECT_TRUE(files.isFolder("/"));
  EXPECT_FALSE(files.exists("/nothing/known"));
  // The folder new is made while start is alive and must be found all the same.
  ASSERT_TRUE(files.write("/new/a", "mine"));
  EXPECT_EQ(files.read("/new/a"), "mine");
}

TEST_F(FilesTest, MountsPackagesOfTheProgramAlone) {
  ship("mods/a.qnpkg", packZip({{"packed/a", "1"}}));
  // These two packages lie in the write folder, so their content must not appear in /packed.
  ASSERT_TRUE(files.write("/downloads/b.qnpkg", packZip({{"packed/b", "1"}})));
  ASSERT_TRUE(files.write("/c.qnpkg", packZip({{"packed/c", "1"}})));
  files.mountPackages(".qnpkg");
  EXPECT_EQ(files.list("/packed"), std::vector<std::string>{"a"});
  EXPECT_EQ(files.read("/packed/a"), "1");
  EXPECT_GT(files.modificationTime("/packed/a"), 0);
}

TEST_F(FilesTest, FindsNamesBesideTheRunningModuleFirst) {
  ship("modules/one/images/a.png", "beside");
  ship("data/images/a.png", "root");
  ship("data/images/only", "root");
  Ref<Object> module = make<Object>();
  module->setField("folder", "/modules/one");
  EXPECT_EQ(files.resolve("images/a", ".png"), "/images/a.png");
  // From here to the end of the test the module counts as the running code; the check above ran
  // without one.
  CodeOwnerScope code(module.get());
  // A leading slash skips the module's folder. A name found without the extension stays as it is,
  // and a folder or a path that climbs out gives an empty text.
  const std::pair<const char*, const char*> cases[] = {{"images/a", "/modules/one/images/a.png"},
                                                       {"images/a.png", "/modules/one/images/a.png"},
                                                       {"/images/a", "/images/a.png"},
                                                       {"images/only", "/images/only"},
                                                       {"images", ""},
                                                       {"../../../../a", ""}};
  for (auto [name, path] : cases) EXPECT_EQ(files.resolve(name, ".png"), path) << name;
}

TEST_F(FilesTest, LinkedFoldersAreEnteredOnceAndForeignNamesLeftOut) {
  expectLog("letters that the client does not know");
  const std::filesystem::path folder = files.writeFolder();
  files.write("/elsewhere/deep/a.lua", "");
  files.write("/set/b.lua", "");
  std::filesystem::create_directory_symlink(folder / "elsewhere", folder / "set/linked");
  std::filesystem::create_directory_symlink(folder / "set", folder / "set/back");
  // The file is really on the disk, yet its first letter keeps it out of the list and causes the
  // expected log line.
  std::ofstream(folder / "set/\u0142owca.lua");
  const auto found = files.listFiles("/set");
  // deep/a.lua is listed below /set/linked but not again below /set/back/linked, so the loop
  // through back ends.
  EXPECT_EQ(found, (std::vector<std::string>{"/set/b.lua", "/set/back/b.lua", "/set/linked/deep/a.lua"}));
}

TEST_F(FilesTest, AFolderThatCannotBeMadeIsNamedToThePlayer) {
  expectLog("Cannot write");
  // /dev/null is no folder, so nothing can be made beneath it, whatever rights the user has.
  EXPECT_FALSE(files.setWriteFolderAt("/dev/null/player"));
  EXPECT_EQ(lastDiskRefusal(), "/dev/null/player: Not a directory");
}

}  // namespace
}  // namespace qn
