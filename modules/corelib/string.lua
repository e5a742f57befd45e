-- More that a text can do. Positions and lengths count bytes.

-- The pieces between the delimiters, without the first empty one.
function string:split(delimiter)
  assert(delimiter ~= "", "a text cannot be split at nothing")
  local pieces, start, dropped = {}, 1, false
  repeat
    local from, to = self:find(delimiter, start, true)
    local piece = self:sub(start, from and from - 1)
    if piece == "" and not dropped then
      dropped = true
    else
      pieces[#pieces + 1] = piece
    end
    start = to and to + 1
  until not from
  return pieces
end

function string:starts(prefix) return self:sub(1, #prefix) == prefix end
function string:ends(suffix) return suffix == "" or self:sub(-#suffix) == suffix end
function string:trim() return self:match("^%s*(.-)%s*$") end

-- The trimmed pieces between what matches a pattern; after `limit` cuts the rest is one piece.
function string:explode(separator, limit)
  local pieces = {}
  if type(separator) ~= "string" or separator == "" or self == "" then return pieces end
  local start = 1
  while not limit or #pieces < limit do
    local from, to = self:find(separator, start)
    if not from or to < from then break end
    pieces[#pieces + 1] = self:sub(start, from - 1):trim()
    start = to + 1
  end
  pieces[#pieces + 1] = self:sub(start):trim()
  return pieces
end

-- Where the text stands, taken literally unless `plain` is false.
function string:contains(text, checkCase, start, plain)
  if not checkCase then return self:lower():find(text:lower(), start or 1, plain ~= false) end
  return self:find(text, start or 1, plain ~= false)
end

-- Breaks lines at a width in pixels, with 10 for each byte of a word and 1 for a blank.
function string:wrap(width)
  local text, lineWidth = {}, 0
  for word in self:gmatch("%S+") do
    if lineWidth + #word * 10 > width then
      text[#text + 1] = "\n"
      lineWidth = 0
    end
    text[#text + 1] = word .. " "
    lineWidth = lineWidth + #word * 10 + 1
  end
  return table.concat(text)
end

function string.empty(text) return text == nil or text == "" end

function string:titleCase()
  return (self:gsub("(%a)([%w_']*)", function(first, rest) return first:upper() .. rest:lower() end))
end

--- " cave  RAT" gives "Cave Rat".
function string.capitalize(text)
  if string.empty(text) then return text end
  local words = {}
  for first, rest in text:gmatch("(%S)(%S*)") do words[#words + 1] = first:upper() .. rest:lower() end
  return table.concat(words, " ")
end

-- Packed numbers: "I1", "I2" and "I4" are unsigned, of so many bytes, the lowest first.
local sizes = {I1 = 1, I2 = 2, I4 = 4}

local function items(format)
  local next = format:gmatch(".%d?")
  return function()
    local item = next()
    if item and not sizes[item] then error("Invalid format specifier: " .. item, 3) end
    return item, sizes[item]
  end
end

function string.pack_custom(format, ...)
  local bytes, position = {}, 0
  for item, size in items(format) do
    position = position + 1
    local value = select(position, ...) or 0
    if not math.isinteger(value) or value < 0 or value >= 256 ^ size then
      error("Value out of range for " .. item .. ": " .. tostring(value), 2)
    end
    for _ = 1, size do
      bytes[#bytes + 1] = string.char(value % 256)
      value = math.floor(value / 256)
    end
  end
  return table.concat(bytes)
end

function string.unpack_custom(format, data)
  local values, position = {}, 0
  for _, size in items(format) do
    if position + size > #data then error("The data ends too early", 2) end
    local value = 0
    for i = size, 1, -1 do value = value * 256 + data:byte(position + i) end
    values[#values + 1] = value
    position = position + size
  end
  return unpack(values)
end

-- Lists of texts and colours, which a label shows as one coloured text.
function setStringColor(list, text, color)
  list[#list + 1] = text
  list[#list + 1] = color
end

function setStringFont(list, text, color, font)
  setStringColor(list, text, color)
  list[#list + 1] = font
end
