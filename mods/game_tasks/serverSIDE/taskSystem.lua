-- Runs inside the game server: offers kill tasks, counts kills, and answers the client's task window.
-- The server hands each decoded request of opcode 215 to TaskSystem.onAction.

local OPCODE = 215
local taskPointStorage = 5151

-- A row's place is its id, under which players' progress is stored: add new rows at the end.
local configTasks = {
  {nameOfTheTask = "Rat", looktype = {type = 21}, killsRequired = 25, rewards = {expReward = 1500, pointsReward = 0}},
  {nameOfTheTask = "Cave Rat", looktype = {type = 56}, killsRequired = 25,
   rewards = {expReward = 2000, pointsReward = 50}},
  {nameOfTheTask = "Snake", looktype = {type = 28}, killsRequired = 25, rewards = {expReward = 2000}},
  {nameOfTheTask = "Scorpion", looktype = {type = 43}, killsRequired = 25, rewards = {expReward = 2000}},
  {nameOfTheTask = "Amazon",
   looktype = {type = 137, head = 113, body = 120, legs = 95, feet = 115, addons = 0, auxType = 7399},
   killsRequired = 150, rewards = {expReward = 5000}},
  {nameOfTheTask = "Valkyrie",
   looktype = {type = 139, head = 113, body = 38, legs = 76, feet = 96, addons = 0, auxType = 7399},
   killsRequired = 150, rewards = {expReward = 8000}},
}

TaskSystem = {
  list = {},
  baseStorage = 1500,
  maximumTasks = 100,
  countForParty = true,
  maxDist = 7,
  players = {},  -- by id: those whose window is open
}

function TaskSystem.loadDatabase()
  if #TaskSystem.list > 0 then return true end
  for id, row in ipairs(configTasks) do
    TaskSystem.list[id] = {id = id, name = row.nameOfTheTask, looktype = row.looktype, kills = row.killsRequired,
                           exp = row.rewards.expReward, taskPoints = row.rewards.pointsReward}
  end
  return true
end

-- A player's progress ---------------------------------------------------------------------------------------------------

--- The kills that are still needed, plus one; 0 or less while the task is not active.
local function getLeft(player, task) return player:getStored(TaskSystem.baseStorage + task.id) end
local function setLeft(player, task, left) player:setStored(TaskSystem.baseStorage + task.id, left) end
local function isActive(player, task) return getLeft(player, task) > 0 end

function TaskSystem.getCurrentTasks(player)
  local current = {}
  for _, task in ipairs(TaskSystem.list) do
    local left = getLeft(player, task)
    if left > 0 then
      local copy = {left = left, done = task.kills - (left - 1)}
      for key, value in pairs(task) do copy[key] = value end
      table.insert(current, copy)
    end
  end
  return current
end

function TaskSystem.getPlayerTaskIds(player)
  local ids = {}
  for _, task in ipairs(TaskSystem.list) do
    if isActive(player, task) then table.insert(ids, task.id) end
  end
  return ids
end

--- As a citizen would offer them: "{rat}, {cave rat}".
function TaskSystem.getTaskNames(player)
  local names = {}
  for place, task in ipairs(TaskSystem.list) do names[place] = "{" .. task.name:lower() .. "}" end
  return table.concat(names, ", ")
end

-- Requests ------------------------------------------------------------------------------------------------------------

function TaskSystem.sendData(player)
  player:sendExtendedJSONOpcode(OPCODE, {allTasks = TaskSystem.list, playerTasks = TaskSystem.getCurrentTasks(player)})
end

local function answer(player, message, color) player:sendExtendedJSONOpcode(OPCODE, {message = message, color = color}) end

local function taskWithId(id)
  for _, task in ipairs(TaskSystem.list) do
    if task.id == id then return task end
  end
end

-- Each gives whether it was done, and what the player is told.
local changes = {}

function changes.start(player, task)
  if #TaskSystem.getPlayerTaskIds(player) >= TaskSystem.maximumTasks then return false, "You can't take more tasks." end
  if not task then return false, "Unknown task." end
  if isActive(player, task) then return false, "You already have this task active." end
  setLeft(player, task, task.kills + 1)
  return true, "Task started."
end

function changes.cancel(player, task)
  if not task then return false, "Unknown task." end
  if not isActive(player, task) then return false, "You don't have this task active." end
  setLeft(player, task, -1)
  return true, "Task aborted."
end

function changes.finish(player, task)
  if not task then return false, "Unknown task." end
  if not isActive(player, task) then return false, "You don't have this task active." end
  if getLeft(player, task) > 1 then return false, "Task isn't completed yet." end
  setLeft(player, task, -1)
  player:addExperience(task.exp)
  -- A key that was never written reads -1.
  player:setStored(taskPointStorage, math.max(player:getStored(taskPointStorage), 0) + (task.taskPoints or 0))
  return true, "Task finished."
end

function TaskSystem.onAction(player, data)
  if type(data) ~= "table" then return end
  if data.action == "info" then
    TaskSystem.sendData(player)
    TaskSystem.players[player:getId()] = true
  elseif data.action == "hide" then
    TaskSystem.players[player:getId()] = nil
  elseif changes[data.action] then
    local isDone, message = changes[data.action](player, taskWithId(data.entry))
    answer(player, message, isDone and "green" or "red")
    if isDone then TaskSystem.sendData(player) end
  end
end

-- Kills ---------------------------------------------------------------------------------------------------------------

function TaskSystem.killForPlayer(player, task)
  local left, isWatching = getLeft(player, task), TaskSystem.players[player:getId()]
  if left == 1 then
    if isWatching then answer(player, "Task finished.", "green") end
    return
  end
  setLeft(player, task, left - 1)
  if isWatching then TaskSystem.sendData(player) end
end

local function taskNamed(name)
  name = name:lower()
  for _, task in ipairs(TaskSystem.list) do
    if task.name:lower() == name then return task end
  end
end

function TaskSystem.onKill(player, target)
  local task = taskNamed(target:getName())
  if not task or not isActive(player, task) then return end
  local party = TaskSystem.countForParty and player:getParty()
  if not party then return TaskSystem.killForPlayer(player, task) end

  local place = target:getPosition()
  local function credit(hunter)
    local position = hunter:getPosition()
    if isActive(hunter, task) and position.z == place.z and Game.getDistance(position, place) <= TaskSystem.maxDist then
      TaskSystem.killForPlayer(hunter, task)
    end
  end
  for _, member in ipairs(party.members) do credit(member) end
  credit(party.leader)
end

-- Events --------------------------------------------------------------------------------------------------------------

local startEvent = Game.newEvent("Tasks", "startup")
startEvent.onStartup = TaskSystem.loadDatabase
startEvent:register()

local killEvent = Game.newEvent("TaskKill", "kill")
function killEvent.onKill(killer, target)
  if killer:isPlayer() and target:isMonster() then TaskSystem.onKill(killer, target) end
  return true
end
killEvent:register()

TaskSystem.loadDatabase()
