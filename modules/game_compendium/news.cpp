/*
 * Reads news documents, picks the newest, and gives the categories that need buttons. A server's
 * answer goes through documentIn, and saveCache writes such a document to the file that localNews
 * later compares with the module's own. News::of turns either file into headers with their entries
 * beneath, from which categoriesOf collects its list. Text that cannot be decoded or encoded ends
 * in a log line and an empty result, since the exceptions are caught here.
 */
#include "modules/game_compendium/news.h"

#include <map>
#include <set>

#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "engine/system/http.h"
#include "modules/gamelib/capitals.h"

namespace qn::game_compendium {
namespace {

constexpr const char *kModuleFile = "/game_compendium/compendium.json", *kCacheFile = "/compendium_cache.json";
// Compared with the encoded text that would be written, not with the length of the server's
// answer.
constexpr std::size_t kLargestCache = 10 * 1024 * 1024;

constexpr const char* kDefaultIcon = "icon-news-other";
constexpr struct {
  const char *id, *text, *icon;
} kKnown[] = {{"MAJOR UPDATES", N_("Major Updates"), "icon-news-major-updates"},
              {"PLAYER GUIDE", N_("Player Guide"), "icon-news-player-guide"},
              {"CLIENT FEATURES", N_("Client Features"), "icon-news-client-features"},
              {"USEFUL INFO", N_("Useful Info"), "icon-news-useful-info"},
              {"SUPPORT", N_("Support (help)"), "icon-news-support"}};

// Takes a number or a text that holds one. Anything else counts as 0, so a document without a date
// loses to any with a positive one.
std::int64_t timeOf(const Value& value) {
  return value.isNumber() ? value.whole() : roundToWhole(toNumber(value.text()).value_or(0));
}

// Type and category are put in capitals because later comparisons are exact: "Support" has to meet
// the known id "SUPPORT". Headline and message keep their case.
Entry entryOf(const Record& record) {
  return {record.get("id"), toUpper(record.get("type").text()), record.get("headline").text(),
          record.get("message").text(), toUpper(record.get("category").text())};
}

// A file that is not there gives none without a word in the log; one that is there but unusable is
// logged.
std::optional<News> readFile(const char* path) {
  const auto text = Files::the().read(path);
  if (!text) return {};
  try {
    auto news = News::of(jsonDecode(*text));
    if (!news) warning("[Compendium] Ignoring '{}': missing gamenews", path);
    return news;
  } catch (const std::exception& failure) {
    error("[Compendium] Unable to read '{}': {}", path, failure.what());
    return {};
  }
}

}  // namespace

std::optional<News> News::of(const Value& document) {
  const Record& fields = document.record();
  if (!fields.get("gamenews").isList()) return {};
  News news{std::max(timeOf(fields.get("lastupdatetimestamp")), timeOf(fields.get("maxeditdate")))};

  // Holds places and not pointers, because the vector may move its entries as it grows. When two
  // headers share an id, the later one gets the entries.
  std::map<std::string, std::size_t> headers;  // by id
  for (const Value& record : fields.get("gamenews").list()) {
    Entry entry = entryOf(record.record());
    if (entry.type != "GROUP HEADER" || entry.id.isNone() || entry.id.isNull()) continue;
    headers[entry.id.asText()] = news.entries.size();
    news.entries.push_back(std::move(entry));
  }
  // A second pass, since an entry may stand before its header in the document.
  for (const Value& record : fields.get("gamenews").list()) {
    Entry entry = entryOf(record.record());
    if (entry.type != "REGULAR" && entry.type != "RETURNER") continue;
    const Value& headerId = record.record().get("groupheaderid");
    const auto header = headerId.isNone() ? headers.end() : headers.find(headerId.asText());
    if (header == headers.end()) {
      news.entries.push_back(std::move(entry));
      continue;
    }
    Entry& parent = news.entries[header->second];
    // An entry without a category takes its header's, so that it can be found under the same
    // button.
    if (entry.category.empty()) entry.category = parent.category;
    parent.entries.push_back(std::move(entry));
  }
  return news;
}

std::optional<News> localNews() {
  std::optional<News> own = readFile(kModuleFile), cached = readFile(kCacheFile);
  // A missing cache is no reason to warn; only one that exists and gave no news is removed.
  if (!cached && Files::the().exists(kCacheFile)) {
    warning("{} holds no news, and is made anew", kCacheFile);
    Files::the().removeFile(kCacheFile);
  }
  // At equal times the cache wins: with 100 in both it is taken, with 90 against 100 the module's
  // file is.
  return cached && (!own || cached->timestamp >= own->timestamp) ? cached : own;
}

void saveCache(const Value& document) {
  std::string text;
  try {
    text = jsonEncode(document, 2);
  } catch (const std::exception& failure) {
    return error("[Compendium] Unable to encode news data: {}", failure.what());
  }
  // Both early returns come before the write, so the former cache file stays as it was.
  if (text.size() > kLargestCache) return error("[Compendium] News data is too large, cache not saved");
  if (!Files::the().write(kCacheFile, text))
    error("[Compendium] Unable to save news cache: the file cannot be written");
}

Value documentIn(std::string_view reply) {
  const auto text = objectTextIn(reply);
  if (!text) {
    warning("[Compendium] News response does not contain JSON");
    return {};
  }
  Value document;
  try {
    document = jsonDecode(*text);
  } catch (const std::exception&) {
    // told below, like any other answer without news
  }
  // Stricter than News::of, which accepts an empty list. An answer with no entries is refused here
  // and so does not pass for news.
  if (!document.record().get("gamenews").list().empty()) return document;
  warning("[Compendium] News response has an invalid format");
  return {};
}

std::vector<Category> categoriesOf(const News& news) {
  std::set<std::string> present;
  for (const Entry& entry : news.entries) {
    present.insert(entry.category);
    for (const Entry& inside : entry.entries) present.insert(inside.category);
  }
  present.erase("");
  present.erase(kHelpCategory);
  std::vector<Category> categories;
  // Erasing tells whether the category occurs and also takes it out, so that what remains for the
  // next loop are the unknown ones, in the set's alphabetical order.
  for (const auto& [id, text, icon] : kKnown)
    if (present.erase(id)) categories.push_back({id, tr(text), icon});
  for (const std::string& id : present) categories.push_back({id, capitalizeRuns(toLower(id)), kDefaultIcon});
  return categories;
}

}  // namespace qn::game_compendium
