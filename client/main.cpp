/*
 * Runs the client, or with `--measure-start`, which is taken out first, measures its start.
 */
#include <algorithm>

#include "client/start_measure.h"

int main(int count, char** arguments) {
  qn::Launch launch;
  launch.arguments.assign(arguments + 1, arguments + count);
  if (std::erase(launch.arguments, "--measure-start")) return qn::measureStart(launch);
  return qn::runClient(launch);
}
