-- What items are worth.

local Hunt = Ulvane.Hunt

local COLORS = {
  {1e7, "#FF0000"}, {5e6, "#FFA500"}, {1e6, "#FFFF00"}, {1e5, "#F25AED"}, {1e4, "#5F8DF7"}, {1e3, "#00FF00"}, {50, "#FFFFFF"},
}
local CHEAP_COLOR = "#aaaaaa"

-- In lower case, without the article or the amount: "2 gold coins" gives "gold coin", and then "gold coins".
function Hunt.namesIn(text)
  text = text:gsub("^an? ", ""):lower()
  local counted = text:match("^%s*%d+(.*)") or text:match("^(.-)%d")
  local plain = (counted or text):trim()
  return counted and plain:gsub("s$", "") or plain, plain
end

local function priceOfName(itemName)
  for custom, price in pairs(storage.analyzers.customPrices) do
    if custom:lower() == itemName then return price end
  end
  return LootItems[itemName]
end

-- Of one piece of what a text such as "an axe" names. The player's own price comes first.
function Hunt.priceOf(text)
  local singular, asWritten = Hunt.namesIn(text)
  return priceOfName(singular) or priceOfName(asWritten) or 0
end

function Hunt.colorOf(gold)
  for _, step in ipairs(COLORS) do
    if gold >= step[1] then return step[2] end
  end
  return CHEAP_COLOR
end
