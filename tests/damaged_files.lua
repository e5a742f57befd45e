-- A game is played, and every file that it has left in the user's folder is then damaged, in one way after another. Each
-- time the client starts and plays. `tools/seeds tests/damaged_files.lua 30` tries further wrong values.

local seed = drive.option(1, 0)
drive.allowLog("")
drive.world(1525)

local savedThings = assert(loadstring(g_files.read("/tests/drive/saved_things.lua"), "@saved_things.lua"))()
local sets = assert(loadstring(g_files.read("/mods/game_bot/test_sets.lua")))()
local round = drive.restarted and drive.restarted.round or 0
local player = assert(loadstring(g_files.read("/tests/drive/random_player.lua")))(seed * 100 + round)
local random, pick = player.random, player.pick

local WHOLE = "/whole.kept"  -- all files as they were, by their paths
local GARBAGE = "\0\255{[\n \t: \1"

-- Wrong values in a sound syntax

local NUMBERS = {0, -1, 0.5, 7, 255, 65536, 2 ^ 31 - 1, 2 ^ 31, -2 ^ 31, 2 ^ 53, 1e300, -1e300}
local function wrongValue() return pick({pick(NUMBERS), pick(NUMBERS), true, false, "", "text", {}, {1, {}}, {a = 1}}) end

local function spoilTable(value, rarity)
  local keys = {}
  for key in pairs(value) do keys[#keys + 1] = key end
  table.sort(keys)
  for _, key in ipairs(keys) do
    if random(rarity) == 1 then
      value[key] = type(value[key]) == "number" and random(2) == 1 and pick(NUMBERS) or wrongValue()
    elseif type(value[key]) == "table" then
      spoilTable(value[key], rarity)
    end
  end
  return value
end

local function spoilLines(text, rarity)
  local lines, replacedIndent = {}, nil
  for line in text:gmatch("[^\n]+") do
    local indent, key = line:match("^( *)([^:]*)")
    if not replacedIndent or #indent <= replacedIndent then
      replacedIndent = random(rarity) == 1 and #indent or nil
      local wrong = pick({pick(NUMBERS), pick(NUMBERS), pick(NUMBERS) .. " " .. pick(NUMBERS), "true", "text", '""', "null",
                          "[]", "{}", "\n" .. indent .. "  1: text"})
      lines[#lines + 1] = replacedIndent and indent .. key .. ": " .. wrong or line
    end
  end
  return table.concat(lines, "\n") .. "\n"
end

local function spoilBytes(bytes)
  local at = random(#bytes)
  return bytes:sub(1, at - 1) .. "\255" .. bytes:sub(at + 1)
end

local function isCode(path) return path:find("%.lua$") or path:find("%.qnui$") end

local function spoil(rarity)
  return function(content, path)
    if path:find("%.json$") then return json.encode(spoilTable(json.decode(content), rarity)) end
    if path:find("%.qnml$") or path:find("%.cfg$") then return spoilLines(content, rarity) end
    return spoilBytes(content)
  end
end

-- The ways. Each gives a file's new content, or none for a folder in its place. Scripts stay whole where nothing else is
-- said: a set that does not load reads none of its other files.

local DAMAGES = seed == 0 and {
  {name = "garbage", isSetAside = true, make = function() return GARBAGE end},
  {name = "a folder in its place", isSetAside = true, make = function() end},
  {name = "cut short", withCode = true, make = function(content) return content:sub(1, #content / 2) end},
  {name = "empty", make = function() return "" end},
  {name = "of another shape", make = function() return '[1, "a", [{}]]' end},
  {name = "wrong values", make = spoil(4)},
  {name = "a file in place of its folder", blocksFolder = true},
} or {
  {name = "many wrong values", make = spoil(2)},
  {name = "wrong values", make = spoil(6)},
  {name = "few wrong values", make = spoil(20)},
}

local function damage(whole, way)
  for _, path in ipairs(drive.userFiles()) do
    local top = path:match("^/[^/]+")
    if path ~= WHOLE then g_files.removeFolder(top) g_files.removeFile(top) end
  end
  for _, file in ipairs(whole) do
    local path, content = file.path, base64.decode(file.content)
    g_files.removeFolder(path)
    if way.blocksFolder then
      local folder = path:match("^(/[^/]+)/")
      if folder then path, content = folder, "a file" end
    elseif way.withCode or not isCode(path) then
      content = way.make(content, path)
    end
    assert(content and g_files.write(path, content) or g_files.makeFolder(path))
  end
end

local function assertSetAside(whole)
  for _, file in ipairs(whole) do
    local path = file.path
    local folder, name = path:match("^(.*)/(.*)$")
    local isAside = table.concat(g_files.list(folder .. "/"), "\n"):find(name:gsub("%p", "%%%0") .. "%.%d+%.broken")
    -- The bot names its damaged file and waits until the player has mended it. What nobody reads stays, too. Downloads,
    -- the news and the bot's own note are made anew.
    local isMadeAnew = path:find("^/downloads/") or name == "compendium_cache.json" or name == "copied_files.txt"
    if not isMadeAnew and not (path:find("^/bot/") and isCode(path)) then
      assert(isAside or g_files.isFolder(path) or g_files.read(path) == GARBAGE, path .. " was overwritten")
    end
  end
end

-- Wrong values may well hide a button or move a key.
local function play(isStrict)
  local character = drive.enterGame("Aldric")
  drive.world():keepPeace()
  drive.pause(1500)
  if drive.findText("Error") then drive.press("Escape") end  -- he is told of the damage
  local start, direction = character:getPosition(), 0
  assert(drive.waitFor(function()
    direction = (direction + 1) % 4
    g_session.walk(direction)
    return character:getPosition().x ~= start.x or character:getPosition().y ~= start.y
  end), "the character does not walk")
  local function try(action, ...)
    local works, failure = pcall(action, ...)
    assert(works or not isStrict, failure)
    if not works then print(failure) end
  end
  for _, change in ipairs(savedThings.changes) do try(change, round) end
  for _, visit in ipairs(savedThings.visits) do try(visit, round) end
  for _, set in ipairs({"cavebot_1.3", "Ulvane_4.8"}) do
    try(sets.start, set)
    drive.pause(1000)
  end
  g_session.forceLogout()
  drive.pause(4000)
end

local way = DAMAGES[round]
print(way and "Every file: " .. way.name or "The files are made")
play(not way or way.isSetAside)

if round == 0 then
  local files = {}
  for i, path in ipairs(drive.userFiles()) do files[i] = {path = path, content = base64.encode(g_files.read(path))} end
  g_files.write(WHOLE, json.encode(files))
end
local whole = json.decode(g_files.read(WHOLE))
if way and way.isSetAside then assertSetAside(whole) end
if DAMAGES[round + 1] then
  damage(whole, DAMAGES[round + 1])
  drive.kill({round = round + 1})
end
