-- Waypoint "tasker": takes a task to kill monsters, branches the route by its progress, and reports it.

local HELP = [[
Replace all of this text by one line. Its first number says what the waypoint does:

1  takes a task:
   1, the task's name, how many to kill, the monster, optionally a second monster
2  checks the task:
   2, the label while it is in progress, the label when it is done or there is none
3  reports the task:
   3

The tasker only checks that some NPC is near, not which one.
Put a pos check before it.

Examples:
2, startHunt, taskDone
3
1, wolves, 100, wolf
1, rats, 20, rat, giant rat]]

-- The monster's name in a loot message: after an article, or else without one.
local NAME_AFTER_ARTICLE, PLAIN_NAME = "Loot of ([a-z])* ([a-z A-Z]*):", "Loot of ([a-z A-Z]*):"

local talkDelay = CaveBot.TalkDelay()
local log = CaveBot.Reporters("Tasker")

keepByCharacter("storage.caveBotTasker")
storage.caveBotTasker = storage.caveBotTasker or {inProgress = false, monster = "", taskName = "", count = 0, max = 0}

local function resetTask()
  storage.caveBotTasker = {inProgress = false, monster = "", monster2 = "", taskName = "", count = 0, max = 0}
end

local function invalid()
  return log("data validation failed! incorrect data, check cavebot/tasker for more info", false)
end

local function take(fields)
  if #fields ~= 4 and #fields ~= 5 then
    resetTask()
    return invalid()
  end
  local taskName, max, monster = fields[2], tonumber(fields[3]), fields[4]
  if not (max and math.abs(max) < math.huge) then return invalid() end
  CaveBot.Conversation("hi", "task", taskName, "yes")
  delay(4 * talkDelay)
  storage.caveBotTasker = {
    inProgress = true, monster = monster, monster2 = fields[5] or "", taskName = taskName, count = 0, max = max,
  }
  return log("taken task for: " .. monster .. " x" .. max, true)
end

local function check(fields)
  if #fields ~= 3 then return invalid() end
  local task = storage.caveBotTasker
  local isOpen = task.inProgress and task.count < task.max
  CaveBot.gotoLabel(fields[isOpen and 2 or 3])
  if isOpen then return log("task in progress, left: " .. task.max - task.count .. " " .. task.taskName, true) end
  if task.inProgress then return log("task completed: " .. task.taskName, true) end
  return log("there is no task in progress so going to take one.", true)
end

local function report(fields)
  if #fields > 1 then return invalid() end
  CaveBot.Conversation("hi", "report", "task")
  delay(3 * talkDelay)
  resetTask()
  return log("task reported, done", true)
end

local SCENARIOS = {take, check, report}

local function tasker(value)
  local fields = CaveBot.Fields(value:lower())
  if #fields == 0 then return invalid() end
  if not tonumber(fields[1]) then
    resetTask()
    return invalid()
  end
  local scenario = SCENARIOS[tonumber(fields[1])]
  if not scenario then return nil end
  if scenario ~= check and getNpcs(3) == 0 then return log("no NPC found in range! skipping", false) end
  return scenario(fields)
end

local function onlyMatch(text, expression)
  local matches = regexSearch(text, expression)
  return #matches == 1 and matches[1][#matches[1]] or nil
end

onTextMessage(function(_, text)
  if not text:lower():find("loot of", 1, true) then return end
  local monster = onlyMatch(text, NAME_AFTER_ARTICLE) or onlyMatch(text, PLAIN_NAME)
  local task = storage.caveBotTasker
  if monster and (monster == task.monster or monster == task.monster2) then task.count = task.count + 1 end
end)

CaveBot.Extensions.Tasker = {
  setup = function()
    CaveBot.registerAction("Tasker", "#FF0090", tasker)
    CaveBot.Editor.registerAction("tasker", "tasker", {value = HELP, title = "Tasker", multiline = true, width = 650})
  end,
}
