-- The analyser's settings: the player's own prices, and frames that show an item's worth in the containers.

local Forms, Hunt = Ulvane.Forms, Ulvane.Hunt

local FIRST_ITEM = 100
local PLAIN_SLOT = "/images/ui/item"
local FRAMES = {
  {1e6, "/images/ui/rarity_gold"}, {1e5, "/images/ui/rarity_purple"}, {1e4, "/images/ui/rarity_blue"},
  {1e3, "/images/ui/rarity_green"},
}
local MENU_CATEGORY = "analyzer"

local config = storage.analyzers
local screen = modules.game_interface

-- Frames

local prices = {} -- by item id, until the player changes one

local function priceOfId(id)
  prices[id] = prices[id] or Hunt.priceOf(Ulvane.itemName(id))
  return prices[id]
end

local function pictureOf(price)
  for _, frame in ipairs(FRAMES) do
    if price and price >= frame[1] then return frame[2] end
  end
  return PLAIN_SLOT
end

function displayCondition(_, thing)
  return thing ~= nil and not thing:isCreature() and thing:isMoveable() and thing:isPickupable()
end

local function offerPrice(slot, isHovered)
  screen.removeMenuHook(MENU_CATEGORY)
  if not isHovered or not slot.worth then return end
  screen.addMenuHook(MENU_CATEGORY, "Price:", function() end, displayCondition, slot.worth)
end

local function showPrice(slot, price)
  if not slot.worthFrame then
    if not price then return end
    slot.worthFrame = PLAIN_SLOT
    modules.game_bot.connect(slot, {onHoverChange = offerPrice})
  end
  local picture = pictureOf(price)
  if picture ~= slot.worthFrame then slot:setImageSource(picture) end
  slot.worthFrame, slot.worth = picture, price
end

local function slotsOf(container) return container.itemsPanel and container.itemsPanel:getChildren() or {} end

local function frameSlots(container, isOn)
  for _, slot in ipairs(slotsOf(container)) do
    local id = isOn and slot:getItemId() or 0
    showPrice(slot, id > 0 and priceOfId(id) or nil)
  end
end

-- Newer games frame items themselves.
local function areFramesOn() return config.rarityFrames and not g_session.hasFeature(GameColorizedLootValue) end

local function setFrames()
  prices = {}
  for _, container in pairs(getContainers()) do frameSlots(container, areFramesOn()) end
end

-- A moment later, when its window has followed the change.
for _, onChange in ipairs({onContainerOpen, onAddItem, onRemoveItem, onContainerUpdateItem}) do
  onChange(function(container)
    if areFramesOn() then schedule(1, function() frameSlots(container, areFramesOn()) end) end
  end)
end

setFrames()
onSetEnd(function()
  for _, container in pairs(getContainers()) do
    frameSlots(container, false)
    for _, slot in ipairs(slotsOf(container)) do slot.worthFrame = nil end
  end
end)

-- The window

local window = Forms.window("FeaturesWindow")
local ui = Forms.parts(window)

Hunt.buttons.Settings.onClick = function() Forms.show(window) end
Forms.bindSwitch(ui.LootChannel, config, "lootChannel")
Forms.bindSwitch(ui.RarityFrames, config, "rarityFrames", setFrames)

function refreshList()
  local names = {}
  for itemName in pairs(config.customPrices) do table.insert(names, itemName) end
  table.sort(names)
  ui.CustomPrices:destroyChildren()
  for _, itemName in ipairs(names) do
    local line = UI.createWidget("AnalyzerPriceLabel", ui.CustomPrices)
    line:setText("[" .. itemName .. "] = " .. smallNumbers(config.customPrices[itemName]) .. " gp")
    line.remove.onClick = function()
      config.customPrices[itemName] = nil
      line:destroy()
      schedule(5, setFrames)
    end
  end
end
refreshList()

ui.addItem.onClick = function()
  local id, price = ui.ID:getItemId(), Forms.numberIn(ui.NewPrice)
  if id < FIRST_ITEM then return warn("No item added!") end
  local itemName = Ulvane.itemName(id)
  if config.customPrices[itemName] then return warn("Item already added! Remove it from the list to set a new price!") end
  config.customPrices[itemName] = price and math.abs(price) < math.huge and price or nil
  ui.ID:setItemId(0)
  ui.NewPrice:setText("0")
  schedule(5, setFrames)
  refreshList()
end
