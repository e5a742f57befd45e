-- Tam asks for a vocation, looks at the cards, changes his mind and becomes a monk.
drive.atVersions(1525)
local player = drive.enterGame("Tam")
local tutorial = modules.game_tutorial.TutorialController

drive.send("onTutorialHint", {hint = 7})
assert(not drive.find("tutorialWindow"), "only the choice of a vocation has a window")

local function askForVocation()
  for _, words in ipairs{"hi", "vocation"} do
    g_session.talk(words)
    drive.pause(300)
  end
end
drive.world():moveTo("Tam", {x = 1100, y = 1080, z = 7})  -- the priest never strolls out of earshot
askForVocation()
assert(drive.waitFor("tutorialWindow"))
local cards = tutorial.vocationWidgets
drive.shot("tutorial.png")
assert(not drive.layoutFaults(drive.find("tutorialWindow"))[1], drive.layoutFaults(drive.find("tutorialWindow"))[1])

-- The details slide up under the mouse, stay there over the card's parts, and turn round halfway.
local function top(id) return cards[id].details:getMarginTop() end
drive.move(cards.knight.card)
drive.pause(200)
assert(top("knight") > 0 and top("knight") < 227 and cards.knight.highlight:isVisible())
for _, id in ipairs{"sorcerer", "druid", "paladin", "monk"} do
  drive.move(cards[id].card)
  drive.pause(700)
  drive.move(cards[id].selectButton)
  drive.pause(100)
  for other, card in pairs(cards) do
    assert(top(other) == (other == id and 0 or 227) and card.highlight:isVisible() == (other == id), other)
  end
end
drive.move(tutorial:findWidgets(".spell")[10])
drive.pause(100)
drive.move({x = 5, y = 5})
drive.pause(700)
assert(top("monk") == 227, "the mouse may leave a card from any of its parts")

drive.doubleClick(cards.sorcerer.selectButton)
assert(#drive.requests("changeTutorialVocation") == 0, "a double click only chooses")
assert(cards.sorcerer.confirmButton:isVisible() and tutorial.selectedVocation.id == "sorcerer")
drive.click(cards.monk.selectButton)
assert(not cards.sorcerer.confirmButton:isVisible() and not cards.sorcerer.selectButton:isChecked())
drive.expectLog("unknown vocation: bard")
tutorial:selectVocation("bard")
drive.pause(700)
drive.shot("tutorial-chosen.png")
assert(#drive.requests("changeTutorialVocation") == 0)

-- The server does not ask again after a change of language.
for _, language in ipairs{"de", "en"} do
  modules.client_locales.selectFirstLocale(language)
  drive.pause(700)
end
tutorial = modules.game_tutorial.TutorialController
drive.click(tutorial.vocationWidgets.monk.confirmButton)
assert(not drive.find("tutorialWindow") and drive.requests("changeTutorialVocation")[1].vocation == 5)
drive.pause(600)
assert(player:getVocation() == 5 and Keybind.currentPreset == "Monk")
assert(drive.find("monkArc").filled:isVisible() and not drive.find("healthArc").filled:isVisible())
assert(drive.find("1.3"):getTooltip():find("Quick Jab"), drive.find("1.3"):getTooltip())

-- The choice is kept, and taken only once. A window that is open ends with the game.
askForVocation()
assert(not drive.find("tutorialWindow"))
drive.send("onTutorialHint", {hint = 2})
tutorial:selectVocation("knight")
drive.logOut()
assert(not drive.find("tutorialWindow") and not tutorial.selectedVocation)
assert(drive.enterGame("Tam"):getVocation() == 5)
