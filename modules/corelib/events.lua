-- Calls for later. scheduleEvent, addEvent and cycleEvent, each giving a handle, are the engine's own.

function removeEvent(handle)
  if handle then handle:cancel() end
end

-- Runs every `delay` ms, first after `firstDelay`, for as long as the condition holds.
function periodicalEvent(callback, condition, delay, firstDelay)
  delay = delay or 30
  local function run()
    if condition and not condition() then return end
    callback()
    scheduleEvent(run, delay)
  end
  scheduleEvent(run, firstDelay or delay)
end
