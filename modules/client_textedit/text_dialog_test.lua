-- Scripts ask the player for texts.
local dialog = modules.client_textedit
local answer
local function take(text) answer = text end
drive.enterGame()

for _, case in ipairs({
  {{range = {3, 17}}, {["3"] = true, ["17"] = true, ["18"] = false, many = false}},
  {{validation = "^([3-9]|1[0-7])$"}, {["12"] = true, ["2"] = false, ["20"] = false}},
  {{validation = "a"}, {cat = true, banana = false}},
}) do
  for text, isValid in pairs(case[2]) do
    answer = nil
    local window = dialog.show(nil, case[1], take)
    drive.write(text)
    assert(window.buttons.ok:isEnabled() == isValid, text)
    drive.press("Enter")
    assert(answer == (isValid and text or nil) and window:isDestroyed() == isValid, text)
  end
end
dialog.show(5, {title = "Depot", description = "The number of a depot, from 3 to 17.", range = {3, 17}}, take)
drive.shot("text-dialog-line.png")

local window = dialog.show("", {title = "Targets", description = "One on each line.", multiline = true,
                                examples = {{"Rats", "rat"}, {"Wolves", "wolf"}}}, take)
drive.click(window.examples)
drive.choose("Rats")
drive.click(window.examples)
drive.choose("Wolves")
drive.press("Enter")
drive.write("bear")
drive.shot("text-dialog-lines.png")
assert(window.text:getText() == "wolf\nbear", window.text:getText())
drive.click(window.examples)
drive.choose("Rats")
assert(window.text:getText() == "wolf\nbear\nrat", window.text:getText())
drive.click(window.examples)
drive.choose("Examples")
drive.click(window.buttons.ok)
assert(answer == "wolf\nbear")

-- Several lines are not lost with their window, nor by one key.
window = dialog.show("rat", {multiline = true}, take)
drive.write("s")
dialog.hide()
window = dialog.show("rat", {multiline = true}, take)
drive.pause(200)
drive.press("Escape")
drive.clickText("Yes")
assert(window:isDestroyed() and answer == "rats", answer)

-- Two texts that begin alike are not mixed up: the first one waits with what was written in it.
local answers, windows = {}, {}
for place, written in ipairs({"s", " king"}) do
  windows[place] = dialog.show("rat", {multiline = true}, function(text) answers[place] = text end)
  drive.click(windows[place].text)  -- the second waits for the keys, as he writes in the first
  drive.write(written)
end
for place = 2, 1, -1 do drive.click(windows[place].buttons.ok) end
assert(answers[1] == "rats" and answers[2] == "rat king", table.concat(answers, "|"))

local label = g_widgets.createWidget("Label", rootWidget)
label:setText("a")
for _, isGone in ipairs({false, true}) do
  window = dialog.show(label)
  if isGone then label:destroy() end
  drive.write("b")
  drive.press("Enter")
  assert(window:isDestroyed() and (isGone or label:getText() == "b"), "the old text stays")
end

assert(select(2, pcall(dialog.show, true)):find("Invalid text type for client_textedit: boolean"))
answer, window = nil, dialog.show("kept", take)
drive.logOut()
drive.click(window.buttons.ok)
assert(answer == "kept")
