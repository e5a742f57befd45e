/*
 * Lists the client versions that can be chosen, and writes the chosen one into the program's name
 * and the window's title.
 */
#include "modules/gamelib/client_versions.h"

#include "engine/game/session.h"
#include "engine/graphics/window.h"
#include "engine/modules/application.h"

namespace qn {

std::span<const int> supportedClientVersions() {
  // Static, because the span that is returned points into it.
  static constexpr int kVersions[] = {
      740,  741,  750,  755,  760,  770,  772,  780,  781,  782,  790,  792,

      800,  810,  811,  820,  821,  822,  830,  831,  840,  842,  850,  853,  854,  855,  857,
      860,  861,  862,  870,  871,

      900,  910,  920,  931,  940,  943,  944,  951,  952,  953,  954,  960,  961,  963,  970,
      971,  972,  973,  980,  981,  982,  983,  984,  985,  986,

      1000, 1001, 1002, 1010, 1011, 1012, 1013, 1020, 1021, 1022, 1030, 1031, 1032, 1033, 1034,
      1035, 1036, 1037, 1038, 1039, 1040, 1041, 1050, 1051, 1052, 1053, 1054, 1055, 1056, 1057,
      1058, 1059, 1060, 1061, 1062, 1063, 1064, 1070, 1071, 1072, 1073, 1074, 1075, 1076, 1080,
      1081, 1082, 1090, 1091, 1092, 1093, 1094, 1095, 1096, 1097, 1098, 1099, 1100,

      1281, 1285, 1286, 1287, 1291,

      1300, 1310, 1311, 1314, 1316, 1320, 1321, 1322, 1332, 1334, 1336, 1337, 1340,

      1400, 1405, 1410, 1412,

      1500, 1501, 1503, 1510, 1511, 1512, 1513, 1514, 1520, 1521, 1522, 1523, 1524, 1525,
  };
  // Whoever adds or removes a version must change this count as well, so a slip in the table does
  // not compile.
  static_assert(std::size(kVersions) == 151);
  return kVersions;
}

std::string programName(int version) {
  const std::string& name = Application::the().displayName();  // ends in the first version
  // The last word of the display name gives way to the version; two digits keep the zero, so 1405
  // gives "14.05" and 1100 "11.00".
  return fmt::format("{} {}.{:02}", name.substr(0, name.rfind(' ')), version / 100, version % 100);
}

void resetWindowTitle() {
  const int version = session().clientVersion();
  // Version 0 means that none is set, and the display name is shown whole.
  Window::the().setTitle(version ? programName(version) : Application::the().displayName());
}

}  // namespace qn
