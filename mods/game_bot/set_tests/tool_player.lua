-- For played tests of the larger set's tools: a character on an open field, with his backpack open and the set running.

local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()

return function(character)
  local world = drive.world()
  local me = {sets = sets, timesSaid = sets.timesSaid}

  -- A square by its distance from where he begins.
  function me.at(x, y) return {x = 1100 + x, y = 1112 + y, z = 7} end

  function me.load()
    me.run = sets.open("Ulvane_4.8")
    me.storage = me.run("return storage")
    modules.game_bot.botWindow:setHeight(330)
  end

  -- Clicks what has this text in a tab, or in the panel of that id there.
  function me.press(tab, text, panelId)
    drive.clickText(tab, sets.part("botTabs"))
    local page = me.run("return getTab('" .. tab .. "')")
    for _, widget in ipairs((panelId and page:childById(panelId) or page):descendants()) do
      if widget:getText() == text then
        local row = widget
        while row:getParent() ~= page do row = row:getParent() end
        page:ensureChildVisible(row)
        drive.pause()
        return drive.click(widget)
      end
    end
    error("no " .. text .. " in " .. tab, 2)
  end

  -- Opens a tool's window. Gives a table of its widgets by their ids, and the window.
  function me.setUp(tab, panelId, windowId)
    me.press(tab, "Setup", panelId)
    local window = rootWidget:childById(windowId)
    assert(window:isVisible())
    return setmetatable({}, {__index = function(_, id) return assert(window:descendantById(id), id) end}), window
  end

  function me.type(edit, text)
    drive.click(edit)
    if edit:getText() ~= "" then drive.press("Ctrl+A") end
    drive.write(text)
  end

  function me.await(test, ms)
    if not drive.waitFor(test, ms or 10000) then error("waited in vain", 2) end
  end

  function me.awaitWords(words)
    local before = me.timesSaid(words)
    if not drive.waitFor(function() return me.timesSaid(words) > before end, 10000) then error(words .. " is not said", 2) end
  end

  -- One that stays where it is and does nothing.
  function me.addMonster(race, x, y)
    local id = world:addMonster(race, me.at(x, y))
    drive.pause()
    return g_world.getCreature(id)
  end

  world:keepPeace()
  me.player = drive.enterGame(character)
  world:moveTo(character, me.at(0, 0))
  drive.pause(100)
  g_session.openContainer(me.player:getInventoryItem(InventorySlotBack))
  me.load()
  -- Only what a test sets up heals him.
  me.run("HealBot.setOff() for _, list in ipairs({'spellTable', 'itemTable'}) do HealBotConfig.healbot[1][list] = {} end")
  me.run("HealBot.setActiveProfile(1)")
  return me
end
