-- The head of the tab "Main": the set's version and where to find its makers.

local VERSION = "4.8"

-- Fill in those of your community.
local CONTACT = {handle = "", address = ""}

UI.Label(("Ulvane v" .. VERSION .. "\n" .. CONTACT.handle):trim())
UI.Button("Official Drevik Discord!", function()
  if CONTACT.address == "" then return info("The link has no address yet. Set it in Ulvane/main.lua.") end
  g_system.openWebAddress(CONTACT.address)
end)
UI.Separator()
