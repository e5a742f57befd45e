// An update service at /updates for what lies in the world's own folder: updates/files/ holds files as the client names
// them, updates/program the program. A copy of the client that is to believe it needs the key in updates/key.txt.

#include <filesystem>

#include "engine/system/data.h"
#include "engine/system/signed_json.h"
#include "practice/routes.h"

namespace qn::practice {
namespace {

namespace fs = std::filesystem;

// Offers the files under updates/files and an optional program to clients, behind a signed list of
// their checksums. start() first loads or makes the signing secret, since both the list and the
// public key come from it. The list is made from the folder at each request, so what is published
// while the world runs shows up at the next one.
constexpr const char *kSecret = "updates/secret", *kProgram = "updates/program";
// kFiles is both the web path and the place in the folder, so the two change together. A file
// named like kProgramName would be hidden by the program.
const std::string kFiles = "/updates/files", kProgramName = "/new-program";
constexpr std::size_t kSecretBytes = 32;

class Updates : public Routes {
  void start() override {
    readSecret();
    serve("/updates", [this](const Request&) { return Reply{signJson(jsonEncode(describe()), secret_)}; });
    serve(kFiles + "/*", [this](const Request& request) {
      const auto path = cleanPath(request.path.substr(kFiles.size()));
      const auto content = !path ? std::nullopt : folder().read(*path == kProgramName ? kProgram : kFiles + *path);
      return content ? Reply{*content, "application/octet-stream"} : WebServer::notFound();
    });
    offer("updateKey", [this] { return publicKeyOf(secret_); });
    // The path needs its leading slash, as it is joined directly to kFiles.
    offer("publishFile",
          [this](const std::string& path, const std::string& content) { folder().write(kFiles + path, content); });
    offer("publishProgram", [this](const std::string& content) { folder().write(kProgram, content); });
  }

  const DiskFolder& folder() const { return server().folder(); }

  void readSecret() {
    secret_ = folder().read(kSecret).value_or("");
    // A secret of any other length is replaced, and copies that know the old key need the new one.
    if (secret_.size() == kSecretBytes) return;
    secret_ = randomBytes(kSecretBytes);
    // Without a folder the secret lives in memory only, and the next run makes another.
    if (folder().place().empty() || !folder().makeFolder("updates")) return;
    std::error_code ignored;
    // Closes the folder to others before the secret is written into it.
    fs::permissions(folder().placeOf("updates"), fs::perms::owner_all, ignored);
    folder().write(kSecret, secret_, Durability::Unsynced);
    folder().write("updates/key.txt", publicKeyOf(secret_) + "\n", Durability::Unsynced);
  }

  Record describe() const {
    Record files;
    const std::string top = folder().placeOf(kFiles);
    std::error_code none;
    // With the error code, a missing folder gives an empty list instead of an exception.
    for (const auto& file : fs::recursive_directory_iterator(top, none))
      if (const auto content = readWhole(file.path()))
        files.append(fromUtf8(file.path().string().substr(top.size())), sha256(*content));
    Record reply{{"url", address() + kFiles}, {"files", std::move(files)}};
    if (const auto program = folder().read(kProgram))
      reply.set("binary", Record{{"file", kProgramName}, {"checksum", sha256(*program)}});
    return reply;
  }

  std::string secret_;
};

}  // namespace

ROUTES(updates, Updates)

}  // namespace qn::practice
