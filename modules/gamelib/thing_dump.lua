-- For developers: everything that the game's data say of an item, in the log.

local groups = {
  {"BASIC INFORMATION", "getId", "getName", "getDescription", "getCategory", "getMeanPrice"},
  {"DIMENSIONS AND TEXTURES", "getWidth", "getHeight", "getLayers", "getAnimationPhases", "getRealSize",
   "getNumPatternX", "getNumPatternY", "getNumPatternZ", "getDisplacementX", "getDisplacementY"},
  {"MOVEMENT PROPERTIES", "isGround", "isGroundBorder", "isOnBottom", "isOnTop", "isNotWalkable", "isNotMoveable",
   "isNotPathable", "isBlockProjectile"},
  {"INTERACTIONS", "isPickupable", "isUsable", "isContainer", "isStackable", "isForceUse", "isMultiUse", "isWritable",
   "isChargeable", "isWritableOnce", "isFluidContainer", "isSplash", "isHangable", "isRotateable", "isMarketable",
   "isWrapable", "isUnwrapable"},
  {"SPECIFICATIONS / FLAGS", "isTranslucent", "hasDisplacement", "hasElevation", "hasFloorChange", "isLyingCorpse",
   "isAnimateAlways", "hasMinimapColor", "hasLensHelp", "isFullGround", "isIgnoreLook", "isCloth", "isTopEffect",
   "isPodium", "hasWearOut", "hasClockExpire", "hasExpire", "hasExpireStop", "isAmmunition", "isDualWield",
   "hasWheelGem", "getClothSlot", "getElevation", "getMinimapColor", "getLensHelp", "getClassification"},
}
local border = "+" .. ("-"):rep(56) .. "+"

function pdumpItemId(itemId)
  if not itemId then return perror("pdumpItemId: No itemId provided.") end
  local thing = g_types.getThingType(itemId, ThingCategoryItem)
  if not thing then return perror("pdumpItemId: Item " .. itemId .. " not found.") end
  local function line(text, ...) pinfo(text:format(...)) end
  line(" ")
  line(border)
  line("| DUMPING ITEM ID: %-37s |", itemId)
  line(border)
  for _, group in ipairs(groups) do
    line("| >> %-51s |", group[1])
    line(border)
    for i = 2, #group do
      local known, value = pcall(function() return thing[group[i]](thing) end)
      if known then line("|   %-25s : %-24s |", group[i], tostring(value)) end
    end
    line(border)
  end
  line(border)
  line(" ")
end
