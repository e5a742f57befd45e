-- The practice world checks again what the window checks, and answers each request with a whole wheel.
drive.version = 1525
drive.enterGame("Tam")
local aldric = drive.join("Aldric")

local function answerTo(request, fields)
  aldric.forget()
  aldric.send(request, fields)
  local answers = aldric.heard("onDestinyWheel")
  assert(#answers == 1, request)
  return answers[1]
end
local function apply(slices, green)
  local points = {}
  for slice = 1, 36 do points[slice] = slices[slice] or 0 end
  return answerTo("applyWheel", {points = points, greenGemId = green})
end

local kept = apply({[15] = 50, [14] = 10}, 0)
local function assertRefused(answer, why) assert(table.equal(answer, kept), why) end

assertRefused(apply{[15] = 51}, "above a slice's maximum")
assertRefused(apply{[9] = 75, [14] = 75}, "no way to a root")
assertRefused(apply({[15] = 1}, 1), "a gem of another domain")
assertRefused(apply({[15] = 1}, 99), "a gem that he does not own")
assertRefused(apply{[15] = 50, [14] = 75, [9] = 75, [13] = 100, [8] = 100, [3] = 100, [7] = 150, [2] = 150, [1] = 200,
                    [16] = 50, [10] = 75, [17] = 75, [4] = 100, [11] = 51}, "one point above his total")
for why, action in pairs{["destroying an equipped gem"] = {0, 0}, ["an unknown quality"] = {1, 3},
                         ["switching an unknown gem"] = {2, 99}, ["a paladin's mod"] = {4, 0, 30},
                         ["an unknown action"] = {9, 0}} do
  assertRefused(answerTo("sendGemAction", {actionType = action[1], param = action[2], pos = action[3]}), why)
end

drive.world():setMoney("Aldric", 0)
assertRefused(answerTo("sendGemAction", {actionType = 1, param = 0}), "revealing without gold")
drive.world():setStates("Aldric", 0)
local outside = apply({[15] = 50, [14] = 9, [16] = 5}, 0)
assert(outside.changeState == 2 and outside.pointInvested[14] == 10 and outside.pointInvested[16] == 0)
