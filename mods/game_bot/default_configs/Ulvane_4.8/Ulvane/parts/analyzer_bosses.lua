-- When each boss can be challenged again.

local Forms, Hunt = Ulvane.Forms, Ulvane.Hunt

local MONSTER_MODE = 34
-- Where a notice does not call a boss as the creature is called.
local BOSSES = {["Scarlet Etzel"] = "Scarlett Etzel", ["Leiden"] = "Ravenous Hunger", ["Urmahlulu"] = "Urmahlullu"}

local page = Hunt.pages.BossTracker
local search = page:childById("search")
local trackedBoss, outfits = storage.analyzers.trackedBoss, storage.analyzers.outfits
local panels = {} -- by name

local function filter()
  for bossName, panel in pairs(panels) do
    panel:setVisible(bossName:lower():find(search:getText():lower(), 1, true) ~= nil)
  end
end
search.onTextChange = filter

local function showPicture(preview, bossName)
  if outfits[bossName] then
    preview:setOutfit(outfits[bossName])
    preview:removeTooltip()
  else
    preview:setTooltip("Outfit preview not available.\nTo get one you need to 'attack' " .. bossName ..
      "\nOr you need to correct the boss name inside analyzers file, const BOSSES")
  end
end

local function showCooldown(panel, due)
  local label, left = panel:childById("cooldown"), due - os.time()
  label:setText(left > 0 and newTimeFormat(left) or "No Cooldown")
  label:setColor(left > 0 and "#f29257" or "#b8b8b8")
end

function createBossPanel(bossName, due)
  panels[bossName] = panels[bossName] or UI.createWidget("BossCreaturePanel", page)
  local ui = Forms.parts(panels[bossName])
  panels[bossName]:setId(bossName)
  ui.name:setText(bossName)
  showPicture(ui.creature, bossName)
  showCooldown(panels[bossName], due)
  filter()
end

local names = {}
for bossName in pairs(trackedBoss) do table.insert(names, bossName) end
table.sort(names)
for _, bossName in ipairs(names) do createBossPanel(bossName, trackedBoss[bossName]) end

macro(2000, function()
  for bossName, panel in pairs(panels) do
    if trackedBoss[bossName] then showCooldown(panel, trackedBoss[bossName]) end
  end
end)

onTalk(function(_, _, mode, text)
  if mode ~= MONSTER_MODE then return end
  local verb, bossName, hours = text:match("You (%l+) challenge (.+) again in (%d+)")
  if verb ~= "can" and verb ~= "may" then return end
  bossName = BOSSES[bossName] or bossName
  trackedBoss[bossName] = os.time() + hours * 3600
  createBossPanel(bossName, trackedBoss[bossName])
end)

onAttackingCreatureChange(function(creature)
  local creatureName = creature and creature:getName() or ""
  if creatureName == "" or outfits[creatureName] then return end
  outfits[creatureName] = creature:getOutfit()
  if panels[creatureName] then showPicture(panels[creatureName]:childById("creature"), creatureName) end
end)
