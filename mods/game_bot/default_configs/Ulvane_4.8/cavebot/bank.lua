-- Waypoint "bank":   deposit,Gerold   withdraw,Gerold,500   transfer,Gerold,Mira,1000 (all but 1000 gold go to Mira)

local NPC_SPEAKS = 51  -- talk mode
local BALANCE_ANSWER = "Your account balance is"
local ANSWER_TIME = 5000  -- milliseconds that the banker has for it

local question = nil  -- for the balance: {banker, and the balance once he has told it}

onTalk(function(name, _, mode, text)
  if not question or mode ~= NPC_SPEAKS or name:lower() ~= question.banker:lower() then return end
  local number = text:match(BALANCE_ANSWER .. "%D*(%d[%d,.' ]*)")
  if number then question.balance = tonumber((number:gsub("%D", ""))) end
end)

-- Says this, of which the last word asks for the balance, and gives the question.
local function ask(banker, ...)
  question = {banker = banker}
  CaveBot.Conversation("hi", ...)
  return question
end

local function transfer(banker, receiver, keep)
  local talkDelay = CaveBot.TalkDelay()
  local before = ask(banker, "balance")
  CaveBot.schedule(ANSWER_TIME, function()
    local amount = (before.balance or 0) - keep
    if not before.balance or amount <= 0 then return warn("CaveBot[Bank] Not enough gold to transfer! proceeding") end
    local after = ask(banker, "transfer", amount, receiver, "yes", "balance")
    CaveBot.schedule(5 * talkDelay + ANSWER_TIME, function()
      if after.balance == before.balance then return warn("CaveBot[Bank] no gold was transferred to: " .. receiver) end
      warn("CaveBot[Bank] transferred " .. amount .. " gold to: " .. receiver)
    end)
  end)
  CaveBot.delay(2 * ANSWER_TIME + 6 * talkDelay + 100)
end

-- What is wrong with a value, or nil.
local function complaintAbout(fields, errand)
  if #fields < 2 or #fields > 4 then return "incorrect value!" end
  if errand == "withdraw" then
    if #fields ~= 3 then return "incorrect value!" end
    if not tonumber(fields[3]) then return "incorrect amount value! should be number, is: " .. fields[3] end
  elseif errand == "transfer" then
    if fields[3] == "" or not tonumber(fields[4]) then return "incorrect value!" end
  elseif errand ~= "deposit" then
    return "incorrect action type! should be withdraw/deposit/transfer, is: " .. errand
  end
end

local log, complain = CaveBot.Reporters("Bank")

local function bank(value, retries)
  local fields = CaveBot.Fields(value)
  local errand, banker = (fields[1] or ""):lower(), fields[2]
  local complaint = complaintAbout(fields, errand)
  if complaint then return complain(complaint, false) end
  if retries > 5 then return log("too many tries, skipping", false) end
  if not getCreatureByName(banker) then return log("NPC not found, skipping", false) end
  if not CaveBot.ReachNPC(banker) then return "retry" end

  if errand == "deposit" then
    CaveBot.Conversation("hi", "deposit all", "yes")
    CaveBot.delay(3 * CaveBot.TalkDelay())
  elseif errand == "withdraw" then
    CaveBot.Conversation("hi", "withdraw", tonumber(fields[3]), "yes")
    CaveBot.delay(4 * CaveBot.TalkDelay())
  else
    transfer(banker, fields[3], tonumber(fields[4]))
  end
  return true
end

CaveBot.Extensions.Bank = {
  setup = function()
    CaveBot.registerAction("bank", "#db5a5a", bank)
    CaveBot.Editor.registerAction("bank", "bank", {
      value = "action, NPC name", title = "Banker",
      description = "action type(withdraw/deposit/transfer), NPC name, " ..
                    "(if withdraw: amount|if transfer: name, balance left)",
    })
  end,
}
