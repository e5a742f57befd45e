-- The hunt analyser: its windows, the hunting session, the summary, and `Analyzer` for your own scripts. Each of the
-- other windows has its file in "parts", and all share `Ulvane.Hunt`.

local Forms = Ulvane.Forms

-- The main window's buttons, and the styles of the windows that they open.
local WINDOWS = {
  {"HuntingAnalyzer", "HuntingAnalyzer"}, {"LootAnalyzer", "LootAnalyzer"}, {"SupplyAnalyzer", "SupplyAnalyzer"},
  {"ImpactAnalyzer", "ImpactAnalyzer"}, {"XPAnalyzer", "XPAnalyzer"}, {"PartyHunt", "PartyAnalyzerWindow"},
  {"DropTracker", "DropTracker"}, {"Stats", "CaveBotStats"}, {"BossTracker", "BossTracker"},
}
local PARTS = {"prices", "loot", "impact", "party", "drops", "bosses", "rounds", "settings"}
local RATES_BEGIN_AFTER = 300 -- seconds, before which a figure per hour is the total itself

keepByCharacter("storage.analyzers.trackedBoss")
storage.analyzers = Forms.withDefaults(storage.analyzers, {
  lootChannel = true, rarityFrames = true, trackedLoot = {}, trackedBoss = {}, outfits = {}, customPrices = {},
})

-- `pages` holds the windows' contents by the ids of their buttons. A part adds its functions to the two lists. `uptime`
-- is the session's length in seconds, as of the last refresh.
local Hunt = {pages = {}, refreshers = {}, resetters = {}, balanceDesc = "", hourDesc = ""}
Ulvane.Hunt = Hunt
Analyzer = {}

dofile("/Ulvane/parts/analyzer_formats.lua")
dofile("/Ulvane/parts/analyzer_widgets.lua")

-- The session

local launchTime, startExp

local function beginSession()
  -- The supply check counts in it too.
  Ulvane.CaveBotData = Ulvane.CaveBotData or {refills = 0, rounds = 0, time = {}, lastRefill = os.time(), refillTime = {}}
  launchTime, startExp, Hunt.uptime = now, exp(), 0
  HuntingSessionStart = Hunt.dateText()
end

function resetAnalyzerSessionData()
  beginSession()
  for _, reset in ipairs(Hunt.resetters) do reset() end
end

function sessionTime()
  Hunt.uptime = math.floor((now - launchTime) / 1000)
  return niceTimeFormat(Hunt.uptime)
end

function hourVal(value) return (value or 0) / math.max(Hunt.uptime, 1) * 3600 end
function Hunt.perHour(total) return Hunt.uptime < RATES_BEGIN_AFTER and total or hourVal(total) end
function Analyzer.getXpGained() return exp() - startExp end

function bottingLabels(_, _, balance)
  Hunt.balanceDesc, Hunt.hourDesc = Hunt.goldText(balance), Hunt.goldText(hourVal(balance)) .. "/h"
  return Hunt.balanceDesc, Hunt.hourDesc
end

function Hunt.balanceText() return Hunt.balanceDesc .. " (" .. Hunt.hourDesc .. ")" end
function getHuntingData() return Hunt.totalDmg, Hunt.totalHeal, bottingStats() end

function reportStats()
  local session = sessionTime()
  bottingLabels(bottingStats())
  return "Session Time: " .. session .. ", Exp Gained: " .. format_thousand(Analyzer.getXpGained()) .. ", Exp/h: " ..
    Analyzer.getXpHour() .. " | Balance: " .. Hunt.balanceText()
end

beginSession()

-- The windows

-- Closed, but where and as high as the player has left it.
local function createWindow(style, title)
  local window = UI.createMiniWindow(style)
  window.miniwindowTitle:setText(title)
  window.miniwindowIcon:setImageSource("/modules/game_analyser/images/analyser")
  if window:getSettings("closed") ~= nil then
    window:setSettings({closed = true})
    window:setupOnStart()
  end
  return window
end

local function toggle(window)
  if window:isShown() then window:close() else window:open() end
end

-- Uses connect: an assignment would replace the window's own handler, which fits it into its column.
local function lightWhileOpen(button, window)
  modules.game_bot.connect(window, {onVisibilityChange = function() button:setOn(window:isShown()) end})
end

local mainWindow = createWindow("MainAnalyzerWindow", "Analyzers")
Hunt.buttons = mainWindow.contentsPanel

for _, entry in ipairs(WINDOWS) do
  local button = Hunt.buttons:childById(entry[1])
  local window = createWindow(entry[2], button:getText())
  Hunt.pages[entry[1]] = window.contentsPanel
  button.onClick = function() toggle(window) end
  lightWhileOpen(button, window)
end
Hunt.buttons.ResetSession.onClick = function() resetAnalyzerSessionData() end

local toolbarButton = modules.game_mainpanel.addToggleButton("botAnalyzersButton", "Ulvane Analyzers",
  "/images/options/analyzers", function() toggle(mainWindow) end, false, 999999)
toolbarButton:setOn(false)
lightWhileOpen(toolbarButton, mainWindow)

-- The summary

local summary = Hunt.pages.HuntingAnalyzer

Hunt.addFigure(summary, "Session:", sessionTime, "00:00h")
Hunt.addNumber(summary, "XP Gain:", Analyzer.getXpGained)
Hunt.addFigure(summary, "XP/h:", function() return Analyzer.getXpHour() end)
Hunt.addNumber(summary, "Loot:", function() return Hunt.lootWorth end)
Hunt.addNumber(summary, "Supplies:", function() return Hunt.wasteWorth end)
Hunt.addFigure(summary, "Balance:", function() return Hunt.balanceText(), Hunt.balance >= 0 and Hunt.GAIN or Hunt.LOSS end)
Hunt.addNumber(summary, "Damage:", function() return Hunt.totalDmg end)
Hunt.addNumber(summary, "Damage/h:", function() return damageHour() end)
Hunt.addNumber(summary, "Healing:", function() return Hunt.totalHeal end)
Hunt.addNumber(summary, "Healing/h:", function() return healHour() end)

for _, part in ipairs(PARTS) do dofile("/Ulvane/parts/analyzer_" .. part .. ".lua") end

macro(500, function()
  bottingLabels(bottingStats())
  for _, refresh in ipairs(Hunt.refreshers) do refresh() end
end)

setDefaultTab("Main")
