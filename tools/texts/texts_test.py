import unittest

import sources
import texts


class Texts(unittest.TestCase):
    def test_finds_what_goes_through_tr(self):
        for path, code, expected in [
            ("a.cpp", 'say(tr("Two "\n  "lines\\n%s", "a value"), name.substr("no"));', ["Two lines\n%s"]),
            ("a.cpp", 'tr(id == "on" || has("x") ? "Hide" : "Show"); tr(name);', ["Hide", "Show"]),
            ("a.cpp", '// tr("comment")\nf(\'"\', 1\'000, "http://x", R"(tr("raw"))", N_("Table"));', ["Table"]),
            ("a.qnui", "Label\n  !text: tr('It\\'s') .. tr(\"a, (b\" .. ' c')\n  caption: Level: %s\n",
             ["Level: %s", "It's", "a, (b c"]),
            ("a.html", """<p *title="tr('A &amp; B')">Don't {{tr(self.on and "On" or "Off")}}</p>""",
             ["A & B", "On", "Off"]),
        ]:
            self.assertEqual([text for _, text in sources.texts_in(path, code)], expected, code)

    def test_tells_what_is_wrong_with_a_language(self):
        needed = dict.fromkeys(["%s has %d%%", "%s of %d", "Yes", "No"], "a.cpp")
        rows = texts.rows_in('["%s has %d%%"] = "%s: %d",\n["%s of %d"] = "%d von %s",\n["Yes"] = false,\n'
                             '["No"] = "Nein",\n["Old"] = "Alt",\n')
        self.assertEqual(list(texts.faults("de", rows, needed)),
                         ['missing: "Yes" (a.cpp)', 'other placeholders: "%s of %d" = "%d von %s"', 'unused: "Old"'])


unittest.main()
