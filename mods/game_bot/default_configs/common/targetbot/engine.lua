-- The target engine: its panel, its profiles, and the pass that chooses a monster ten times a second.
-- target.lua says in `TargetBot.Sight` which creatures a pass looks at.

dofile("/targetbot/friend.lua")
dofile("/targetbot/chase_mode.lua")

local Creature, Looting, Sight = TargetBot.Creature, TargetBot.Looting, TargetBot.Sight

local PROFILE_FOLDER = "targetbot_configs"
local STAYS_ACTIVE = 300 -- ms after the last action
local RANGE = 6
local SEARCH_LIMIT, TEAM_SEARCH_LIMIT = 7, 10
local FREE_WAY = {ignoreLastCreature = true, ignoreNonPathable = true, ignoreCost = true}
-- From behind a friend, he can still shoot.
local ANY_WAY = {ignoreLastCreature = true, ignoreNonPathable = true, ignoreCost = true, ignoreCreatures = true}
local PASSES_IN_VAIN = 100 -- towards a target that is neither hurt nor reached: then it is left alone for a while
local LEFT_ALONE = 60000 -- ms

local lastAction, cavebotAllowance, heldUntil = 0, 0, 0
local lureEnabled, isDebugging = true, false
local selector
local skippedProfile -- its name, while its file holds something that could not be loaded
local isUnsaved = false -- what was made before there was a profile for it, and goes into the first one

-- What the last pass found.
TargetBot.lastPass = {danger = 0, lootStatus = ""}

local selectorWidget = UI.Config()
local panel = UI.createWidget("TargetBotPanel")
TargetBot.targetList = panel.listPanel.list
Looting.setup()

local function showRow(row, text) panel[row].right:setText(text) end

-- The pass

local function distanceTo(creature) return getDistanceBetween(pos(), creature:getPosition()) end

-- Somebody may bar the way to a target for hours. The route does not wait for that.
local function noteChase(creature)
  local health, distance = creature:getHealthPercent(), distanceTo(creature)
  local isGettingOn = health ~= creature.chasedHealth or distance < creature.chasedDistance or distance <= 1
  if isGettingOn or not CaveBot or CaveBot.isOff() or TargetBot.isCaveBotActionAllowed() then
    creature.chasedHealth, creature.chasedDistance, creature.passesInVain = health, distance, 0
  end
  creature.passesInVain = creature.passesInVain + 1
  if creature.passesInVain <= PASSES_IN_VAIN then return end
  creature.chasedHealth, creature.leftAloneTill = nil, now + LEFT_ALONE
  if g_session.getAttackedCreature() == creature then g_session.cancelAttack() end
end

local function isLeftAlone(creature)
  return creature.leftAloneTill and now < creature.leftAloneTill and distanceTo(creature) > 1
end

-- None for one without a rule or a way to it.
local function paramsOf(creature)
  local hasRule = Creature.getConfigs(creature)[1]
  local free = hasRule and findPath(pos(), creature:getPosition(), SEARCH_LIMIT, FREE_WAY)
  local path = free or hasRule and findPath(pos(), creature:getPosition(), SEARCH_LIMIT, ANY_WAY)
  -- One without a rule in front of him is for the route to fight.
  local inFront = path and not free and CaveBot.isOn() and CaveBot.findBlockingMonster(path)
  if inFront and not Creature.getConfigs(inFront)[1] then return end
  local params = path and Creature.calculateParams(creature, path)
  if params and params.priority > 0 and not free then params.priority = params.priority / 1000 end  -- others bite him
  return params
end

-- Whom somebody else has told him to attack, such as the player by a click. Not a monster to which others bar the way,
-- unless he shoots at it: they may bite.
local function chosenTarget()
  local attacked = g_session.getAttackedCreature()
  if not attacked or attacked == TargetBot.ordered then return end
  TargetBot.ordered = nil
  local isShotAt = attacked:isPlayer() or not FirstAid.isMelee() and TargetBot.Moves.canHit(attacked)
  return (isShotAt or findPath(pos(), attacked:getPosition(), SEARCH_LIMIT, FREE_WAY)) and attacked
end

-- The params of the best target, the number of targets and the sum of their danger. One that has been chosen is the best,
-- with or without a rule for it.
local function survey()
  local best, targets, danger, chosen = nil, 0, 0, chosenTarget()
  local creatures = g_world.getSpectatorsInRange(pos(), false, RANGE, RANGE)
  if chosen and not table.contains(creatures, chosen) then table.insert(creatures, chosen) end
  for _, creature in ipairs(creatures) do
    local params = not isLeftAlone(creature) and
                   (Sight.isPrey(creature) and paramsOf(creature) or
                     -- Where to stand then, he decides himself.
                     creature == chosen and {creature = creature, config = {}, danger = 0, priority = 1})
    if params and params.priority > 0 then
      targets, danger = targets + 1, danger + params.danger
      if creature == chosen then params.priority = math.huge end
      if not best or params.priority > best.priority then best = params end
      if isDebugging then creature:setText((params.config.name or "-") .. "\n" .. params.priority) end
    end
  end
  return best, targets, danger
end

-- What his team's leader attacks, with or without a rule for it, goes before his own choice while he can walk there.
-- When he could only shoot at it, it comes after that: something may bite him meanwhile.
local function withTeam(own)
  local wanted = Sight.teamTarget and Sight.teamTarget()
  if not wanted or isLeftAlone(wanted) then return own end
  local way = findPath(pos(), wanted:getPosition(), TEAM_SEARCH_LIMIT, FREE_WAY)
  if not way and (own or not TargetBot.Moves.canHit(wanted)) then return own end
  if not Creature.getConfigs(wanted)[1] then return {creature = wanted, config = Creature.defaults} end
  local params = Creature.calculateParams(wanted, way or {})
  return params.priority > 0 and params or own
end

local function attackStatus(lootStatus)
  if lootStatus ~= "" then return "Attack & " .. lootStatus end
  if TargetBot.isCaveBotActionAllowed() then return "Luring using CaveBot" end
  return lureEnabled and "Attacking" or "Attacking (luring off)"
end

function TargetBot.runPass()
  if TargetBot.isLedOn() then return showRow("status", "Following") end
  local best, targets, danger = survey()
  best = withTeam(best)
  TargetBot.walkTo(nil)
  local isLooting = Looting.process(targets, danger)
  local lootStatus = Looting.getStatus()
  TargetBot.lastPass.danger, TargetBot.lastPass.lootStatus = danger, lootStatus
  showRow("danger", tostring(danger))

  if isInPz() or hp() == 0 then best = nil end
  showRow("target", best and best.creature:getName() or "-")
  showRow("config", best and best.config.name or "-")
  if best or isLooting then TargetBot.noteFriend() end
  if best then
    Creature.attack(best, targets, isLooting)
    if not isLooting and not best.creature:isPlayer() then noteChase(best.creature) end
  end
  showRow("status", best and attackStatus(lootStatus) or lootStatus ~= "" and lootStatus or "Waiting")
  if best or isLooting then
    TargetBot.walk()
    lastAction = now
  end
  TargetBot.settleChase(best, isLooting)
end

-- Whoever stops the fight for a while gives the status that is shown meanwhile, and nothing when it may go on. The
-- player's switch stays on, so he can defend himself whatever else happens.
local holds = {}
function TargetBot.hold(holder, status) holds[holder] = status end

local function heldStatus()
  for _, status in pairs(holds) do return status end
end

local engine = macro(100, function()
  if heldStatus() then return showRow("status", heldStatus()) end
  if now >= heldUntil then TargetBot.runPass() end
end)

-- Profiles

function TargetBot.profilePath(profile) return configDir .. "/" .. PROFILE_FOLDER .. "/" .. profile .. ".json" end

-- False when a part of it had to be skipped.
local function loadRules(rules)
  Creature.resetConfigs()
  if type(rules) ~= "table" then return rules == nil end
  local loaded = 0
  for _, rule in ipairs(rules) do
    if Creature.addConfig(rule) then loaded = loaded + 1 end
  end
  return loaded == table.size(rules)
end

local function loadProfile(profile, isOn, data)
  if profile and isUnsaved and data and table.size(data) == 0 then
    TargetBot.save()
    data = Config.load(PROFILE_FOLDER, profile)
  end
  isUnsaved = false
  isOn = isOn and data ~= nil
  if not profile then data = {} end
  if data then
    local hasAllRules = loadRules(data.targeting)
    local isNew = profile and table.size(data) == 0 -- it begins with the loot that the panel shows
    local hasAllLooting = isNew or Looting.update(data.looting or {})
    skippedProfile = not (hasAllRules and hasAllLooting and #data == 0) and profile or nil
    heldUntil, lureEnabled, holds = 0, true, {}
    -- Just added: one that cannot be read is empty here, too, and stays as it is.
    if isNew and selector and Config.loadRaw(PROFILE_FOLDER, profile) == "[]" then TargetBot.save() end
  end
  TargetBot.restoreChase()
  TargetBot.forgetFriend()
  showRow("status", isOn and "On" or "Off")
  engine.setOn(isOn)
end

local function keepSkippedProfile()
  local path = TargetBot.profilePath(skippedProfile)
  local aside, text = path .. "." .. os.time() .. ".broken", g_files.read(path)
  if text and not g_files.write(aside, text) then return false end
  info("A part of this profile could not be loaded. Its old file is kept as " .. aside)
  skippedProfile = nil
  return true
end

function TargetBot.save()
  local profile = selector.getActiveConfigName()
  if not profile then
    isUnsaved = true
    return info("Add a TargetBot profile first: without one, nothing is saved.")
  end
  if profile == skippedProfile and not keepSkippedProfile() then return error("Can't save config " .. profile) end
  local data = {targeting = {}, looting = {}}
  for i, entry in ipairs(TargetBot.targetList:getChildren()) do data.targeting[i] = entry.value end
  Looting.save(data.looting)
  selector.save(data)
end

selector = Config.setup(PROFILE_FOLDER, selectorWidget, "json", loadProfile)

-- The editor's buttons

local buttons = panel.editor.buttons

-- A dialog's rule belongs to the profile for which it was opened. `change` gets the rules of that profile's file, and
-- answers whether it has changed them.
function TargetBot.changeOtherProfile(profile, change)
  local data = g_files.exists(TargetBot.profilePath(profile)) and Config.load(PROFILE_FOLDER, profile)
  if not data or type(data.targeting) ~= "table" or not change(data.targeting) then
    return info("The rule is no longer in its list.")
  end
  Config.save(PROFILE_FOLDER, profile, data, "json")
end

function TargetBot.profileInList() return selector.getActiveConfigName() end

buttons.add.onClick = function()
  local profile = TargetBot.profileInList()
  Creature.edit(nil, function(rule)
    if profile ~= TargetBot.profileInList() then
      return TargetBot.changeOtherProfile(profile, function(rules)
        table.insert(rules, rule)
        return true
      end)
    end
    Creature.addConfig(rule, true)
    TargetBot.save()
  end)
end

buttons.edit.onClick = function()
  local entry = TargetBot.targetList:getFocusedChild()
  if entry then Creature.editEntry(entry) end
end

buttons.remove.onClick = function()
  local entry = TargetBot.targetList:getFocusedChild()
  if not entry then return end
  entry:destroy()
  Creature.resetConfigsCache()
  TargetBot.save()
end

local function showPriorities(on)
  if isDebugging and not on then
    for _, creature in ipairs(g_world.getCreatures()) do creature:clearText() end
  end
  isDebugging = on
end

panel.editor.debug.onClick = function(toggle)
  showPriorities(not isDebugging)
  toggle:setOn(isDebugging)
end

-- For the route walker and other scripts

-- Whether it has just fought or looted. Meanwhile, the route waits.
function TargetBot.isActive(within) return lastAction + (within or STAYS_ACTIVE) > now end

-- Lets the route go on for a moment although monsters are there: they are lured.
function TargetBot.allowCaveBot(time) cavebotAllowance = now + time end
function TargetBot.isCaveBotActionAllowed() return cavebotAllowance > now end

function TargetBot.canLure() return lureEnabled end
function TargetBot.enableLuring() lureEnabled = true end
function TargetBot.disableLuring() lureEnabled = false end

function TargetBot.isOn() return selector.isOn() and not heldStatus() end
function TargetBot.isOff() return not TargetBot.isOn() end
function TargetBot.setOn(on)
  holds = {}
  selector.setOn(on ~= false)
end
function TargetBot.setOff(off) TargetBot.setOn(off == false) end

function TargetBot.delay(time) heldUntil = now + time end
function TargetBot.setStatus(text) showRow("status", text) end
function TargetBot.getStatus() return panel.status.right:getText() end
