-- The tab "Main": the set's version and where to find help.

VERSION = "1.3"

-- Fill in the addresses of your community.
local LINKS = {
  {text = "Discord", address = ""},
  {text = "Forum", address = ""},
  {text = "Help & Tutorials", address = ""},
}

UI.Label("Config version: " .. VERSION)
UI.Separator()
UI.Separator()

for _, link in ipairs(LINKS) do
  UI.Button(link.text, function()
    if link.address == "" then return info(link.text .. " has no address yet. Set it in main.lua.") end
    g_system.openWebAddress(link.address)
  end)
end
