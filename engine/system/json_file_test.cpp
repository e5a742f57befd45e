/*
 * Checks how a JsonFile reads, merges and saves, with real files in a test folder. Several
 * JsonFile objects on one path stand for several clients. One made as a temporary reads on its
 * first use and saves in its destructor, at the end of the statement, so a single line is a whole
 * session. Files set aside as unreadable are found by their ending, ".broken".
 */
#include "engine/system/json_file.h"

#include <sys/resource.h>

#include <csignal>

#include "engine/system/data.h"
#include "engine/system/test_folder.h"
#include "engine/system/test_loop.h"
#include "engine/system/write_failure.h"

namespace qn {
namespace {

struct Note {
  std::string text;
  // Not zero, so that a kept default can be told from a value that was merely cleared.
  int color = 7;
};
DESCRIBE(Note, text, color)
struct Notes {
  bool isShown = true;
  std::vector<Note> entries;
  // The keys become texts in JSON and have to be read back as numbers.
  std::map<int, std::int64_t> prices;
};
DESCRIBE(Notes, isShown, entries, prices)

constexpr const char* kPath = "/settings/notes.json";

struct JsonFileTest : WithFiles {
  // Gives the contents of the files set aside, in the order of the folder's listing.
  std::vector<std::string> setAside() const {
    std::vector<std::string> texts;
    for (const std::string& path : files.listFiles("/settings"))
      if (path.ends_with(".broken")) texts.push_back(*files.read(path));
    return texts;
  }
};

TEST_F(JsonFileTest, ChangesAreThereAgainAndNothingElseIsWritten) {
  // Asks for a change but makes none, so the destructor has nothing to write.
  EXPECT_TRUE(JsonFile<Notes>(kPath).change().isShown);
  EXPECT_FALSE(files.exists(kPath));
  JsonFile<Notes>(kPath).change().prices[3031] = 5'000'000'000;

  JsonFile<Notes> idle(kPath);
  // Here, too, change() is called without altering anything. The later save must not put back the
  // old isShown over what the other client wrote.
  EXPECT_EQ(idle.change().prices.at(3031), 5'000'000'000);
  JsonFile<Notes>(kPath).change().isShown = false;  // another client
  EXPECT_TRUE(idle.save());
  EXPECT_FALSE(JsonFile<Notes>(kPath)->isShown);
}

TEST_F(JsonFileTest, AChangeIsWrittenByItself) {
  JsonFile<Notes> notes(kPath);
  notes.change().isShown = false;
  // The object is still alive, so the file comes from the save that change() has scheduled and not
  // from the destructor.
  EXPECT_TRUE(turnUntil([&] { return files.exists(kPath); }));
}

TEST_F(JsonFileTest, ClientsKeepEachOthersChanges) {
  JsonFile<Notes> ours(kPath), theirs(kPath);
  ours.change().entries = {{"first"}};
  ours.save();
  // It reads only now, on first use, and so finds what was saved after it was made.
  EXPECT_EQ(theirs->entries.size(), 1u);

  theirs.change().entries.push_back({"theirs"});
  theirs.change().prices = {{1, 10}, {2, 20}};
  theirs.save();
  for (int price : {3, 4}) {  // also after a save that has merged
    ours.change().prices[price] = price;
    ours.save();
  }
  // The saves have merged all four prices into the file, but in memory there are still only its
  // own two, 3 and 4.
  EXPECT_EQ(ours->prices.size(), 2u) << "it changes only when it is asked to";
  EXPECT_TRUE(ours.mergeFromDisk());
  EXPECT_FALSE(ours.mergeFromDisk());
  EXPECT_EQ(ours->prices.size(), 4u);
  EXPECT_EQ(ours->entries.size(), 2u);

  theirs.mergeFromDisk();
  theirs.change().prices.erase(4);
  theirs.save();
  // In memory this client still has price 4, which the other has deleted. Since it did not touch
  // that price itself, its save must not bring it back.
  ours.change().isShown = false;
  ours.save();
  EXPECT_FALSE(JsonFile<Notes>(kPath)->prices.contains(4));
}

TEST_F(JsonFileTest, ANewFileBeginsWithAnOlderOne) {
  files.write("/older.json", R"({"prices": {"1": 2}})");
  JsonFile<Notes> notes;
  notes.open(kPath, "/older.json");
  EXPECT_EQ(notes->prices.at(1), 2);
  EXPECT_FALSE(notes.isNew());
  EXPECT_TRUE(notes.save());
  // Nothing was changed, so the save succeeds without creating the new file.
  EXPECT_FALSE(files.exists(kPath));
  notes.change().prices[1] = 3;
  // Follows a change that was not saved explicitly, which has to survive the reload.
  notes.reload();
  EXPECT_EQ(notes->prices.at(1), 3);
  EXPECT_EQ(files.read("/older.json"), R"({"prices": {"1": 2}})");
}

TEST_F(JsonFileTest, WhatIsOfAWrongKindIsSkipped) {
  files.write(kPath, R"({"isShown": "no", "entries": [3, {"text": "a", "color": []}, null],
                         "prices": {"1": 2, "gold": 3, "4": {}}})");
  const JsonFile<Notes> notes(kPath);
  // The flag keeps its default, the entries 3 and null are dropped, and the note with a list for a
  // color keeps 7. Of the prices only the first has both a number as key and a number as value.
  EXPECT_EQ(jsonEncode(toValue(*notes)), R"({"isShown":true,"entries":[{"text":"a","color":7}],"prices":{"1":2}})");
  EXPECT_TRUE(setAside().empty());
}

TEST_F(JsonFileTest, ADamagedFileIsNeverOverwritten) {
  expectLog("cannot be read");
  // One that does not parse, one that parses but is a list instead of a record, and one that is
  // spoiled after it was read.
  const std::vector<std::string> damaged = {R"({"entries": [)", "[1, 2]", "damaged while it was in use"};
  for (const std::string& text : {damaged[0], damaged[1]}) {
    files.write(kPath, text);
    JsonFile<Notes>(kPath).change().isShown = false;
  }
  JsonFile<Notes> notes(kPath);
  notes.change().entries.push_back({"new"});
  // The object has already read a good file, so only a look at the disk during the save can notice
  // this damage.
  files.write(kPath, damaged[2]);
  EXPECT_TRUE(notes.save());
  EXPECT_TRUE(std::ranges::is_permutation(setAside(), damaged));
  const std::vector<std::string> told = takeFilesSetAside();
  EXPECT_EQ(told.size(), 3u);
  EXPECT_TRUE(told.back().ends_with(".broken"));
}

TEST_F(JsonFileTest, AFullDiskIsReportedAndLeavesTheOldFile) {
  expectLog("Cannot write");
  JsonFile<Notes> notes(kPath);
  notes.change().isShown = false;
  ASSERT_TRUE(notes.save());
  const auto before = files.read(kPath);
  int reports = 0;
  const Ref<Slot> slot = connect(nullptr, diskRefused(), [&] { ++reports; });

  // Even an empty note takes about 20 characters, so this makes some 2 MB, above the limit of 1 MB
  // set below.
  notes.change().entries.resize(100'000);
  rlimit usual;
  getrlimit(RLIMIT_FSIZE, &usual);
  // Only the soft limit is lowered; an ordinary process could not raise the hard one again.
  const rlimit small{1 << 20, usual.rlim_max};
  // Going over the limit raises this signal, which would end the process; ignored, it leaves the
  // write to fail with an error.
  std::signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &small);
  EXPECT_FALSE(notes.save());
  // Restored before anything else is checked or written.
  setrlimit(RLIMIT_FSIZE, &usual);
  slot->disconnect();

  EXPECT_EQ(reports, 1);
  EXPECT_EQ(files.read(kPath), before);
  // The failed save has not dropped the change, so trying again writes it.
  EXPECT_TRUE(notes.save());
  EXPECT_NE(files.read(kPath), before);
}

}  // namespace
}  // namespace qn
