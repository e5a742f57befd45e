-- A player in a hurry runs, heals, talks, throws things away and buys, all at once, while questions, letters and other
-- windows open by themselves. Whatever the order, what he does has the effect that he means, and nothing else happens.
--
--     harvoqn-drive tests/drive/hasty_player.lua SEED          all rounds of a seed
--     harvoqn-drive tests/drive/hasty_player.lua SEED ROUND    one round alone
--     tools/seeds tests/drive/hasty_player.lua 120             that many seeds
--
-- Odd seeds play at version 860, even ones at 1525. Unlike random_player.lua, he means something by all that he does.

local seed, onlyRound = drive.option(1, 1), drive.option(2)
local ROUNDS = 80
local world, trade = drive.world(seed % 2 == 0 and 1525 or 860), modules.game_npctrade
local STREET, SMITHY = {x = 1100, y = 1096, z = 7}, {x = 1120, y = 1088, z = 7}
local BACKPACK, POTION, APPLE, AXE = 2854, 266, 3585, 3290
local STACKS = {1, 2, 3, 4, 5}  -- of apples in his bag: the counts tell them apart

local player, began, meant, told  -- in this round: what he means to do, and a line for all that has happened

local random = math.random
local function pick(list) return list[random(#list)] end
local function now() return g_clock.freshMillis() end
local function tell(...) told[#told + 1] = ("%6d ms  "):format(now() - began) .. string.format(...) end

-- What happens while he does something else: he lets go of a key, or a window opens.
local agenda
local function later(ms, happen)
  agenda[#agenda + 1] = {at = now() + ms, happen = happen}
  table.sort(agenda, function(a, b) return a.at < b.at end)
end
local function wait(ms)
  local till = now() + ms
  while agenda[1] and agenda[1].at < till do
    local next = table.remove(agenda, 1)
    if next.at > now() then drive.pause(next.at - now()) end
    next.happen()
  end
  if now() < till then drive.pause(till - now()) end
end

-- His hands. The left one soon holds a key, and the right one goes on meanwhile.

local held
local function hold(key, ms)
  later(random(1000), function()
    if held[key] then return end
    tell("holds %s for %d ms", key, ms)
    held[key] = true
    drive.hold(key, true)
    later(ms, function()
      drive.hold(key, false)
      held[key] = nil
    end)
  end)
end
local function tap(key)
  tell("taps %s", key)
  drive.hold(key, true)
  wait(30 + random(60))
  drive.hold(key, false)
end
-- What has come under his hand since he looked gets the click.
local function click(what)
  local point = drive.pointOf(what)
  wait(random(250))
  drive.holdMouse(point, true)
  wait(random(120))
  drive.holdMouse(point, false)
end

-- What he does

local function run() hold(pick({"Left", "Right", "Up", "Down"}), random(2500)) end
local function heal() hold("F1", random(2500)) end
local function drink() hold("F6", 50) end

local function letter() return drive.find("textWindow") end

local function answer()
  if letter() then
    tell("closes the letter")
    click(letter().okButton)
  end
  if not drive.find("modalDialog") then return end
  drive.waitFor("modalDialog")
  drive.look()
  tell("answers no")
  meant.answers = meant.answers + 1
  click(drive.findText("No", "modalDialog"))
end

-- False when a letter has come just before, and he sees his words in it.
local function write(line)
  for character in line:gmatch(".") do
    wait(30 + random(80))
    drive.write(character)
    if letter() and letter().text:getText() ~= "" then return false end
  end
  return true
end
local function say()
  if letter() then return answer() end
  local line = pick({"wait", "yes", "coming", "behind", "thanks"})
  tell("says %s", line)
  if meant.chatOff then tap("Enter") end
  if write(line) then
    tap("Enter")
    table.insert(meant.lines, line)
  else
    answer()
  end
  if meant.chatOff and modules.game_console.isChatEnabled() then tap("Escape") end
end

local function apples()
  return table.collect(drive.find("container0").contentsPanel:getChildren(), function(_, slot)
    return slot:getItemId() == APPLE and slot or nil
  end)
end
local function throw()
  if #apples() == 0 then return end
  local slot = pick(apples())
  local count = slot:getItem():getCount()
  tell("throws %d apples away", count)
  meant.thrown[count] = true
  drive.drag(slot, player:getPosition())
end

local function buy()
  if not trade.isTrading() then return end
  local window, isOld = drive.find("npcWindow"), drive.version == 860
  tell("buys an axe")
  meant.bought = meant.bought + 1
  click(drive.findText(isOld and "axe\n41.00 oz\n20 gold" or "axe", window))
  if trade.isTrading() then click(window:descendantById(isOld and "tradeButton" or "toggleButton")) end
end

local ACTS = {run, run, heal, drink, drink, drink, say, say, say, throw, throw, throw, buy, buy, answer}

-- What comes by itself

local EVENTS = {
  {"a question comes", function()
    world:send("onModalDialog", {id = 1, title = "Question", message = "Do you give 50,000 gold for this?", choices = {},
                                 buttons = {{id = 1, text = "Yes"}, {id = 2, text = "No"}}, enterButton = 1, escapeButton = 2})
  end},
  -- The guest list of a house, another one in each round: what he has written there comes back.
  {"a letter comes", function() world:send("onGameEditList", {id = 1, doorId = meant.round, text = ""}) end},
  {"an offer comes", function() world:send("onGameCounterTrade", {name = "Mira", items = {}}) end},
  {"a chat tab opens", function() world:send("onOpenPrivateChannel", {name = "Mira"}) end},
  {"a ware is sold out", function()
    if not trade.isTrading() then return end
    local rows = table.collect(trade.getBuyItems(), function(_, ware)
      return {item = {id = ware.ptr:getId()}, name = ware.name, weight = ware.weight * 100, buyPrice = ware.price}
    end)
    table.remove(rows)
    world:send("onOpenNpcTrade", {rows = rows})
  end},
}

-- What is wrong after a round

local function any(list, isSo)
  for _, each in ipairs(list) do
    if isSo(each) then return true end
  end
  return false
end

local FAULTS = {
  {"a line is lost, or something is said unmeant", function()
    local said = table.collect(drive.requests("talkInChannel"), function(_, line) return line.text end)
    return not table.equal(said, meant.lines)
  end},
  {"something is answered unmeant", function()
    local answers = drive.requests("answerModalDialog")
    return #answers > meant.answers or any(answers, function(given) return given.button ~= 2 end)
  end},
  {"something is bought unmeant", function()
    local deals = drive.requests("buyFromNpc")
    return #deals > meant.bought or any(deals, function(deal) return deal.item.id ~= AXE or deal.amount ~= 1 end)
  end},
  {"something is thrown away unmeant", function()
    local kept = {}
    for _, slot in ipairs(apples()) do kept[slot:getItem():getCount()] = true end
    return any(STACKS, function(count) return not kept[count] and not meant.thrown[count] end)
  end},
  {"a key hangs", function()
    local before = #world:requestNames()
    drive.pause(2000)
    return any({unpack(world:requestNames(), before + 1)}, function(name) return not name:find("^ping") end)
  end},
}

-- The rounds. Each is a game of its own, so that it goes the same way when it is played alone.

local function begin(round)
  math.randomseed(seed * 1000 + round)
  agenda, held, told = {}, {}, {}
  meant = {round = round, lines = {}, thrown = {}, answers = 0, bought = 0, chatOff = random(2) == 1}
  world:setConditions({delay = pick({50, 300})})
  player = drive.enterGame("Rowan")
  world:keepPeace()
  world:setHealth("Rowan", 100)
  local contents = {{id = POTION}, {id = POTION}, {id = POTION}}
  for _, count in ipairs(STACKS) do table.insert(contents, {id = APPLE, count = count}) end
  world:give("Rowan", {id = BACKPACK, contents = contents}, InventorySlotBack)
  local isShopping = random(3) == 1
  world:moveTo("Rowan", isShopping and SMITHY or STREET)
  drive.pause(600)
  drive.click(drive.find("onPanel").backpack.item, "Ctrl")
  for _, word in ipairs(isShopping and {"hi", "trade"} or {}) do
    g_session.talk(word)
    drive.pause(600)
  end
  drive.clickText("Local Chat")
  if modules.game_console.isChatEnabled() == meant.chatOff then drive.click("toggleChat") end
  drive.pause(700)
  world:forgetRequests()
  began = now()
end

local faults = 0
g_window.resize({width = 1280, height = 900})
modules.client_options.setOption("moveStack", true)
for round = onlyRound or 1, onlyRound or ROUNDS do
  begin(round)
  for _ = 1, 2 + random(6) do
    local what, happen = unpack(pick(EVENTS))
    later(random(9000), function()
      tell(what)
      happen()
    end)
  end
  for _ = 1, 8 + random(8) do
    pick(ACTS)()
    wait(pick({20, 100, 300, 700}))
  end
  while #agenda > 0 do wait(500) end
  drive.pause(2000)
  for _, fault in ipairs(FAULTS) do
    local what, isSo = unpack(fault)
    if isSo() then
      faults = faults + 1
      print(("seed %d, round %d: %s\n%s"):format(seed, round, what, table.concat(told, "\n")))
    end
  end
  g_session.forceLogout()
  drive.pause(100)
end
drive.equal(faults, 0)
