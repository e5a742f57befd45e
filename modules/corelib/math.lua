-- Numbers and their bits.

-- Halves go away from zero.
function math.round(number, places)
  local unit = 10 ^ (places or 0)
  local whole = math.floor(math.abs(number) * unit + 0.5)
  return (number < 0 and -whole or whole) / unit
end

-- Halves go up, also below zero.
function roundToTwoDecimalPlaces(number) return math.floor(number * 100 + 0.5) / 100 end

function math.isinteger(value) return type(value) == "number" and value == math.floor(value) end

-- The ranges of the wire's unsigned types. They do not overlap: a value belongs to the smallest type that holds it.
local function isBetween(value, low, high) return math.isinteger(value) and value >= low and value < high end
function math.isu8(value) return isBetween(value, 0, 2 ^ 8) end
function math.isu16(value) return isBetween(value, 2 ^ 8, 2 ^ 16) end
function math.isu32(value) return isBetween(value, 2 ^ 16, 2 ^ 32) end
function math.isu64(value) return isBetween(value, 2 ^ 32, 2 ^ 64) end

-- Bits of whole numbers up to 2^53. Apart from Bit.bit, a bit is named by its value: 4, not 3.
Bit = {}

function Bit.bit(position) return 2 ^ (position - 1) end
function Bit.hasBit(number, bit) return number % (bit + bit) >= bit end
function Bit.setbit(number, bit) return Bit.hasBit(number, bit) and number or number + bit end
function Bit.clearbit(number, bit) return Bit.hasBit(number, bit) and number - bit or number end

local function combine(a, b, keeps)
  local result, bit = 0, 1
  while a > 0 or b > 0 do
    if keeps(a % 2, b % 2) then result = result + bit end
    a, b, bit = math.floor(a / 2), math.floor(b / 2), bit * 2
  end
  return result
end

function Bit.bxor(a, b) return combine(a, b, function(x, y) return x ~= y end) end
function Bit.band(a, b) return combine(a, b, function(x, y) return x + y == 2 end) end
