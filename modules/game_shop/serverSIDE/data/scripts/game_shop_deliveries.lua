-- How each kind of offer reaches the buyer. A delivery gives nothing when it has delivered, and else the refusal; then it
-- has changed nothing in the game.

local IN_FIGHT = "Cannot be used while having a battle sign or a protection zone block."
local NOT_PROTECTED = "You must be in protection zone."
local NO_SPACE = "You don't have enough space in backpack."
local NO_GROUP = "You can't do this."

local BLESSINGS = 5
local BOOST_END_KEY, BOOST_SECONDS = 693690, 3600
local LOOK_AFTER_SEX_CHANGE = {male = 128, female = 136}
local SOLD_WITH_CHARGES = {["Magic Gold Converter"] = true, ["Gold Converter"] = true}

local function isFighting(player) return player:isZoneBlocked() or player:isInFight() end

function defaultPremiumCallback(player, offer) player:addPremiumDays(offer.count) end

function defaultItemCallback(player, offer)
  local isProtected, hasCharges = player:isInProtectionZone(), SOLD_WITH_CHARGES[offer.name]
  if not isProtected and isFighting(player) then return IN_FIGHT end
  local weight = Game.getItemType(offer.serverId).weight * (hasCharges and 1 or offer.count)
  if weight > player:getFreeCapacity() then return "This item is too heavy for you!" end
  if (player:getFreeBackpackSlots() or 0) == 0 then return NO_SPACE end
  if not isProtected then return NOT_PROTECTED end
  local add = hasCharges and player.addChargedItem or player.addItems
  if not add(player, offer.serverId, offer.count) then return "Something went wrong, item couldn't be added." end
end

function defaultBlessingCallback(player, offer)
  if offer.count ~= -1 then
    if player:hasBlessing(offer.count) then return "You already have this blessing." end
    player:addBlessing(offer.count)
    return
  end
  local lacksOne = false
  for blessing = 1, BLESSINGS do lacksOne = lacksOne or not player:hasBlessing(blessing) end
  if not lacksOne then return "You already have all blessings." end
  for blessing = 1, BLESSINGS do player:addBlessing(blessing) end
end

function defaultOutfitCallback(player, offer)
  local lookType = lookTypeFor(player, offer.ids)
  if player:hasOutfit(lookType, offer.count) then return "You already have this outfit." end
  player:addOutfit(lookType, offer.count)
end

function defaultMountCallback(player, offer)
  local mount = Game.getMountIdByClientId(offer.serverId)
  if mount and player:hasMount(mount) then return "You already have this mount." end
  if not mount or not player:addMount(mount) then return "Something went wrong, mount cannot be added." end
end

-- Services ------------------------------------------------------------------------------------------------------------

local RENAME_IN_DEATHS = [[UPDATE %s SET killed_by = CASE killed_by WHEN ?1 THEN ?2 ELSE killed_by END,
  mostdamage_by = CASE mostdamage_by WHEN ?1 THEN ?2 ELSE mostdamage_by END WHERE ?1 IN (killed_by, mostdamage_by)]]

--- In all tables or in none. The running game knows the old name until the next login.
local function rename(id, name)
  return db.transaction(function()
    local row = (db.query("SELECT name FROM players WHERE id = ?", id) or {})[1]
    return row and db.execute("UPDATE players SET name = ? WHERE id = ?", name, id) and
             db.execute(RENAME_IN_DEATHS:format("player_deaths"), row.name, name) and
             db.execute(RENAME_IN_DEATHS:format("player_deaths_backup"), row.name, name) and
             db.execute("INSERT INTO change_name_history VALUES (?, ?, ?, ?)", id, row.name, name, os.time())
  end)
end

function defaultChangeNameCallback(player, offer)
  if isFighting(player) then return IN_FIGHT end
  if not player:getGroupId() then return NO_GROUP end
  if type(offer.nick) ~= "string" then return "You need to choose a new nickname." end
  local name = offer.nick:match("%S.*%S") or offer.nick:match("%S") or ""
  local checkForm = getValid(name:lower())
  if not validName(checkForm) then return "You can't use this character name." end
  if Game.findCharacter(checkForm) then return "Character name already taken." end
  if not player:isInProtectionZone() then return NOT_PROTECTED end
  if not rename(player:getId(), name) then return "Something went wrong, the name couldn't be changed." end
end

function defaultChangeSexCallback(player, offer)
  if isFighting(player) then return IN_FIGHT end
  if not player:getGroupId() then return NO_GROUP end
  if not player:isInProtectionZone() then return NOT_PROTECTED end
  player:setSex(player:getSex() == SEX_FEMALE and SEX_MALE or SEX_FEMALE)
  local outfit = player:getOutfit()
  outfit.type = lookTypeFor(player, LOOK_AFTER_SEX_CHANGE)
  player:setOutfit(outfit)
end

function defaultTeleportCallback(player, offer)
  if isFighting(player) then return IN_FIGHT end
  player:goToTemple()
  Game.showEffect(player:getPosition(), EFFECT_TELEPORT)
end

function defaultXPBoostCallback(player, offer)
  if player:getStored(BOOST_END_KEY) >= os.time() then return "You already have an XP boost active!" end
  player:setStored(BOOST_END_KEY, os.time() + BOOST_SECONDS)
  player:tell(MESSAGE_ORANGE, "Your one hour XP boost has started! You will gain 50% extra experience while hunting.")
end

local SERVICES = {
  ["Name Change"] = defaultChangeNameCallback,
  ["Sex Change"] = defaultChangeSexCallback,
  ["Temple Teleport"] = defaultTeleportCallback,
  ["XP Boost"] = defaultXPBoostCallback,
}

function defaultExtrasCallback(player, offer) return (SERVICES[offer.name] or defaultItemCallback)(player, offer) end

local DELIVERIES = {
  [CATEGORY_PREMIUM] = defaultPremiumCallback,
  [CATEGORY_ITEM] = defaultItemCallback,
  [CATEGORY_BLESSING] = defaultBlessingCallback,
  [CATEGORY_OUTFIT] = defaultOutfitCallback,
  [CATEGORY_MOUNT] = defaultMountCallback,
  [CATEGORY_EXTRAS] = defaultExtrasCallback,
}

function finalizePurchase(player, offer)
  local deliver = DELIVERIES[GAME_SHOP.categoriesId[offer.parent]]
  if not deliver then return "Something went wrong, try again or contact server admin [#2]!" end
  return deliver(player, offer)
end
