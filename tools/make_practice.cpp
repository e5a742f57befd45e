// Makes the practice world's game data and its town, unless they are there and still true: `make-practice OUT`.

#include <fmt/format.h>

#include "tools/practice/output.h"

int main(int count, char** arguments) {
  if (count != 2) {
    fmt::print(stderr, "make-practice OUT\n");
    return 2;
  }
  try {
    qn::art::makeWorld(SOURCE_FOLDER, arguments[1]);
    return 0;
  } catch (const std::exception& failure) {
    fmt::print(stderr, "The practice world was not made: {}\n", failure.what());
    return 1;
  }
}
