-- Every way to the data, against a service that is broken in one way or another.
if not drive.restarted then drive.restart(true, {"--copy"}) end
local assets, world = modules.client_assets, drive.world()
drive.openLogin()
drive.distribute(g_files.read("/data/newest.qnml"))
local index = Services.clientAssets.manifestUrl
local raw = "/assets/raw/practice/data/v15.20/"

-- Gives the message of a failure, and how often a path with this part was asked for.
local function install(settings, web, part, version)
  settings.installInWorkDir = settings.installInWorkDir or false
  Services.clientAssets = settings
  world:setConditions({web = web})
  local before, answer = #world:webRequests(), nil
  assets.ensureClientVersion(version or 1520, function(ok, message) answer = {ok, message} end)
  drive.clickText("Download")
  assert(drive.waitFor(function() return answer end, 120000))
  assert(answer[1] == assets.isClientVersionInstalled(version or 1520) and answer[1] == (answer[2] == nil), answer[2])
  local count = 0
  for i, path in ipairs(world:webRequests()) do
    if i > before and part and path:find(part, 1, true) then count = count + 1 end
  end
  return answer[2], count
end
local function expect(failure, count, gotFailure, gotCount)
  assert(failure == gotFailure or failure and gotFailure and gotFailure:find(failure, 1, true), gotFailure or "no failure")
  assert(count == gotCount, gotCount .. " requests")
end
local function uninstall()
  for _, folder in ipairs({"/data/things/1520", "/data/sounds/1520"}) do g_files.removeFolder(folder) end
end
drive.allowLog("[client_assets]")

-- Without an index the releases are asked, and only once.
expect("No assets source found for client 15.21.", 1, install({}, {}, "/releases?", 1521))
expect("Invalid assets manifest SHA-256", 0, install({preferArchive = false}, {damaged = ".sha256"}, "/releases?"))

-- A file that is damaged in both forms is not asked for again, and not kept; the others are not fetched twice.
expect("See the console", 2, install({preferArchive = false}, {damaged = "staticdata"}, "staticdata"))
for _, name in ipairs(g_files.list("/data/things/1520")) do assert(not name:find("staticdata"), name) end
expect(nil, 0, install({preferArchive = false}, {}, "sprites"))

-- A missing packed form is tried three times, then the plain one.
uninstall()
expect(nil, 4, install({preferArchive = false}, {missing = ".spr.lzma"}, "sprites"))

-- A plain form may differ from its digest when the packed one is missing or the settings say so, and never else.
for _, case in ipairs({{{allowMissingPackedRawFallback = false}, {missing = "1.wav.lzma"}, "Invalid SHA-256"},
                       {{}, {missing = "1.wav.lzma"}},
                       {{allowRawFallbackHashMismatch = true}, {}}}) do
  local settings, web, failure = unpack(case)
  g_files.removeFile("/data/things/1520/assets.json.sha256")
  g_files.removeFolder("/data/sounds/1520")
  settings.preferArchive, web.damaged = false, "1.wav"
  expect(failure, 0, install(settings, web))
  assert(g_files.exists("/data/sounds/1520/1.wav") == not failure)
end

-- Each way stands in for the other.
uninstall()
expect(nil, 1, install({manifestUrl = index}, {damaged = "client-15.20.zip"}, "assets.json"))
uninstall()
expect("404", 0, install({preferArchive = false}, {missing = "assets.json"}, "client-15.20.zip"))
expect(nil, 1, install({preferArchive = false, fallbackToArchiveOnManifestFailure = true}, {missing = "assets.json"}, "client-15.20.zip"))

-- An archive with one folder at its top, whose extras reach for what the client runs.
uninstall()
world:setAssetArchive("/assets/releases/client-15.20.zip", {
  ["data-15.20/assets/catalog-content.json"] = json.encode({
    {type = "appearances", file = "a"}, {type = "staticdata", file = "a"}, {type = "sprites", file = "a"}}),
  ["data-15.20/assets/a"] = "a", ["data-15.20/assets.json.sha256"] = "digest", ["data-15.20/bin/tool.txt"] = "tool"})
local forbidden = {"harvoqnrc.lua", "modules/client_assets/x.png", "data/x.qnpkg", "data/bot/x.json", "CMakeLists.txt",
                   "client/x.cpp", "game_x/x.html", "data/things/1400/assets.json.sha256"}
local packaged = {["harmless.txt"] = "fine"}
for _, path in ipairs(forbidden) do packaged[path] = "exit()" end
world:setAssetArchive(raw .. "all.zip", packaged)
world:setAssetPage("/assets/api/repos/practice/data/git/trees/v15.20", json.encode({tree = {
  {type = "blob", path = "all.zip"}, {type = "blob", path = "../up.zip"}, {type = "tree", path = "folder.zip"}}}))
expect(nil, 2, install({installInWorkDir = true, archiveExtrasDestination = "extras/%d%s"}, {}, ".zip"))
assert(g_files.read("/things/1520/assets.json.sha256") == "digest")  -- by this name only beside the program
assert(g_files.read("/extras/1520%s/bin/tool.txt") == "tool" and g_files.read("/harmless.txt") == "fine")
for _, path in ipairs(forbidden) do assert(not g_files.exists("/" .. path), path) end
