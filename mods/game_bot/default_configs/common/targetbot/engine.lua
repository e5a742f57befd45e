-- The target engine: ten times a second a pass chooses a monster, fights it, and loots.
--
-- To change whom the bot attacks: `TargetBot.Sight` in target.lua says which creatures a pass looks at, and
-- creature_priority.lua how much each is worth. How it moves in a fight stands in creature_attack.lua, with what it
-- attacks in attacks.lua, and how it loots in looting.lua.

local Creature, Looting, Sight = TargetBot.Creature, TargetBot.Looting, TargetBot.Sight

local STAYS_ACTIVE = 300 -- ms after the last action
local RANGE = 6
local SEARCH_LIMIT, TEAM_SEARCH_LIMIT = 7, 10
local FREE_WAY = {ignoreLastCreature = true, ignoreNonPathable = true, ignoreCost = true}
local PAST_OTHERS = {ignoreCreatures = true, ignoreNonPathable = true, ignoreCost = true}
local PASSES_IN_VAIN = 100 -- towards a target that is neither hurt nor reached: then it is left alone for a while
local LEFT_ALONE = 60000 -- ms

local lastAction, cavebotAllowance, heldUntil = 0, 0, 0
local lureEnabled, isDebugging = true, false

-- What the last pass found.
TargetBot.lastPass = {danger = 0, lootStatus = ""}

local profiles = UI.Config() -- stands above the panel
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

local function freeWayTo(creature) return findPath(pos(), creature:getPosition(), SEARCH_LIMIT, FREE_WAY) end

-- Whom somebody else has told him to attack, such as the player by a click.
local function chosenTarget()
  local attacked = g_session.getAttackedCreature()
  if not attacked or attacked == TargetBot.ordered then return end
  TargetBot.ordered = nil
  local isShotAt = attacked:isPlayer() or not FirstAid.isMelee() and TargetBot.Moves.canHit(attacked)
  return (isShotAt or freeWayTo(attacked)) and attacked
end

-- With its rule, how much it is worth and its danger; nil for one that he leaves alone. One that stands behind others comes
-- after all that he can reach.
local function paramsOf(creature, chosen)
  if isLeftAlone(creature) then return end
  local hasRule = Sight.isPrey(creature) and Creature.getConfigs(creature)[1]
  local free = hasRule and freeWayTo(creature)
  local path = free or hasRule and findPath(pos(), creature:getPosition(), SEARCH_LIMIT, PAST_OTHERS)
  local params = path and Creature.calculateParams(creature, path)
  if creature == chosen then
    params = params and params.config and params or {creature = creature, config = {}, danger = 0} -- no rule moves him
    params.priority = math.huge
  elseif params and not free then
    params.priority = params.priority / 1000
  end
  return params and params.priority > 0 and params or nil
end

-- The params of the best target, the number of targets and the sum of their danger.
local function survey()
  local best, targets, danger, chosen = nil, 0, 0, chosenTarget()
  local creatures = g_world.getSpectatorsInRange(pos(), false, RANGE, RANGE)
  if chosen and not table.contains(creatures, chosen) then table.insert(creatures, chosen) end
  for _, creature in ipairs(creatures) do
    local params = paramsOf(creature, chosen)
    if params then
      targets, danger = targets + 1, danger + params.danger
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

-- Whom he followed when the fight began. The first attack ends the game's "Follow": afterwards he follows her again,
-- unless the player has led him meanwhile.
local friend

local function followAgain()
  if friend and CaveBot.isOff() and getCreatureById(friend:getId()) then follow(friend) end
  friend = nil
end

function TargetBot.runPass()
  local followed = g_session.getFollowedCreature()
  if followed and isPlayerLeading() then return showRow("status", "Following") end
  friend = followed or not isPlayerLeading() and friend or nil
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
  if best then
    Creature.attack(best, targets, isLooting)
    if not isLooting and not best.creature:isPlayer() then noteChase(best.creature) end
  end
  showRow("status", best and attackStatus(lootStatus) or lootStatus ~= "" and lootStatus or "Waiting")
  if best or isLooting then
    TargetBot.walk()
    lastAction = now
  elseif not followed then
    followAgain()
  end
  if not best then TargetBot.setLeading(isLooting or CaveBot.isOn()) end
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
function TargetBot.isActive() return lastAction + STAYS_ACTIVE > now end

-- Lets the route go on for a moment although monsters are there: they are lured.
function TargetBot.allowCaveBot(time) cavebotAllowance = now + time end
function TargetBot.isCaveBotActionAllowed() return cavebotAllowance > now end

function TargetBot.canLure() return lureEnabled end
function TargetBot.enableLuring() lureEnabled = true end
function TargetBot.disableLuring() lureEnabled = false end

function TargetBot.delay(time) heldUntil = now + time end
function TargetBot.setStatus(text) showRow("status", text) end
function TargetBot.getStatus() return panel.status.right:getText() end

-- Switched on or off, or with another profile, it begins anew.
dofile("/targetbot/profiles.lua")
local selector = TargetBot.setupProfiles(profiles, panel.editor.buttons, function(isOn)
  heldUntil, lureEnabled, holds = 0, true, {}
  TargetBot.setLeading(false)
  showRow("status", isOn and "On" or "Off")
  engine.setOn(isOn)
end)

function TargetBot.isOn() return selector.isOn() and not heldStatus() end
function TargetBot.isOff() return not TargetBot.isOn() end
function TargetBot.setOn(on)
  holds = {}
  selector.setOn(on ~= false)
end
function TargetBot.setOff(off) TargetBot.setOn(off == false) end
