-- The kinds of waypoints, the rows of the list, and the simple kinds. Those that name a position are in positions.lua.
--
-- An action is a function(value, retries, prev) that answers true (done), false (failed) or "retry" (call me again).
-- `retries` counts its own "retry" answers in a row, `prev` is the answer of the waypoint before it.

local DARKEST_TEXT = 100  -- of 255; darker colours cannot be read in the list
local NAMED_COLORS = {red = "#FF0000", green = "#00A000", blue = "#0000FF"}

CaveBot.Actions = {}

-- How problems are told, and the word with which some of the texts begin.
CaveBot.report, CaveBot.reportWord = error, "Error"
CaveBot.ROW_IS_GONE = "The waypoint is no longer in its route."

function CaveBot.positionText(position) return position.x .. "," .. position.y .. "," .. position.z end

-- The registry

function CaveBot.registerAction(action, color, callback)
  action = action:lower()
  if CaveBot.Actions[action] then return CaveBot.report("Duplicated acction: " .. action) end
  CaveBot.Actions[action] = {color = color, callback = callback}
end

local shownColors = {}

-- The colour of a kind's rows and button: its own, made lighter where it would vanish on the dark ground.
function CaveBot.colorOf(action)
  local kind = CaveBot.Actions[action]
  local color = kind and kind.color or "white"
  if shownColors[color] then return shownColors[color] end
  local r, g, b = (NAMED_COLORS[color] or color):match("^#(%x%x)(%x%x)(%x%x)$")
  if not r then return color end
  r, g, b = tonumber(r, 16), tonumber(g, 16), tonumber(b, 16)
  local function lighter(part) return math.floor(part + (255 - part) * 0.45) end
  local isDark = 0.3 * r + 0.59 * g + 0.11 * b < DARKEST_TEXT
  shownColors[color] = isDark and string.format("#%02X%02X%02X", lighter(r), lighter(g), lighter(b)) or color
  return shownColors[color]
end

local function fillRow(row, action, value)
  value = tostring(value)
  row.action, row.value = action, value
  row.opensOnly = action == "use" and value:find("door", 1, true) ~= nil  -- it leaves an open door alone
  row:setText(action .. ":" .. value:match("^[^\n]*"))
  row:setColor(CaveBot.colorOf(action))
  return row
end

local function openEditDialog(row)
  -- Deferred until the click has moved the focus, so that the dialog keeps it.
  schedule(20, function()
    if not CaveBot.Editor or row:isDestroyed() then return end
    local route, place = CaveBot.routeInList(), CaveBot.actionList:childPosition(row)
    local oldAction, oldValue = row.action, row.value
    CaveBot.Editor.edit(oldAction, oldValue, function(action, value)
      if CaveBot.routeInList() ~= route then
        return CaveBot.changeOtherRoute(route, function(records)
          local record = records[place]
          if not record or record[1] ~= oldAction or record[2] ~= oldValue then return false end
          records[place] = {action, value}
          return true
        end)
      end
      if row:isDestroyed() then row = CaveBot.actionList:childAt(place) end  -- it was built anew
      if not row or row.action ~= oldAction or row.value ~= oldValue then return info(CaveBot.ROW_IS_GONE) end
      CaveBot.editAction(row, action, value)
      CaveBot.save()
    end)
  end)
end

local function isInSight(row)
  local place, around = row:getRect(), CaveBot.actionList:getRect()
  return place.y + place.height > around.y and place.y < around.y + around.height
end

-- The action may be a script's that runs later: the walker tells when there is none at the row's turn.
function CaveBot.addAction(action, value, focus)
  local row = fillRow(UI.createWidget("CaveBotAction", CaveBot.actionList), action:lower(), value or "")
  -- The press sends the walker there. When the button comes up, the list may have followed him on.
  row.onMousePress, row.onDoubleClick = CaveBot.Editor and CaveBot.Editor.choose, openEditDialog
  if focus then CaveBot.focusRow(row) end
  return row
end

local leftAt = 0  -- where the list stood when it last followed him

-- The list follows the walker, unless the player has turned it elsewhere.
function CaveBot.focusRow(row)
  local before, bar = CaveBot.actionList:getFocusedChild(), CaveBot.actionList:getParent().listScrollbar
  local follows = not before or isInSight(before) or bar:getValue() == leftAt
  CaveBot.actionList:focusChild(row)
  if not row or not follows then return end
  CaveBot.actionList:ensureChildVisible(row)
  leftAt = bar:getValue()
end

function CaveBot.editAction(row, action, value)
  action = action:lower()
  if not CaveBot.Actions[action] then return CaveBot.report("Invalid cavebot action: " .. action) end
  if not row.action or not row.value then
    return CaveBot.report("Invalid cavebot action widget, has missing action or value")
  end
  return fillRow(row, action, value or "")
end

-- Labels, pauses and words

CaveBot.registerAction("label", "yellow", function() return true end)

CaveBot.registerAction("gotolabel", "#FFFF55", function(value) return CaveBot.gotoLabel(value) end)

CaveBot.registerAction("delay", "#AAAAAA", function(value, retries)
  if retries > 0 then return true end
  CaveBot.delay(tonumber(value))
  return "retry"
end)

CaveBot.registerAction("say", "#FF55FF", function(value)
  -- In a macro, `say` holds back what it repeats, and an NPC may want two answers.
  CaveBot.schedule(0, function() say(value) end)
  return true
end)

-- Functions

-- The code that is put before a function waypoint's text. It is one line, so that errors have the right line numbers.
local function functionPrefix(retries, prev)
  local statements = {
    "local retries, prev = " .. retries .. ", " .. tostring(prev),
    "local delay, gotoLabel = CaveBot.delay, CaveBot.gotoLabel",
    "local function macro() CaveBot.report('Macros inside cavebot functions are not allowed') end",
  }
  for name in pairs(CaveBot.Extensions) do
    if name:match("^[%a_][%w_]*$") then
      table.insert(statements, "local " .. name .. " = CaveBot.Extensions." .. name)
    end
  end
  return table.concat(statements, "; ") .. "; "
end

CaveBot.registerAction("function", "red", function(value, retries, prev)
  local works, result = pcall(function() return load(functionPrefix(retries, prev) .. value)() end)
  if works then return result end
  CaveBot.report(CaveBot.reportWord .. " in cavebot function:\n" .. tostring(result))
  return false
end)
