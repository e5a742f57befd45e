#pragma once

#include <gtest/gtest.h>

#include "engine/system/files.h"
#include "engine/system/temporary_folder.h"

namespace qn {

/// For tests that read and write files: a work folder, the same for the whole test program, and a write folder that
/// each test finds empty.
class WithFiles : public testing::Test {
 protected:
  WithFiles() {
    std::filesystem::remove_all(temporary().place() + "/user");
    EXPECT_TRUE(Files::the().setWriteFolderAt(temporary().place() + "/user/written"));
  }
  Files& files = Files::the();

 private:
  struct Temporary : TemporaryFolder {
    Temporary() {
      for (const char* folder : {"data", "modules", "mods", "made/data"})
        std::filesystem::create_directories(place() + "/program/" + folder);
      Files::the().setWorkFolder(place() + "/program");
    }
  };
  static Temporary& temporary() {
    static Temporary folder;
    return folder;
  }
};

}  // namespace qn
