-- Handlers for the signals of one object, connected and disconnected as one:
--
--     local events = EventController:new(LocalPlayer, {onHealthChange = showHealth, onManaChange = showMana})
--     events:connect()

EventController = {connected = false}
EventController.__index = EventController

function EventController:new(actor, events)
  if actor == nil then error("Actor is null.", 2) end
  if events == nil then error("Events is null.", 2) end
  return setmetatable({actor = actor, events = events}, self)
end

function EventController:connect()
  if self.connected then return end
  self.connected = true
  connect(self.actor, self.events)
end

function EventController:disconnect()
  if not self.connected then return end
  self.connected = false
  disconnect(self.actor, self.events)
end

function EventController:destroy()
  self:disconnect()
  self.actor, self.events = nil, nil
end

function EventController:getActor() return self.actor end
function EventController:isDestroyed() return self.actor == nil end
function EventController:isWidget() return self.actor ~= nil and self.actor.addChild ~= nil end
function EventController:actorIsDestroyed() return self:isWidget() and self.actor:isDestroyed() end

-- Calls the handler of this signal at once; without a name, every handler, without arguments.
function EventController:execute(name, ...)
  if name then return self.events[name](...) end
  for _, handler in pairs(self.events) do handler() end
end
