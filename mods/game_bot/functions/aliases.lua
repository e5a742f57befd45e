-- Further names of the sandbox's functions: alias = name.

local aliases = {
  loadstring = "load",
  warning = "warn",
  getTab = "addTab",
  screenshot = "doScreenshot",
}

for alias, name in pairs(aliases) do sandbox[alias] = assert(sandbox[name], name) end
