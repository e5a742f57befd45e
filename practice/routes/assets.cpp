// The game data of a version that set-up does not install, in every form that the client's installer knows: behind an
// index of versions, and as the release of a repository. data/newest.qnml has the addresses.

#include <filesystem>

#include "engine/system/archives.h"
#include "engine/system/data.h"
#include "practice/routes.h"

namespace qn::practice {
namespace {

// Publishes one set of game data as single files and as one archive, and describes it in an index
// and in repository listings. Nothing is built at the start: the first call of pages(), by a
// request or a test's operation, fills a map from URL path to content, and later calls give the
// same map. The order of filling matters, since the manifest holds the hashes of the files, and
// the lists hold those of the manifest and the archive.
constexpr const char* kSameData = "data/things/1525/";  // both versions read the same files
const std::string kVersion = "1520", kTag = "v15.20";
// Built from kTag when the program starts, in the order of definition, so it has to stay below it.
const std::string kApi = "/assets/api/repos/practice/data", kRaw = "/assets/raw/practice/data/" + kTag + "/";
const std::string kArchive = "/assets/releases/client-15.20.zip";

class Assets : public Routes {
  void start() override {
    serve("/assets/*", [this](const Request& request) {
      const auto found = pages().find(request.path.substr(0, request.path.find('?')));
      return found == pages().end() ? WebServer::notFound() : Reply{found->second, "application/octet-stream"};
    });
    // Goes through pages(), not pages_: a page put into the empty map would make it look filled,
    // and the rest would not be built. Hashes published before are not renewed.
    offer("setAssetPage", [this](const std::string& path, const std::string& content) { pages()[path] = content; });
    offer("setAssetArchive",
          [this](const std::string& path, const ArchiveEntries& files) { pages()[path] = packZip(files); });
  }

  /// By their paths. Packing takes a moment, so it waits until somebody asks.
  std::map<std::string, std::string>& pages() {
    if (!pages_.empty()) return pages_;
    ArchiveEntries files = gameFiles();
    // Taken before the checksum and about.txt join the files, so the manifest lists neither.
    const std::string manifest = publishOneByOne(files);
    pages_[kRaw + "assets.json"] = manifest;
    pages_[kRaw + "assets.json.sha256"] = files["assets.json.sha256"] = sha256(manifest) + "\n";
    files["bin/about.txt"] = "The data of the practice world, version 15.20.\n";
    pages_[kArchive] = packZip(files);
    pages_[kRaw + "guides/town.zip"] = packZip({{"town.txt", "Every way in this town leads to its temple.\n"}});
    // Comes last, because it hashes the manifest and the archive out of pages_.
    publishLists();
    return pages_;
  }

  ArchiveEntries gameFiles() const {
    const DiskFolder& made = server().made();
    ArchiveEntries files{{"sounds/1.wav", made.read("data/sounds/1.wav").value_or("")}};
    for (const auto& file : std::filesystem::directory_iterator(made.placeOf(kSameData)))
      if (const std::string name = file.path().filename(); name != "assets.json.sha256")
        files["assets/" + name] = made.read(kSameData + name).value_or("");
    return files;
  }

  /// Each as it is and packed; gives their manifest.
  std::string publishOneByOne(const ArchiveEntries& files) {
    List entries;
    for (const auto& [path, content] : files) {
      const bool isZipped = path.ends_with(".json");
      const std::string url = path + (isZipped ? ".zip" : ".lzma");
      pages_[kRaw + path] = content;
      // The entry in the zip loses its first folder: "assets/a.json" is packed as "a.json".
      // Without a slash, npos + 1 is 0 and the whole path stays.
      pages_[kRaw + url] = isZipped ? packZip({{path.substr(path.find('/') + 1), content}}) : packLzma(content);
      entries.push_back(Record{{"localfile", path},
                               {"url", url},
                               {"packedhash", sha256(pages_[kRaw + url])},
                               {"unpackedhash", sha256(content)}});
    }
    return jsonEncode(Record{{"files", std::move(entries)}});
  }

  void publishLists() {
    const Record source{{"tag", kTag},
                        {"manifestUrl", address() + kRaw + "assets.json"},
                        {"manifestSha256", sha256(pages_[kRaw + "assets.json"])},
                        {"archive", Record{{"url", address() + kArchive}, {"sha256", sha256(pages_[kArchive])}}}};
    pages_["/assets/index.json"] = jsonEncode(Record{{"versions", Record{{kVersion, source}}}});

    const Value archive = Record{{"name", "client-15.20.zip"}, {"browser_download_url", address() + kArchive}};
    const Value release = Record{{"tag_name", kTag}, {"name", "Client 15.20"}, {"assets", List{archive}}};
    pages_[kApi + "/releases"] = jsonEncode(List{release});
    const Value guide = Record{{"path", "guides/town.zip"}, {"type", "blob"}};
    // The tree names only the guide, by the path that follows kRaw in its own page's address.
    pages_[kApi + "/git/trees/" + kTag] = jsonEncode(Record{{"tree", List{guide}}});
  }

  std::map<std::string, std::string> pages_;
};

}  // namespace

ROUTES(assets, Assets)

}  // namespace qn::practice
