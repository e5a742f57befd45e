/*
 * Signs small replies with a fixed key and hands them to readUpdate, with the running test program
 * in the client's place. One test runs through replies that must be refused with a telling
 * message; the other checks which changed files ask for a restart and which for a reload only.
 */
#include "modules/updater/update.h"

#include <gmock/gmock.h>

#include "engine/system/signed_json.h"
#include "modules/module_test.h"

namespace qn::updater {
namespace {

struct UpdateReplyTest : ModuleTest {
  const std::string secret = std::string(32, 's');
  std::string signedWith(const std::string& members) const {
    // The members come without braces, as they are pasted in behind the url; signJson then covers
    // both.
    return signJson(R"({"url":"http://a/",)" + members + "}", secret);
  }
  Update read(const std::string& reply) const { return readUpdate(reply, publicKeyOf(secret), "/proc/self/exe"); }
};

TEST_F(UpdateReplyTest, IsRefusedWhole) {
  // The sixth case changes the address after signing, so its signature no longer fits; the third
  // needs none to have its own message shown.
  const std::pair<std::string, const char*> cases[] = {
      {"<html>", "JSON ERROR"},
      {"[]", "not table"},
      {R"({"error":"Closed today"})", "Closed today"},
      {signedWith(R"("files":[])"), "Invalid data from updater api: {"},
      {R"({"url":"http://a/","files":{}})", "not signed"},
      {replaceAll(signedWith(R"("files":{})"), "//a/", "//b/"), "not signed"},
      {signedWith(R"("files":{"/a":"1","/b/../../c":"2"})"), "outside"},
      {signedWith(R"("files":{},"binary":{"file":"../a","checksum":"1"})"), "outside"},
  };
  for (const auto& [reply, reason] : cases) {
    const auto attempt = [this, text = reply] { read(text); };
    EXPECT_THAT(attempt, testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr(reason))) << reply;
  }
}

TEST_F(UpdateReplyTest, AsksForARestartOnlyWhereAReloadWillNotDo) {
  EXPECT_TRUE(read(signedWith(R"("files":{"/modules/corelib/a.lua":"1"})")).needsRestart);
  EXPECT_TRUE(read(signedWith(R"("files":{"/data/distribution.qnml":"1"})")).needsRestart);
  const Update picture = read(signedWith(R"("files":{"/images/a.png":"1"},"binary":{"file":"/p","checksum":""})"));
  EXPECT_TRUE(picture.needsReload && !picture.needsRestart);
  EXPECT_EQ(picture.addressOf(picture.entries.at(0)), "http://a/images/a.png");
}

}  // namespace
}  // namespace qn::updater
