#include "client/client.h"

int main(int count, char** arguments) {
  qn::Launch launch;
  launch.arguments.assign(arguments + 1, arguments + count);
  return qn::runClient(launch);
}
