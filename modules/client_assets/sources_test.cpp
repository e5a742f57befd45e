#include "modules/client_assets/sources.h"

#include <gtest/gtest.h>

#include "engine/base/text.h"
#include "engine/system/data.h"
#include "modules/client_assets/manifest_plans.h"

namespace qn::client_assets {
namespace {

const CodeHost kHost{"http://api", "http://zips", "http://raw", "us/data"};

TEST(AssetSources, TheInstallerIsOnUnlessItIsSwitchedOff) {
  EXPECT_TRUE(configOf({}, kHost).enabled);
  EXPECT_FALSE(configOf(false, kHost).enabled);
  EXPECT_FALSE(configOf(Record{{"enabled", false}}, kHost).enabled);
  const Config config = configOf("http://index", kHost);
  EXPECT_EQ(config.manifestUrl, "http://index");
  EXPECT_EQ(config.releasesUrl, "http://api/repos/us/data/releases?per_page=100");
}

TEST(AssetSources, AnIndexChoosesForItsVersionButRelaxesNoDigest) {
  const Value index = jsonDecode(R"({"1281": {"tag": "t%s", "installSounds": false, "strictManifestSha256": false,
                                              "zipUrl": "flat", "archive": {"url": "nested"}}, "1300": 5})");
  const auto source = descriptorInIndex(configOf({}, kHost), 1281, index);
  ASSERT_TRUE(source);
  EXPECT_EQ(source->baseUrl, "http://raw/us/data/t%s/");
  EXPECT_EQ(source->archiveUrl, "nested");
  EXPECT_TRUE(!source->installSounds && source->strictManifestSha256);
  EXPECT_FALSE(descriptorInIndex(configOf({}, kHost), 1300, index));
}

TEST(AssetSources, TakesTheLikeliestArchiveOfARelease) {
  const std::pair<std::vector<std::string>, std::string> cases[] = {
      {{"12.81-linux.zip", "client-12.81.zip", "Client-12.81.rar"}, "client-12.81.zip"},
      {{"client-12.81.zip", "V12.81-original.zip"}, "V12.81-original.zip"},
      {{"12.81-mac.zip", "12.81-macos.zip", "Client-12.81.app.zip", "12.81-machine.zip"}, "12.81-machine.zip"},
      {{"12.81.tar.gz", "client.zip"}, "http://zips/us/data/zip/refs/tags/v12.81"},
  };
  for (const auto& [names, expected] : cases) {
    List assets;
    for (const std::string& name : names) assets.push_back(Record{{"name", name}, {"browser_download_url", name}});
    const List releases{Record{{"tag_name", "v13.00"}}, Record{{"tag_name", "v12.81"}, {"assets", assets}}};
    EXPECT_EQ(descriptorInReleases(configOf({}, kHost), 1281, releases).value().archiveUrl, expected);
  }
}

TEST(AssetSources, PlansEachFormOfAManifestEntry) {
  const std::pair<const char*, const char*> cases[] = {
      {R"("path": "assets/a", "url": "a.lzma")", "decompress P U data/things/1281/a, write U U data/things/1281/a"},
      {R"("path": "assets/a", "url": "a.lzma", "unpack": false)",
       "write P P data/things/1281/a, write P P data/things/1281/a"},
      {R"("file": "sounds/x/a", "url": "a.zip")", "extract P U data/sounds/1281/x, write U U data/sounds/1281/x/a"},
      {R"("localfile": "maps/a.zip", "url": "maps/a.zip")", "extract P  maps"},
      {R"("path": "readme.txt")", ""},
      {R"("path": "assets/..\\a")", ""},
      {R"("path": "assets//a")", ""},
      {R"("path": "/a.zip")", ""},
  };
  const Config config = configOf({}, kHost);
  for (const auto& [fields, expected] : cases) {
    const Value entry = jsonDecode(fmt::format(R"({{{}, "packedhash": "P", "unpackedhash": "U"}})", fields));
    std::vector<std::string> said;
    for (const Plan& plan : plansFor(config, *normalizeDescriptor(config, 1281, Record()), entry.record()))
      said.push_back(fmt::format(
          "{} {} {} {}", std::array{"write", "decompress", "extract"}[static_cast<int>(plan.action)],
          plan.downloadSha256, plan.fileSha256, plan.action == Plan::Action::Extract ? plan.folder : plan.target));
    EXPECT_EQ(join(said, ", "), expected) << fields;
  }
}

}  // namespace
}  // namespace qn::client_assets
