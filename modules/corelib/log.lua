-- Lines for the program's log, and texts that show what a value holds.

function pdebug(text) g_log.log(LogDebug, tostring(text)) end
function pinfo(text) g_log.log(LogInfo, tostring(text)) end
function pwarning(text) g_log.log(LogWarning, tostring(text)) end
function perror(text) g_log.log(LogError, tostring(text)) end
function fatal(text) g_log.log(LogFatal, tostring(text)) end

-- Up to the first value that is nothing.
function print(...)
  local texts = {}
  for i = 1, select("#", ...) do
    local value = select(i, ...)
    if value == nil then break end
    texts[i] = tostring(value)
  end
  pinfo(table.concat(texts, "    "))
end

local function quoted(value) return type(value) == "string" and '"' .. value .. '"' end

-- `open`: the tables around this one, so that one that contains itself is not walked for ever.
local function dumpTable(value, level, open)
  if type(value) ~= "table" or open[value] then return tostring(value) end
  open[value] = true
  local indent, lines = ("    "):rep(level), {}
  for key, field in pairs(value) do
    local name = type(key) == "number" and key or '"' .. tostring(key) .. '"'
    lines[#lines + 1] = indent .. "    [" .. name .. "] = " .. (quoted(field) or dumpTable(field, level + 1, open))
  end
  open[value] = nil
  return "{ \n" .. table.concat(lines, ",\n") .. "\n" .. indent .. "}"
end

function dumpLevel(value, level) return dumpTable(value, level, {}) end
function dump(value) return dumpLevel(value, 0) end

function pdump(value)
  local text = dump(value)
  print(text)
  return text
end

function tdump(title, value)
  local text, line = dump(value), "====" .. ("="):rep(#title) .. "===="
  print("\n" .. line .. "\n=== " .. title .. " ===\n" .. line .. "\n" .. text .. "\n" .. line .. "\n")
  return text
end

-- The ids of all widgets below this one, as a tree.
function pdumpWidgetId(widget, indent)
  indent = indent or ""
  local children = widget:getChildren()
  for i, child in ipairs(children) do
    local isLast = i == #children
    print(indent .. (isLast and "`-- " or "|-- ") .. tostring(child:getId()))
    pdumpWidgetId(child, indent .. (isLast and "    " or "|   "))
  end
end
