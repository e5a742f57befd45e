-- From the market's numbers to their names and back; nothing for what the tables lack.

local function numberOf(names, wanted)
  for number, name in pairs(names) do
    if name == wanted then return number end
  end
  return nil
end

function getMarketCategoryName(id) return MarketCategoryStrings[id] end
function getMarketCategoryId(name) return numberOf(MarketCategoryStrings, name) end
function getMarketDescriptionName(id) return MarketItemDescriptionStrings[id] end
function getMarketSlotFilterName(id) return MarketSlotFilters[id] end
function getMarketSlotFilterId(name) return numberOf(MarketSlotFilters, name) end
