-- How the analyser writes numbers and times.

local Hunt = Ulvane.Hunt

Hunt.GAIN, Hunt.LOSS = "#45ad25", "#ff9854"

-- 1.234.567, or with `comma` 1,234,567
function format_thousand(value, comma)
  if not value then return 0 end
  local whole = math.floor(value)
  local groups = ("%.0f"):format(math.abs(whole)):reverse():gsub("%d%d%d", "%0 "):trim():gsub(" ", comma and "," or ".")
  return (whole < 0 and "-" or "") .. groups:reverse()
end

local function hoursAndMinutes(seconds) return math.floor(seconds / 3600), math.floor(seconds / 60) % 60 end

-- 02:05, or with `withSeconds` 02:05:09
function niceTimeFormat(seconds, withSeconds)
  local text = ("%02.0f:%02.0f"):format(hoursAndMinutes(seconds))
  return withSeconds and text .. (":%02.0f"):format(math.floor(seconds % 60)) or text
end

-- 05h 07min
function newTimeFormat(seconds) return ("%02.0fh %02.0fmin"):format(hoursAndMinutes(seconds)) end

function Hunt.dateText() return os.date("%Y-%m-%d, %H:%M:%S") end

-- With one decimal, which is not rounded.
local function inUnits(amount, unit) return ("%.1f"):format(math.floor(amount * 10 / unit) / 10) end

-- 999gp, 15.3k, -1.2kk
function Hunt.goldText(gold)
  local sign, size = gold < 0 and "-" or "", math.abs(gold)
  if size >= 1e6 then return sign .. inUnits(size, 1e6) .. "kk" end
  if size >= 1e3 then return sign .. inUnits(size, 1e3) .. "k" end
  return math.floor(gold) .. "gp"
end

-- What fits on an item: 999, 1.5k, 15k, 1.5M, 15M
function Hunt.countText(count)
  if count >= 1e7 then return math.ceil(count / 1e6) .. "M" end
  if count >= 1e6 then return inUnits(count, 1e6) .. "M" end
  if count >= 1e4 then return math.floor(count / 1e3) .. "k" end
  return count >= 1e3 and inUnits(count, 1e3) .. "k" or tostring(count)
end

-- 999, 1.5k, 2.5kk, rounded
function smallNumbers(number)
  if number >= 1e6 then return ("%.1fkk"):format(number / 1e6) end
  return number >= 1e3 and ("%.1fk"):format(number / 1e3) or tostring(number)
end

function capitalFistLetter(text) return (text:gsub("^%l", string.upper)) end
