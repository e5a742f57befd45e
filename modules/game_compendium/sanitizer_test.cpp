/*
 * Compares the whole output of sanitizeHtml with the expected text, first without a list for links
 * and then with one. A change in blanks, quotes or the case of names therefore fails here too.
 */
#include "modules/game_compendium/sanitizer.h"

#include <gtest/gtest.h>

namespace qn::game_compendium {
namespace {

TEST(CompendiumSanitizer, LeavesOnlyLooks) {
  const std::pair<const char*, const char*> cases[] = {
      {"<P onclick='x()' Style=color:red *text=\"y\">a</P>", "<P Style=\"color:red\">a</P>"},
      {"<td title='say \"hi\"' border>", "<td title=\"say &quot;hi&quot;\" border>"},
      {"a<br/ >b", "a<br />b"},
      {"a<!-- <script>x</script> -->b<STYLE>p{}</style >c", "abc"},
      {"<img src=\"a.png\"><img alt=\"src=http://a\" src=/b><img SRC='HTTPS://a/b'>", "<img SRC=\"HTTPS://a/b\">"},
      {"<ul><li>a<li class=x>b</ul><ol><li>c<li>d</ol><ol><li>e",
       "<ul><li>- a<li>- b</ul><ol><li>1. c<li>2. d</ol><ol><li>- e"},
      {"&#123;&#x7B;a&#125;&#12a;", "{ { a} &#12a;"},
      {"{{{a}}}", "{ { {a} } }"},
      {"1 < 2 <!-- <p", "1 < 2 <!-- <p"},
  };
  for (const auto& [html, clean] : cases) EXPECT_EQ(sanitizeHtml(html, nullptr), clean) << html;
}

TEST(CompendiumSanitizer, NumbersWebLinksAndDropsOthers) {
  std::vector<std::string> links;
  EXPECT_EQ(sanitizeHtml("<a href=' http://a/?b&amp;c '><a href=javascript:x><a href='http://a b'><a href=https://>"
                         "<a title=t href=HTTPS://D href=http://e>",
                         &links),
            "<a onclick=\"self:openContentLink(1)\"><a><a><a /><a title=\"t\" onclick=\"self:openContentLink(2)\">");
  EXPECT_EQ(links, (std::vector<std::string>{"http://a/?b&c", "HTTPS://D"}));
}

}  // namespace
}  // namespace qn::game_compendium
