#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/system/files.h"

namespace qn {

/// For tests that read and write files: a work folder, the same for the whole test program, and a write folder that
/// each test finds empty.
class WithFiles : public testing::Test {
 protected:
  WithFiles() {
    std::filesystem::remove_all(temporary().place + "/user");
    EXPECT_TRUE(Files::the().setWriteFolderAt(temporary().place + "/user/written"));
  }
  Files& files = Files::the();

 private:
  struct Temporary {
    std::string place = (std::filesystem::temp_directory_path() / "test-XXXXXX").string();
    Temporary() {
      if (!::mkdtemp(place.data())) throw std::runtime_error("no temporary folder");
      for (const char* folder : {"data", "modules", "mods", "made/data"})
        std::filesystem::create_directories(place + "/program/" + folder);
      Files::the().setWorkFolder(place + "/program");
    }
    ~Temporary() {
      if (::getpid() == owner) std::filesystem::remove_all(place);
    }
    const int owner = ::getpid();  // tests start further processes
  };
  static Temporary& temporary() {
    static Temporary folder;
    return folder;
  }
};

}  // namespace qn
