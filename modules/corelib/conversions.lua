-- Flags, numbers and texts, and the two tables of numbers that many scripts ask for.

function toboolean(value)
  if type(value) == "string" then
    value = value:trim():lower()
    return value == "1" or value == "true"
  end
  return value == 1 or value == true
end

function fromboolean(flag) return flag and "true" or "false" end
function booleantonumber(flag) return flag and 1 or 0 end
function numbertoboolean(number) return number ~= 0 end

local opposites = {
  [AnchorLeft] = AnchorRight,
  [AnchorRight] = AnchorLeft,
  [AnchorTop] = AnchorBottom,
  [AnchorBottom] = AnchorTop,
  [AnchorVerticalCenter] = AnchorHorizontalCenter,
  [AnchorHorizontalCenter] = AnchorVerticalCenter,
}

function getOppositeAnchor(edge) return opposites[edge] or edge end

-- From the numbers of the game session to the server's, which spells and the progression wheel use.
local promotions = {8, 7, 5, 6, 9, [11] = 8, [12] = 7, [13] = 5, [14] = 6, [15] = 9}

function translateVocation(id) return promotions[id] or 0 end
