-- A place for your own way of bringing loot to the depot.
-- A function waypoint calls it: return Depositer.run(retries, prev)

local Depositer = {}
CaveBot.Extensions.Depositer = Depositer

function Depositer.setup() end
function Depositer.onConfigChange(configName, isEnabled, data) end
function Depositer.onSave() return {} end
function Depositer.run(retries, prev) return true end
