-- What the shop sells. Clients and deliveries know some titles and names, so those stay as they are: "Premium Time",
-- "Mirefall Items", "Boosts", "Outfits", the four services and the two converters.

CATEGORY_NONE = -1
CATEGORY_PREMIUM = 0
CATEGORY_ITEM = 1
CATEGORY_BLESSING = 2
CATEGORY_OUTFIT = 3
CATEGORY_MOUNT = 4
CATEGORY_EXTRAS = 5

GAME_SHOP = nil
shopInitialized = false

function addCategory(parent, title, iconId, categoryId, description)
  GAME_SHOP.categoriesId[title] = categoryId
  table.insert(GAME_SHOP.categories,
               {title = title, parent = parent, iconId = iconId, categoryId = categoryId, description = description})
end

local function addOffer(offer)
  offer.categoryId = GAME_SHOP.categoriesId[offer.parent]
  GAME_SHOP.offers[offer.parent] = GAME_SHOP.offers[offer.parent] or {}
  table.insert(GAME_SHOP.offers[offer.parent], offer)
end

--- The id is an item's, a mount's look type, or the name of a picture of the client.
function addItem(parent, name, id, price, isSecondPrice, count, description)
  local kind, shownId = GAME_SHOP.categoriesId[parent], id
  if type(id) == "number" and (kind == CATEGORY_ITEM or kind == CATEGORY_EXTRAS) then
    shownId = (Game.getItemType(id) or {clientId = 0}).clientId
  end
  addOffer({parent = parent, name = name, serverId = id, id = shownId, price = price, isSecondPrice = isSecondPrice,
            count = count, description = description})
end

function addOutfit(name, ids, price, isSecondPrice, count, description)
  addOffer({parent = "Outfits", name = name, ids = ids, price = price, isSecondPrice = isSecondPrice, count = count,
            description = description})
end

-- Descriptions ----------------------------------------------------------------------------------------------------------

local FOR_THE_BUYER = "- only for the character who buys it"
local ITEM_RULES = FOR_THE_BUYER .. "\n- sent to your backpack, which needs room for it" ..
                     "\n- bought only in a protection zone, and only what you can carry"
local SERVICE_RULES = FOR_THE_BUYER .. "\n- bought only in a protection zone, and not in a fight"

HEALTH_POTION_DESCRIPTION = "Restores hit points.\n\n" .. ITEM_RULES
MANA_POTION_DESCRIPTION = "Restores mana.\n\n" .. ITEM_RULES
PREMIUM_DESCRIPTION = [[
Makes your account a premium account.

* opens the spells and places that are kept for premium players
* larger daily rewards

- for all characters of the account
- added to the premium time that you have]]
BLESSING_DESCRIPTION = [[
Softens your next death, which uses it up. Each blessing lessens the loss of skills and experience, and protects your equipment. By their number:

* 1: 8% less loss, 30% protection
* 2: 16% less loss, 55% protection
* 3: 24% less loss, 75% protection
* 4: 32% less loss, 90% protection
* 5: 40% less loss, full protection
* 6: 48% less loss, full protection
* 7: 56% less loss, full protection

- a character owns at most five
]] .. FOR_THE_BUYER

-- The longer lists ------------------------------------------------------------------------------------------------------

local BLESSINGS = {"Wisdom of Solitude", "Spark of the Phoenix", "Fire of the Suns", "Spiritual Shielding",
                   "Embrace of Quend"}

-- Name, item, then count and price of the small and of the large pack
local POTIONS = {
  {"Mana Potion", 268, 125, 6, 300, 12}, {"Strong Mana Potion", 237, 100, 7, 250, 17},
  {"Great Mana Potion", 238, 100, 11, 250, 26}, {"Health Potion", 266, 125, 6, 300, 11},
  {"Strong Health Potion", 236, 100, 10, 250, 21}, {"Great Health Potion", 239, 100, 18, 250, 41},
}

-- Name, item, price
local RUNES = {
  {"Blast Rune", 3161, 12}, {"Bramble Rune", 3157, 22}, {"Cinder Rune", 3188, 8}, {"Death Rune", 3155, 28},
  {"Dread Rune", 3178, 24}, {"Field Remover Rune", 3148, 5}, {"Fire Rune", 3190, 6}, {"Fireball Rune", 3189, 6},
  {"Firebomb Rune", 3192, 29}, {"Growth Rune", 3156, 32}, {"Healing Rune", 3160, 35}, {"Heavy Missile Rune", 3198, 7},
  {"Icicle Rune", 3158, 14}, {"Inferno Rune", 3191, 26}, {"Light Missile Rune", 3174, 5}, {"Lightning Rune", 3202, 9},
  {"Magic Wall Rune", 3180, 23}, {"Paralyse Rune", 3165, 75}, {"Rockfall Rune", 3175, 18}, {"Shatter Rune", 3200, 11},
  {"Soulfire Rune", 3195, 16}, {"Static Rune", 3164, 10}, {"Stone Spike Rune", 3179, 6}, {"Sunray Rune", 3182, 12},
  {"Thunder Rune", 3149, 32}, {"Venom Rune", 3172, 9},
}

-- Name, look type, price
local MOUNTS = {
  {"Snow Charger", 1200, 600}, {"Coal Charger", 1201, 620}, {"Golden Charger", 1202, 640},
  {"Crimson Charger", 1203, 660}, {"Azure Charger", 1204, 680}, {"Moss Charger", 1205, 700},
  {"Dusk Charger", 1206, 720}, {"Copper Charger", 1207, 740}, {"Frost Charger", 1208, 760}, {"Rose Charger", 1209, 780},
  {"Snow Mastiff", 1210, 450}, {"Coal Mastiff", 1211, 470}, {"Golden Mastiff", 1212, 490},
  {"Crimson Mastiff", 1213, 510}, {"Azure Mastiff", 1214, 530}, {"Moss Mastiff", 1215, 550},
  {"Dusk Mastiff", 1216, 570}, {"Copper Mastiff", 1217, 590}, {"Frost Mastiff", 1218, 610}, {"Rose Mastiff", 1219, 630},
  {"Snow Panther", 1220, 650}, {"Coal Panther", 1221, 670}, {"Golden Panther", 1222, 690},
  {"Crimson Panther", 1223, 710}, {"Azure Panther", 1224, 730}, {"Moss Panther", 1225, 750},
  {"Dusk Panther", 1226, 770}, {"Copper Panther", 1227, 790}, {"Frost Panther", 1228, 810}, {"Rose Panther", 1229, 830},
  {"Snow Wolf", 1230, 550}, {"Coal Wolf", 1231, 570}, {"Golden Wolf", 1232, 590}, {"Crimson Wolf", 1233, 610},
  {"Azure Wolf", 1234, 630}, {"Moss Wolf", 1235, 650}, {"Dusk Wolf", 1236, 670}, {"Copper Wolf", 1237, 690},
  {"Frost Wolf", 1238, 710}, {"Rose Wolf", 1239, 730}, {"Snow Unicorn", 1240, 950}, {"Coal Unicorn", 1241, 970},
  {"Golden Unicorn", 1242, 990}, {"Crimson Unicorn", 1243, 1010}, {"Azure Unicorn", 1244, 1030},
  {"Moss Unicorn", 1245, 1050}, {"Dusk Unicorn", 1246, 1070}, {"Copper Unicorn", 1247, 1090},
  {"Frost Unicorn", 1248, 1110}, {"Rose Unicorn", 1249, 1130}, {"Snow Burrower", 1250, 450},
  {"Coal Burrower", 1251, 470}, {"Golden Burrower", 1252, 490}, {"Crimson Burrower", 1253, 510},
  {"Azure Burrower", 1254, 530}, {"Moss Burrower", 1255, 550}, {"Dusk Burrower", 1256, 570},
  {"Copper Burrower", 1257, 590}, {"Frost Burrower", 1258, 610}, {"Rose Burrower", 1259, 630},
  {"Snow Hellhound", 1260, 800}, {"Coal Hellhound", 1261, 820}, {"Golden Hellhound", 1262, 840},
  {"Crimson Hellhound", 1263, 860}, {"Azure Hellhound", 1264, 880}, {"Moss Hellhound", 1265, 900},
  {"Dusk Hellhound", 1266, 920}, {"Copper Hellhound", 1267, 940}, {"Frost Hellhound", 1268, 960},
  {"Rose Hellhound", 1269, 980}, {"Snow Wyvern", 1270, 1100}, {"Coal Wyvern", 1271, 1120},
  {"Golden Wyvern", 1272, 1140}, {"Crimson Wyvern", 1273, 1160}, {"Azure Wyvern", 1274, 1180},
  {"Moss Wyvern", 1275, 1200}, {"Dusk Wyvern", 1276, 1220}, {"Copper Wyvern", 1277, 1240}, {"Frost Wyvern", 1278, 1260},
  {"Rose Wyvern", 1279, 1280}, {"Snow Bear", 1280, 700}, {"Coal Bear", 1281, 720}, {"Golden Bear", 1282, 740},
  {"Crimson Bear", 1283, 760}, {"Azure Bear", 1284, 780}, {"Moss Bear", 1285, 800}, {"Dusk Bear", 1286, 820},
  {"Copper Bear", 1287, 840}, {"Frost Bear", 1288, 860}, {"Rose Bear", 1289, 880}, {"Snow Gryphon", 1290, 1000},
  {"Coal Gryphon", 1291, 1020}, {"Golden Gryphon", 1292, 1040}, {"Crimson Gryphon", 1293, 1060},
  {"Azure Gryphon", 1294, 1080}, {"Moss Gryphon", 1295, 1100}, {"Dusk Gryphon", 1296, 1120},
  {"Copper Gryphon", 1297, 1140}, {"Frost Gryphon", 1298, 1160}, {"Rose Gryphon", 1299, 1180},
  {"Snow Drake", 1300, 1120}, {"Coal Drake", 1301, 1140}, {"Golden Drake", 1302, 1160}, {"Crimson Drake", 1303, 1180},
  {"Azure Drake", 1304, 1200}, {"Moss Drake", 1305, 1220}, {"Dusk Drake", 1306, 1240}, {"Copper Drake", 1307, 1260},
  {"Frost Drake", 1308, 1280}, {"Rose Drake", 1309, 1300}, {"Snow Ram", 1310, 450}, {"Coal Ram", 1311, 470},
  {"Golden Ram", 1312, 490}, {"Crimson Ram", 1313, 510}, {"Azure Ram", 1314, 530}, {"Moss Ram", 1315, 550},
  {"Dusk Ram", 1316, 570}, {"Copper Ram", 1317, 590}, {"Frost Ram", 1318, 610}, {"Rose Ram", 1319, 630},
  {"Snow Scorpion", 1320, 600}, {"Coal Scorpion", 1321, 620}, {"Golden Scorpion", 1322, 640},
  {"Crimson Scorpion", 1323, 660}, {"Azure Scorpion", 1324, 680}, {"Moss Scorpion", 1325, 700},
  {"Dusk Scorpion", 1326, 720}, {"Copper Scorpion", 1327, 740}, {"Frost Scorpion", 1328, 760},
  {"Rose Scorpion", 1329, 780}, {"Snow Crawler", 1330, 500}, {"Coal Crawler", 1331, 520}, {"Golden Crawler", 1332, 540},
  {"Crimson Crawler", 1333, 560}, {"Azure Crawler", 1334, 580}, {"Moss Crawler", 1335, 600},
  {"Dusk Crawler", 1336, 620}, {"Copper Crawler", 1337, 640}, {"Frost Crawler", 1338, 660}, {"Rose Crawler", 1339, 680},
  {"Snow Weaver", 1340, 550}, {"Coal Weaver", 1341, 570}, {"Golden Weaver", 1342, 590}, {"Crimson Weaver", 1343, 610},
  {"Azure Weaver", 1344, 630}, {"Moss Weaver", 1345, 650}, {"Dusk Weaver", 1346, 670}, {"Copper Weaver", 1347, 690},
  {"Frost Weaver", 1348, 710}, {"Rose Weaver", 1349, 730}, {"Snow Ant", 1350, 480}, {"Coal Ant", 1351, 500},
  {"Golden Ant", 1352, 520}, {"Crimson Ant", 1353, 540}, {"Azure Ant", 1354, 560}, {"Moss Ant", 1355, 580},
  {"Dusk Ant", 1356, 600}, {"Copper Ant", 1357, 620}, {"Frost Ant", 1358, 640},
}

-- Name, the look types of men and of women, price
local FULL_OUTFITS = {
  {"Desert Archer", 1000, 1001, 570}, {"Horned Archer", 1002, 1003, 660}, {"Seafaring Archer", 1004, 1005, 720},
  {"Arcane Archer", 1006, 1007, 840}, {"Royal Archer", 1008, 1009, 1170}, {"Desert Conjurer", 1010, 1011, 720},
  {"Horned Conjurer", 1012, 1013, 810}, {"Seafaring Conjurer", 1014, 1015, 870}, {"Arcane Conjurer", 1016, 1017, 990},
  {"Royal Conjurer", 1018, 1019, 1320}, {"Desert Guard", 1020, 1021, 690}, {"Horned Guard", 1022, 1023, 780},
  {"Seafaring Guard", 1024, 1025, 840}, {"Arcane Guard", 1026, 1027, 960}, {"Royal Guard", 1028, 1029, 1290},
  {"Desert Courtier", 1030, 1031, 870}, {"Horned Courtier", 1032, 1033, 960}, {"Seafaring Courtier", 1034, 1035, 1020},
  {"Arcane Courtier", 1036, 1037, 1140}, {"Royal Courtier", 1038, 1039, 1470}, {"Desert Pilgrim", 1040, 1041, 480},
  {"Horned Pilgrim", 1042, 1043, 570}, {"Seafaring Pilgrim", 1044, 1045, 630}, {"Arcane Pilgrim", 1046, 1047, 750},
  {"Royal Pilgrim", 1048, 1049, 1080}, {"Desert Champion", 1050, 1051, 1150}, {"Horned Champion", 1052, 1053, 1240},
  {"Seafaring Champion", 1054, 1055, 1300}, {"Arcane Champion", 1056, 1057, 1420}, {"Royal Champion", 1058, 1059, 1750},
  {"Desert Peddler", 1060, 1061, 420}, {"Horned Peddler", 1062, 1063, 510}, {"Seafaring Peddler", 1064, 1065, 570},
  {"Arcane Peddler", 1066, 1067, 690}, {"Royal Peddler", 1068, 1069, 1020}, {"Desert Smith", 1070, 1071, 510},
  {"Horned Smith", 1072, 1073, 600}, {"Seafaring Smith", 1074, 1075, 660}, {"Arcane Smith", 1076, 1077, 780},
  {"Royal Smith", 1078, 1079, 1110}, {"Desert Scholar", 1080, 1081, 600}, {"Horned Scholar", 1082, 1083, 690},
  {"Seafaring Scholar", 1084, 1085, 750}, {"Arcane Scholar", 1086, 1087, 870}, {"Royal Scholar", 1088, 1089, 1200},
  {"Desert Raider", 1090, 1091, 750}, {"Horned Raider", 1092, 1093, 840}, {"Seafaring Raider", 1094, 1095, 900},
  {"Arcane Raider", 1096, 1097, 1020}, {"Royal Raider", 1098, 1099, 1350}, {"Desert Duelist", 1100, 1101, 810},
  {"Horned Duelist", 1102, 1103, 900}, {"Seafaring Duelist", 1104, 1105, 960}, {"Arcane Duelist", 1106, 1107, 1080},
  {"Royal Duelist", 1108, 1109, 1410},
}
local BASIC_OUTFITS = {
  {"Villager", 1110, 1111, 120}, {"Highlander", 1112, 1113, 150}, {"Shadow", 1114, 1115, 240},
  {"Acolyte", 1116, 1117, 180}, {"Masked Adept", 1118, 1119, 300}, {"Tinker", 1120, 1121, 150},
  {"Sentinel", 1122, 1123, 270},
}

-- The catalogue ---------------------------------------------------------------------------------------------------------

local function addConsumables()
  addCategory(nil, "Consumables", 6, CATEGORY_NONE)

  addCategory("Consumables", "Blessings", 8, CATEGORY_BLESSING)
  addItem("Blessings", "All Blessings", "All_Blessings", 130, false, -1, BLESSING_DESCRIPTION)
  for number, name in ipairs(BLESSINGS) do
    addItem("Blessings", name, (name:gsub(" ", "_")), 25, false, number, BLESSING_DESCRIPTION)
  end

  addCategory("Consumables", "Potions", 10, CATEGORY_ITEM)
  for _, row in ipairs(POTIONS) do
    local name, item, smallCount, smallPrice, largeCount, largePrice = unpack(row)
    local description = name:find("Mana") and MANA_POTION_DESCRIPTION or HEALTH_POTION_DESCRIPTION
    addItem("Potions", name, item, smallPrice, false, smallCount, description)
    addItem("Potions", name, item, largePrice, false, largeCount, description)
  end

  addCategory("Consumables", "Runes", 19, CATEGORY_ITEM)
  for _, row in ipairs(RUNES) do
    local name, item, price = unpack(row)
    addItem("Runes", name, item, price, false, 250, ITEM_RULES .. "\n\nEach " .. name .. " holds its spell for one use.")
  end
end

local function addOutfits(rows, addons, rule)
  for _, row in ipairs(rows) do
    local name, male, female, price = unpack(row)
    addOutfit(name, {male = male, female = female}, price, false, addons,
              FOR_THE_BUYER .. "\n" .. rule .. "\n\nWear the " .. name .. "'s garb in colours of your own choosing.")
  end
end

local function addCosmetics()
  addCategory(nil, "Cosmetics", 21, CATEGORY_NONE)

  addCategory("Cosmetics", "Mounts", 14, CATEGORY_MOUNT)
  for _, row in ipairs(MOUNTS) do
    local name, lookType, price = unpack(row)
    addItem("Mounts", name, lookType, price, false, 1,
            FOR_THE_BUYER .. "\n- chosen in the outfit window\n\nThe " .. name .. " is tamed, saddled and yours for good.")
  end

  addCategory("Cosmetics", "Outfits", 15, CATEGORY_OUTFIT)
  addOutfits(FULL_OUTFITS, 3, "- with both addons")
  addOutfits(BASIC_OUTFITS, 0, "- without addons")
end

local function addExtras()
  addCategory(nil, "Extras", 9, CATEGORY_NONE)

  addCategory("Extras", "Extra Services", 7, CATEGORY_EXTRAS)
  addItem("Extra Services", "Name Change", "Name_Change", 250, false, 1,
          "Gives your character another name.\n\n" .. SERVICE_RULES .. "\n- log in again to finish the change")
  addItem("Extra Services", "Sex Change", "Sex_Change", 120, false, 1,
          "Turns a man into a woman, or a woman into a man.\n\n" .. SERVICE_RULES)

  addCategory("Extras", "Useful Things", 24, CATEGORY_EXTRAS)
  addItem("Useful Things", "Temple Teleport", "Temple_Teleport", 15, false, 1,
          "Takes you to the temple of your home town at once.\n\n" .. FOR_THE_BUYER .. "\n- not in a fight")
  addItem("Useful Things", "Magic Gold Converter", 31181, 15, false, 100,
          "Changes every hundred gold or platinum coins that you carry into one of the next kind.\n\n" .. ITEM_RULES ..
            "\n- lasts for 100 stacks")
  addItem("Useful Things", "Gold Converter", 26378, 5, false, 100,
          "Use it on a hundred gold or platinum coins to get one of the next kind.\n\n" .. ITEM_RULES ..
            "\n- lasts for 100 stacks")
  addItem("Useful Things", "Premium Scroll", 16101, 250, false, 1, PREMIUM_DESCRIPTION)
end

function gameShopInitialize()
  if shopInitialized then return end
  GAME_SHOP = {categories = {}, categoriesId = {}, offers = {}}

  addCategory(nil, "Premium Time", 20, CATEGORY_PREMIUM)
  for _, row in ipairs({{30, 250}, {90, 750}, {180, 1500}, {360, 3000}}) do
    local days, price = unpack(row)
    addItem("Premium Time", days .. " Days of Premium Time", days .. "_days", price, false, days, PREMIUM_DESCRIPTION)
  end

  addCategory(nil, "Mirefall Items", 12, CATEGORY_ITEM)
  addItem("Mirefall Items", "Health Potion", 266, 6, false, 5, HEALTH_POTION_DESCRIPTION)
  addItem("Mirefall Items", "Mana Potion", 268, 6, false, 5, MANA_POTION_DESCRIPTION)

  addConsumables()
  addCosmetics()

  addCategory(nil, "Boosts", 17, CATEGORY_EXTRAS)
  addItem("Boosts", "XP Boost", "XP_Boost", 30, false, 1,
          "Gives 50% more experience for one hour.\n\n" .. FOR_THE_BUYER .. "\n- not while another boost runs")

  addExtras()
  shopInitialized = true
end
