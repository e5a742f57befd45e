-- Each character finds his profile again, unless the command line forces one.
local reloads = 0
connect(modules.client_profiles, {onReload = function() reloads = reloads + 1 end})
local function profile() return modules.client_options.getOption("profile") end
local function enter(name, expected, isChange)
  reloads = 0
  drive.enterGame(name)
  drive.pause(500)
  assert(profile() == expected, name .. " has " .. profile())
  assert(ChangedProfile == isChange and reloads == (isChange and 1 or 0))
end

if drive.restarted == "forced" then
  enter("Mira", 5, true)
  drive.restart("no profile", {"--profile", "../5"})
elseif drive.restarted then
  drive.expectLog("There is no profile ../5")
  return enter("Rowan", 3, true)
end

enter("Rowan", 1, false)
assert(g_files.isFolder("/settings/profile_10"))
modules.client_options.setOption("profile", 3)
drive.pause(500)
assert(reloads == 1 and modules.client_profiles.getSettingsFilePath("a.json") == "/settings/profile_3/a.json")
drive.logOut()
enter("Mira", 1, true)
drive.logOut()
enter("Rowan", 3, true)
drive.restart("forced", {"--profile", "5"})
