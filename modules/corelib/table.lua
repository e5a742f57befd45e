-- More that can be done with lists and maps. What searches a map for "the first" entry takes any that fits.

local engine = ...

-- Equal, or with `lowercase` two texts that differ in letter case only.
local function matches(a, b, lowercase)
  if a == b then return true end
  return lowercase and type(a) == "string" and type(b) == "string" and a:lower() == b:lower() or false
end

-- Finding ------------------------------------------------------------------------------------------------------------

function table.find(map, value, lowercase)
  for key, entry in pairs(map) do
    if matches(entry, value, lowercase) then return key end
  end
end

function table.findbykey(map, key, lowercase)
  for name, entry in pairs(map) do
    if matches(name, key, lowercase) then return entry end
  end
end

function table.findbyfield(map, field, value)
  for _, record in pairs(map) do
    if record[field] == value then return record end
  end
end

function table.findkey(map, key)
  if type(map) == "table" and key ~= nil and map[key] ~= nil then return key end
end

function table.contains(map, value, lowercase) return table.find(map, value, lowercase) ~= nil end
function table.haskey(map, key) return table.findkey(map, key) ~= nil end

-- Looks no further than the first gap.
function table.isIn(list, value)
  for _, entry in ipairs(list) do
    if entry == value then return true end
  end
  return false
end

function table.size(map)
  local size = 0
  for _ in pairs(map) do size = size + 1 end
  return size
end

function table.empty(map) return type(map) ~= "table" or next(map) == nil end

-- Making new ones ----------------------------------------------------------------------------------------------------

function table.reserve(count, value)
  local list = {}
  for i = 1, count do list[i] = value end
  return list
end

function table.copy(map)
  local copy = {}
  for key, value in pairs(map) do copy[key] = value end
  return copy
end

function table.recursivecopy(map)
  local copy = {}
  for key, value in pairs(map) do
    copy[key] = type(value) == "table" and table.recursivecopy(value) or value
  end
  return copy
end

function table.selectivecopy(map, keys)
  local copy = {}
  for _, key in ipairs(keys) do copy[key] = map[key] end
  return copy
end

-- change(key, value) gives a key and a value, or one value for the end of a list, or nothing to leave the entry out.
function table.collect(map, change)
  local result = {}
  for key, value in pairs(map) do
    local newKey, newValue = change(key, value)
    if newValue ~= nil then
      result[newKey] = newValue
    elseif newKey ~= nil then
      result[#result + 1] = newKey
    end
  end
  return result
end

-- Changing in place --------------------------------------------------------------------------------------------------

function table.clear(map)
  for key in pairs(map) do map[key] = nil end
end

function table.merge(map, source)
  for key, value in pairs(source) do map[key] = value end
end

function table.insertall(list, source)
  for _, value in ipairs(source) do list[#list + 1] = value end
end

function table.removevalue(list, value)
  for i, entry in ipairs(list) do
    if entry == value then
      table.remove(list, i)
      return true
    end
  end
  return false
end

-- The last entry that is equal, or the last of all without a value.
function table.popvalue(list, value)
  for i = #list, 1, -1 do
    if not value or list[i] == value then
      table.remove(list, i)
      return true
    end
  end
  return false
end

function table.remove_if(list, test)
  local kept, count = 0, #list
  for i = 1, count do
    local value = list[i]
    if not test(i, value) then
      kept = kept + 1
      list[kept] = value
    end
  end
  for i = kept + 1, count do list[i] = nil end
  return list
end

-- Shuffles the first `count` positions, each with one of itself to n.
function table.permute(list, n, count)
  n = n or #list
  for i = 1, count or n do
    local other = engine.random(i, n)
    list[i], list[other] = list[other], list[i]
  end
  return list
end

-- Comparing ----------------------------------------------------------------------------------------------------------

function table.compare(list, other)
  if #list ~= #other then return false end
  for key, value in pairs(list) do
    if other[key] ~= value then return false end
  end
  return true
end

-- Looks at the first one's keys only; what is no table equals everything.
function table.equals(map, other)
  if type(map) ~= "table" or type(other) ~= "table" then return true end
  for key, value in pairs(map) do
    if other[key] ~= value then return false end
  end
  return true
end

-- Deep equality. A class's __eq counts, unless `ignore_mt` is set for these two.
function table.equal(a, b, ignore_mt)
  if type(a) ~= type(b) then return false end
  if type(a) ~= "table" then return a == b end
  local class = getmetatable(a)
  if not ignore_mt and type(class) == "table" and class.__eq then return a == b end
  for key, value in pairs(a) do
    if b[key] == nil or not table.equal(value, b[key]) then return false end
  end
  for key in pairs(b) do
    if a[key] == nil then return false end
  end
  return true
end

-- Kinds and texts ----------------------------------------------------------------------------------------------------

function table.isList(map)
  return type(map) == "table" and #map > 0 and table.size(map) == #map
end

local function isListOf(map, test)
  if not table.isList(map) then return false end
  for _, value in ipairs(map) do
    if not test(value) then return false end
  end
  return true
end

local function isText(value) return type(value) == "string" end

function table.isStringList(map) return isListOf(map, isText) end
function table.isStringPairList(map)
  return isListOf(map, function(pair) return table.isStringList(pair) and #pair == 2 end)
end

table.encodeStringPairList = engine.encodeStringPairs
table.decodeStringPairList = engine.decodeStringPairs

-- " a, b and c"
function table.tostring(list)
  local text = ""
  for i, value in ipairs(list) do
    if i > 1 then text = text .. (i == #list and " and" or ",") end
    text = text .. " " .. tostring(value)
  end
  return text
end

function table.dump(map, depth)
  depth = depth or 0
  for key, value in pairs(map) do
    local isMap = type(value) == "table"
    pinfo(("  "):rep(depth) .. tostring(key) .. ": " .. (isMap and "" or tostring(value)))
    if isMap then table.dump(value, depth + 1) end
  end
end
