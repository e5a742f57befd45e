-- A place for your own way of buying supplies.
-- A function waypoint calls it: return Supply.run(retries, prev)

local Supply = {}
CaveBot.Extensions.Supply = Supply

function Supply.setup() end
function Supply.onConfigChange(configName, isEnabled, data) end
function Supply.onSave() return {} end
function Supply.run(retries, prev) return true end
